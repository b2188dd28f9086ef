import type { LatLng } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { brestTideAt } from './brestTide';
import {
  STREAM_REACH_NM,
  type StreamPrediction,
  stationsWithin,
  type TidalStationSeries,
} from './tidalStation';

/** A channel with a strong stream that follows the tide at Brest. */
export interface ShomTidalSite extends LatLng {
  id: string;
  name: string;
  /** Rates are those of mean springs; directions are the set in degrees true. */
  maxFloodKts: number;
  floodDir: number;
  maxEbbKts: number;
  ebbDir: number;
  /** Hours from high water at Brest to the maximum of the flood. */
  floodLagHoursAfterBrestHW: number;
}

type Row = [
  id: string,
  name: string,
  lat: number,
  lng: number,
  maxFloodKts: number,
  floodDir: number,
  maxEbbKts: number,
  ebbDir: number,
  lag: number,
];

const ROWS: readonly Row[] = [
  ['raz-blanchard', 'Raz Blanchard', 49.725, -1.953, 9, 55, 7.5, 235, 3],
  ['raz-barfleur', 'Raz de Barfleur', 49.718, -1.265, 5, 110, 4.5, 290, 3.5],
  ['chausey', 'Chausey', 48.87, -1.825, 3.5, 80, 3, 260, 11.7],
  ['chaussee-sein', 'Chaussée de Sein', 48.03, -4.85, 3.5, 330, 3, 150, 9],
  ['raz-sein', 'Raz de Sein', 48.03, -4.77, 6, 0, 5, 180, 8.7],
  ['fromveur', 'Passage du Fromveur', 48.43, -5.03, 8.5, 45, 7, 225, 9.3],
  ['chenal-four', 'Chenal du Four', 48.475, -4.78, 4, 20, 4, 200, 9.3],
  ['goulet-brest', 'Goulet de Brest', 48.34, -4.58, 4.5, 90, 4, 270, 9.3],
  ['courreaux-belle-ile', 'Courreaux de Belle-Île', 47.36, -3.05, 2.5, 100, 2.2, 280, 9],
  ['teignouse', 'Passage de la Teignouse', 47.47, -3.05, 3, 110, 2.5, 290, 9],
  ['pertuis-antioche', "Pertuis d'Antioche", 46.1, -1.35, 2.5, 90, 2.2, 270, 9],
  ['gironde', 'Embouchure de la Gironde', 45.58, -1.18, 3.5, 70, 3, 250, 9.3],
  ['bonifacio', 'Bouches de Bonifacio', 41.38, 9.22, 2, 90, 2, 270, 2],
];

export const SHOM_TIDAL_STATIONS: readonly ShomTidalSite[] = ROWS.map(
  ([id, name, lat, lng, maxFloodKts, floodDir, maxEbbKts, ebbDir, floodLagHoursAfterBrestHW]) => ({
    id: `shom-${id}`,
    name,
    lat,
    lng,
    maxFloodKts,
    floodDir,
    maxEbbKts,
    ebbDir,
    floodLagHoursAfterBrestHW,
  }),
);

/** Mean time from one high water to the next. The lags refer to it, and are scaled for longer and shorter tides. */
export const MEAN_TIDE_H = 12.4206;
/** Mean spring range at Brest, to which the rates refer. */
const SPRING_RANGE_M = 5.6;
const STEP_MS = 30 * 60_000;

/**
 * The stream at a phase of the tide at Brest: `part` goes from 0 at high water to 1 at the next. `strength` is 1 at
 * mean springs.
 */
export function streamInTide(
  site: ShomTidalSite,
  part: number,
  strength: number,
): Omit<StreamPrediction, 'time'> {
  const flood = Math.cos(2 * Math.PI * (part - site.floodLagHoursAfterBrestHW / MEAN_TIDE_H)) * strength;
  const maxKn = flood >= 0 ? site.maxFloodKts : site.maxEbbKts;
  const direction = flood >= 0 ? site.floodDir : site.ebbDir;
  return { speed: Math.round(100 * maxKn * Math.abs(flood)) / 100, direction };
}

/** The stream in a channel at a time. */
export function streamAt(site: ShomTidalSite, time: number): StreamPrediction {
  const { highMs, nextHighMs } = brestTideAt(time);
  return { time, ...streamInTide(site, (time - highMs) / (nextHighMs - highMs), tideStrengthAt(time)) };
}

/** The range of the tide at Brest, relative to mean springs. */
export const tideStrengthAt = (time: number) => brestTideAt(time).rangeM / SPRING_RANGE_M;

/** The stream in a channel, every half hour. */
const predictTidalStream = (site: ShomTidalSite, fromMs: number, toMs: number): StreamPrediction[] =>
  Array.from({ length: Math.ceil((toMs - fromMs) / STEP_MS) }, (_, i) =>
    streamAt(site, fromMs + i * STEP_MS),
  );

/** The predictions for a channel, in the form that all stations share. */
export const seriesOf = (site: ShomTidalSite, fromMs: number, toMs: number): TidalStationSeries => ({
  station: { id: site.id, name: site.name, lat: site.lat, lng: site.lng },
  predictions: predictTidalStream(site, fromMs, toMs),
});

/** The streams of the channels around a place, from the beginning of the UTC day of `timeMs` on. */
export function getShomTidalCurrents(
  lat: number,
  lng: number,
  timeMs: number,
  days = 1,
): TidalStationSeries[] {
  const dayMs = Math.floor(timeMs / DAY_MS) * DAY_MS;
  return SHOM_TIDAL_STATIONS.filter(
    (site) => Math.abs(site.lat - lat) < 1.5 && Math.abs(site.lng - lng) < 2,
  ).map((site) => seriesOf(site, dayMs, dayMs + days * DAY_MS));
}

/** The stream at a place, taken from the nearest channel; null when none is near enough. */
export function getShomCurrentAt(lat: number, lng: number, timeMs: number) {
  const [nearest] = stationsWithin(SHOM_TIDAL_STATIONS, { lat, lng }, STREAM_REACH_NM);
  if (!nearest) return null;
  const { speed, direction } = streamAt(nearest, timeMs);
  return { speed, direction, station: nearest.name };
}
