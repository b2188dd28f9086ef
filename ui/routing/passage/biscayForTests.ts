import type { LatLng } from '../../../common/sphere';
import { KNOTS_PER_MPS } from '../../../common/units';
import { WEATHER_THRESHOLDS } from '../../weather/alertThresholds';
import type { LoadedWeather } from '../../weather/at/weatherAt';
import type { GribFile } from '../../weather/grib/decode/gribFile';
import { defaultIsochroneConfig } from '../isochroneConfig';
import type { PassageInput } from './simulatePassage';

/** Time at which the forecast in `biscayFile` begins, and the passage departs. */
export const RUN = Date.UTC(2026, 5, 1);
export const USHANT = { lat: 48.3, lng: -5.6 };
export const CORUNNA = { lat: 43.6, lng: -8.4 };

/** Wind and waves at a position, some hours after `RUN`. */
export type Weather = (position: LatLng, hour: number) => { windKn: number; wavesM: number };

/** A GRIB file with north wind over the Bay of Biscay. */
export function biscayFile(weather: Weather, lastHour: number): GribFile {
  const [rows, columns] = [17, 17];
  const field = (valueAt: (position: LatLng) => number) =>
    Float32Array.from({ length: rows * columns }, (_, i) =>
      valueAt({ lat: 42 + Math.floor(i / columns) / 2, lng: -12 + (i % columns) / 2 }),
    );
  return {
    filename: 'biscay.grb2',
    parameters: [],
    timeSteps: Array.from({ length: lastHour / 6 + 1 }, (_, i) => ({
      referenceTime: RUN,
      forecastHour: 6 * i,
      grid: { rows, columns, firstLat: 42, firstLng: -12, latStep: 0.5, lngStep: 0.5 },
      fields: {
        windU: new Float32Array(rows * columns),
        windV: field((position) => -weather(position, 6 * i).windKn / KNOTS_PER_MPS),
        waveHeight: field((position) => weather(position, 6 * i).wavesM),
      },
    })),
  };
}

/** Input for `simulatePassage`: from Ushant to Corunna at 6 knots, in the weather of a file. */
export const biscayPassage = (file: GribFile | null, change: Partial<PassageInput> = {}): PassageInput => ({
  legs: [[USHANT, CORUNNA]],
  departureMs: RUN,
  speedKn: 6,
  polar: null,
  onHand: { file, areas: [], points: [] } satisfies LoadedWeather,
  limits: WEATHER_THRESHOLDS,
  routingLimits: defaultIsochroneConfig().safetyLimits,
  ...change,
});
export const calm: Weather = () => ({ windKn: 12, wavesM: 1 });
/** A storm at 46°N, half-way to Corunna, and light wind elsewhere. */
export const storm: Weather = ({ lat }) =>
  Math.abs(lat - 46) < 0.2 ? { windKn: 50, wavesM: 8 } : { windKn: 8, wavesM: 1 };
