import { RAD } from '../../common/angles';
import { KNOTS_PER_MPS } from '../../common/units';
import type { Current, WaveState } from './passage/weatherGrid';

const GRAVITY = 9.81;
/** Height divided by wavelength at which a sea that runs against a current breaks and rises no further (Chawla and Kirby, 2002). */
const HIGHEST_STEEPNESS = 0.6 / (2 * Math.PI);
const STEPS = 40;

/** Waves of one direction: metres, seconds, and degrees that they come from. */
type Waves = Pick<WaveState, 'height' | 'period' | 'direction'>;

/**
 * Waves that meet a contrary current become shorter and higher until they break (Longuet-Higgins and Stewart, 1961). With the stream,
 * or without a known period or direction, their height stays as it is.
 */
function raised({ height, period = 0, direction }: Waves, { velocity, direction: setDeg }: Current): number {
  const contraryKn = direction === undefined ? 0 : velocity * Math.cos((direction - setDeg) * RAD);
  if (!(period > 0) || contraryKn <= 0) return height;
  const waveMps = (GRAVITY * period) / (2 * Math.PI);
  const wavelengthM = waveMps * period;
  // Waves can't pass a current of a quarter of their speed.
  const share = Math.min(0.25, contraryKn / KNOTS_PER_MPS / waveMps);
  // They have met all weaker currents before, at the edge of the stream, where they can have been higher.
  const heights = Array.from({ length: STEPS }, (_, i) => {
    const met = (share * (i + 1)) / STEPS;
    const speed = (1 + Math.sqrt(1 - 4 * met)) / 2; // relative to that in still water
    const growth = 1 / Math.sqrt(Math.max(1e-6, speed * (speed - 2 * met)));
    return Math.min(height * growth, HIGHEST_STEEPNESS * wavelengthM * speed ** 2);
  });
  return Math.max(height, ...heights);
}

/** Height that a sea reaches in a stream, in metres. Wind waves and swell are raised apart, because they can have other directions. */
export function heightInStream(waves: WaveState, stream: Current): number {
  const { height, windWaveHeight, windWavePeriod, windWaveDirection } = waves;
  const { swellHeight, swellPeriod, swellDirection } = waves;
  if (windWaveHeight === undefined || swellHeight === undefined) return raised(waves, stream);
  const parts: Waves[] = [
    { height: windWaveHeight, period: windWavePeriod, direction: windWaveDirection },
    { height: swellHeight, period: swellPeriod, direction: swellDirection },
  ].map(({ height: partM, period, direction }) => ({
    height: partM,
    ...(period !== undefined && { period }),
    ...(direction !== undefined && { direction }),
  }));
  return Math.max(height, Math.hypot(...parts.map((part) => raised(part, stream))));
}
