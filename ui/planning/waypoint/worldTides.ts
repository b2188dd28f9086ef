import * as v from 'valibot';
import { ask } from '../../core/net/ask';

const Extreme = v.object({
  /** Seconds since 1970. */
  dt: v.number(),
  /** Metres above `datum`. */
  height: v.pipe(
    v.number(),
    v.transform((height) => Math.round(height * 100) / 100),
  ),
  type: v.picklist(['High', 'Low']),
});
export type TideExtreme = v.InferOutput<typeof Extreme>;

const TidesResponse = v.object({
  station: v.nullish(v.string(), ''),
  /** The datum that the heights count from. Not every station has chart datum. */
  responseDatum: v.nullish(v.string(), ''),
  copyright: v.nullish(v.string(), ''),
  extremes: v.array(Extreme),
});

export interface TideExtremes {
  /** Empty if the tides don't come from a tide station. */
  station: string;
  /** "CD" for chart datum; empty if the service doesn't name it. */
  datum: string;
  /** Must be shown with the tides, by the service's terms. */
  copyright: string;
  extremes: TideExtreme[];
}

/**
 * The high and low waters of two days. Null without the sailor's API key, or if the service has no tides or fails.
 */
export async function fetchWorldTides(lat: number, lng: number): Promise<TideExtremes | null> {
  const path = `/api/v3?extremes&datum=CD&lat=${lat.toFixed(2)}&lon=${lng.toFixed(2)}&key={key}&days=2`;
  const answer = await ask('worldTides', path, TidesResponse);
  if (answer.phase !== 'ready') return null;
  const { station, responseDatum: datum, copyright, extremes } = answer.value;
  return { station, datum, copyright, extremes };
}

const next = (type: TideExtreme['type']) => (tides: TideExtremes, afterMs: number) =>
  tides.extremes.find((extreme) => extreme.type === type && extreme.dt * 1000 > afterMs) ?? null;

export const nextHighTide = next('High');
export const nextLowTide = next('Low');
