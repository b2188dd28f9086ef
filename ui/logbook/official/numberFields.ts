/*
 * Describes the numeric fields of a log entry as data, grouped by subject. corrections.ts builds
 * its comparisons from these groups, so the order within a group is also the order in a correction
 * sentence.
 */
import type { Text } from '../../core/i18n/texts';
import type { EntryFacts } from './officialLog';
import { officialLog as texts } from './texts';

/** The form field for a number in a log entry. */
export interface NumberField {
  /**
   * Yields only those keys of EntryFacts whose value is a number or null; "notes" would be a type
   * error. The "-?" keeps undefined, which optional facts would bring in, out of the union.
   */
  key: {
    [Key in keyof EntryFacts]-?: EntryFacts[Key] extends number | null ? Key : never;
  }[keyof EntryFacts];
  label: Text;
  unit: string;
  step?: number;
  /** Allowed values; any if absent. */
  range?: readonly [from: number, to: number];
}

/**
 * Both ends are included, so north may be given as 0 or 360.
 */
const DEGREES = [0, 360] as const;
const KNOTS = [0, 200] as const;

export const NAVIGATION_FIELDS: readonly NumberField[] = [
  { key: 'headingTrue', label: texts.headingTrue, unit: '°', range: DEGREES },
  { key: 'headingCompass', label: texts.headingCompass, unit: '°', range: DEGREES },
  { key: 'sogKts', label: texts.sog, unit: 'kts', step: 0.1 },
  { key: 'stwKts', label: texts.stw, unit: 'kts', step: 0.1 },
];
export const WIND_FIELDS: readonly NumberField[] = [
  { key: 'windSpeedKts', label: texts.windKts, unit: 'kts', range: KNOTS },
  { key: 'windDir', label: texts.windDirField, unit: '°', range: DEGREES },
];
export const AIR_FIELDS: readonly NumberField[] = [
  { key: 'pressureHpa', label: texts.pressure, unit: 'hPa' },
  { key: 'tempC', label: texts.temp, unit: '°C' },
];
export const ENGINE_FIELDS: readonly NumberField[] = [
  { key: 'engineHours', label: texts.engineHours, unit: 'h', step: 0.1 },
  { key: 'fuelLevel', label: texts.fuelLevel, unit: '%' },
];
export const WATER_FIELDS: readonly NumberField[] = [
  { key: 'depthM', label: texts.depth, unit: 'm', step: 0.1 },
  { key: 'logMileage', label: texts.logMileage, unit: 'NM', step: 0.1 },
];
