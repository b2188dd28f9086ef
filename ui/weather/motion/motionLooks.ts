import { waveHeightColor, windSpeedColor } from '../../core/map/colourScales';
import { type DotLook, dotLook } from './trails';

/** Settings of an animation. */
export interface MotionLook {
  field: 'wind' | 'waves';
  count: number;
  /** In 1/60 s. */
  lifetime: { min: number; max: number };
  /** Pixels per 1/60 s for each knot or metre. */
  pxPerUnit: number;
  /** Weaker wind or lower waves aren't drawn. */
  minAmount: number;
  /** The fraction of its opacity that a trail loses in 1/60 s. Absent for crests, which have no trails. */
  fading?: number;
  /** Whether each trail has a white head. */
  hasHeads?: boolean;
  /** How the particles are drawn. A function, because the colours depend on whether the base map is light. */
  dots?: () => DotLook;
}

const WIND_PX = 0.03;

/** The animations to choose from. */
export const MOTION_LOOKS = {
  /** Few particles with long trails. */
  windParticles: {
    field: 'wind',
    count: 1500,
    lifetime: { min: 200, max: 450 },
    pxPerUnit: WIND_PX,
    minAmount: 0.5,
    fading: 0.035,
    hasHeads: true,
    dots: () =>
      dotLook((kn) => ({
        colour: windSpeedColor(kn),
        opacity: 0.85 * Math.min(1, 0.3 + kn / 20),
        sizePx: kn > 25 ? 3 : 2,
      })),
  },
  /** Many fine particles. */
  windFlow: {
    field: 'wind',
    count: 8000,
    lifetime: { min: 60, max: 180 },
    pxPerUnit: WIND_PX,
    minAmount: 0.5,
    fading: 0.04,
    dots: () =>
      dotLook((kn) => ({ colour: windSpeedColor(kn), opacity: Math.min(0.6, 0.15 + kn / 40), sizePx: 1 })),
  },
  /** Moving wave crests. */
  waveParticles: {
    field: 'waves',
    count: 150,
    lifetime: { min: 600, max: 1200 },
    pxPerUnit: 0.1,
    minAmount: 0.1,
  },
  /** Many fine particles. */
  waveFlow: {
    field: 'waves',
    count: 8000,
    lifetime: { min: 120, max: 320 },
    pxPerUnit: 0.25,
    minAmount: 0.1,
    fading: 0.04,
    dots: () =>
      dotLook((m) => ({ colour: waveHeightColor(m), opacity: Math.min(0.6, 0.15 + m / 5), sizePx: 1 })),
  },
} satisfies Record<string, MotionLook>;
export type MotionLookId = keyof typeof MOTION_LOOKS;
