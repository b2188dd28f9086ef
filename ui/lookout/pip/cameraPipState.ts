import * as v from 'valibot';
import { storedValue } from '../../core/store/storedValue';

/** Sizes of the camera's window over the chart, in pixels. */
export const CAMERA_PIP_SIZES = {
  small: { width: 240, height: 180, label: 'S' },
  medium: { width: 400, height: 300, label: 'M' },
  large: { width: 640, height: 480, label: 'L' },
} as const;
export type PipSize = keyof typeof CAMERA_PIP_SIZES;

/**
 * The camera's channels: its video with frames around detected ships, the same video without frames, and the video of its
 * movable lens (PTZ).
 */
export const PIP_SOURCES = { annotated: 'AI', panoramic: 'P', ptz: 'Z' } as const;
export type PipSource = keyof typeof PIP_SOURCES;

const CameraPipState = v.object({
  /** Position after a drag, from the chart's upper left corner; null until then. */
  at: v.nullable(v.object({ x: v.number(), y: v.number() })),
  size: v.fallback(v.picklist(['small', 'medium', 'large']), 'medium'),
  source: v.fallback(v.picklist(['annotated', 'panoramic', 'ptz']), 'annotated'),
});
export type CameraPipState = v.InferOutput<typeof CameraPipState>;

/** The stored position, size and source of the camera's window over the chart (picture in picture, PiP). */
export const cameraPipState = storedValue<CameraPipState>('brivanta-camera-pip', CameraPipState, {
  at: null,
  size: 'medium',
  source: 'annotated',
});

/** The item after the current one. The last one is followed by the first. */
export function nextOf<T extends string>(items: readonly T[], current: T): T {
  return items[(items.indexOf(current) + 1) % items.length] ?? current;
}
