import * as v from 'valibot';
import { create } from 'zustand';
import { storedValue } from '../core/store/storedValue';

/** The sailor's own limits. Weather that reaches one raises a warning. In knots, metres and hectopascals. */
export interface AlertThresholds {
  windSpeedWarn: number;
  windSpeedDanger: number;
  windGustWarn: number;
  waveHeightWarn: number;
  waveHeightDanger: number;
  pressureLow: number;
}

/** Default limits. */
export const WEATHER_THRESHOLDS: Readonly<AlertThresholds> = {
  windSpeedWarn: 20,
  windSpeedDanger: 30,
  windGustWarn: 25,
  waveHeightWarn: 2.5,
  waveHeightDanger: 4,
  pressureLow: 1005,
};

/** Nearer to the equator only storms have a low pressure. In higher latitudes it is an ordinary winter's day. */
export const TROPICS_DEG = 30;

/**
 * The limits that apply at a latitude. The default limit for a low pressure fits the tropics only; one that the sailor has set
 * himself applies everywhere.
 */
export const limitsAt = (limits: AlertThresholds, lat: number): AlertThresholds =>
  Math.abs(lat) < TROPICS_DEG || limits.pressureLow !== WEATHER_THRESHOLDS.pressureLow
    ? limits
    : { ...limits, pressureLow: Number.NEGATIVE_INFINITY };

interface ThresholdField {
  key: keyof AlertThresholds;
  unit: string;
  min: number;
  max: number;
  step: number;
}

/** The fields of the limits' form, with the range of each. */
export const ALERT_THRESHOLD_FIELDS: readonly ThresholdField[] = [
  { key: 'windSpeedWarn', unit: 'kts', min: 5, max: 50, step: 1 },
  { key: 'windSpeedDanger', unit: 'kts', min: 10, max: 60, step: 1 },
  { key: 'windGustWarn', unit: 'kts', min: 10, max: 60, step: 1 },
  { key: 'waveHeightWarn', unit: 'm', min: 0.5, max: 8, step: 0.5 },
  { key: 'waveHeightDanger', unit: 'm', min: 1, max: 12, step: 0.5 },
  { key: 'pressureLow', unit: 'hPa', min: 960, max: 1020, step: 1 },
];

const limit = (key: keyof AlertThresholds) => v.fallback(v.number(), WEATHER_THRESHOLDS[key]);

const stored = storedValue<AlertThresholds>(
  'brivanta-alert-thresholds',
  v.object({
    windSpeedWarn: limit('windSpeedWarn'),
    windSpeedDanger: limit('windSpeedDanger'),
    windGustWarn: limit('windGustWarn'),
    waveHeightWarn: limit('waveHeightWarn'),
    waveHeightDanger: limit('waveHeightDanger'),
    pressureLow: limit('pressureLow'),
  }),
  WEATHER_THRESHOLDS,
);

interface AlertThresholdsStore {
  thresholds: AlertThresholds;
  setThreshold(key: keyof AlertThresholds, value: number): void;
  resetThresholds(): void;
}

/** Store of the sailor's own limits. */
export const useAlertThresholds = create<AlertThresholdsStore>()((set, get) => {
  const change = (thresholds: AlertThresholds) => {
    set({ thresholds });
    stored.write(thresholds);
  };
  return {
    thresholds: stored.read(),
    setThreshold(key, value) {
      const field = ALERT_THRESHOLD_FIELDS.find((f) => f.key === key) as ThresholdField;
      change({ ...get().thresholds, [key]: Math.max(field.min, Math.min(field.max, value)) });
    },
    resetThresholds: () => change({ ...WEATHER_THRESHOLDS }),
  };
});
