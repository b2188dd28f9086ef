/** Names the parameter of a GRIB field, and ranks its level: sailors need the wind at 10 m, not that at 500 hPa. */

export type GribParameterName =
  | 'wind_u'
  | 'wind_v'
  | 'wind_gust'
  | 'pressure'
  | 'temperature'
  | `${'wave' | 'wind_wave' | 'swell' | 'secondary_swell'}_${'height' | 'direction' | 'period'}`
  | `current_${'u' | 'v' | 'speed' | 'direction'}`
  | 'unknown';

/** GRIB edition 2: parameters by discipline and category, then by number. */
const STANDARD: Record<string, Record<number, GribParameterName>> = {
  '0.0': { 0: 'temperature' },
  '0.2': { 2: 'wind_u', 3: 'wind_v', 22: 'wind_gust' },
  '0.3': { 0: 'pressure', 1: 'pressure' },
  '10.0': {
    3: 'wave_height',
    4: 'wind_wave_direction',
    5: 'wind_wave_height',
    6: 'wind_wave_period',
    7: 'swell_direction',
    8: 'swell_height',
    9: 'swell_period',
    10: 'wave_direction',
    11: 'wave_period',
    12: 'secondary_swell_direction',
    13: 'secondary_swell_period',
    14: 'wave_direction',
    15: 'wave_period',
    28: 'wave_period',
  },
  '10.1': { 0: 'current_direction', 1: 'current_speed', 2: 'current_u', 3: 'current_v' },
};

/** Category 0 of discipline 255, which some programs use for their own numbers. */
const LOCAL: Record<number, GribParameterName> = {
  47: 'current_direction',
  48: 'current_speed',
  49: 'current_u',
  50: 'current_v',
  100: 'wave_height',
  101: 'wind_wave_direction',
  102: 'wind_wave_height',
  103: 'wind_wave_period',
  107: 'swell_direction',
  108: 'swell_period',
  109: 'secondary_swell_direction',
  110: 'secondary_swell_period',
  200: 'wave_direction',
  201: 'wave_period',
  202: 'swell_height',
  203: 'secondary_swell_height',
};

/** Name of a parameter of edition 2. */
export function gribParameterName(category: number, number: number, discipline: number): GribParameterName {
  // Discipline 255 means that none is given. The parameter is looked up among those of the weather, 0, and of the sea, 10.
  const disciplines = discipline === 255 ? [0, 10] : [discipline];
  for (const d of disciplines) {
    // Without a discipline, category 1 can mean the sea's currents or the air's humidity, so it stays unknown. Such files
    // have their currents in category 0 (`LOCAL`).
    if (discipline === 255 && d === 10 && category === 1) continue;
    const name = STANDARD[`${d}.${category}`]?.[number];
    if (name) return name;
  }
  return (discipline === 255 && category === 0 && LOCAL[number]) || 'unknown';
}

/** GRIB edition 1: parameters by table. 2 is the WMO's, 128 and 140 are ECMWF's, 253 is used by some Nordic models. */
const EDITION_1: Record<number, Record<number, GribParameterName>> = {
  2: {
    1: 'pressure',
    2: 'pressure',
    11: 'temperature',
    33: 'wind_u',
    34: 'wind_v',
    47: 'current_direction',
    48: 'current_speed',
    49: 'current_u',
    50: 'current_v',
    100: 'wave_height',
    101: 'wind_wave_direction',
    102: 'wind_wave_height',
    103: 'wind_wave_period',
    104: 'swell_direction',
    105: 'swell_height',
    106: 'swell_period',
    107: 'wave_direction',
    108: 'wave_period',
    180: 'wind_gust',
  },
  128: { 49: 'wind_gust', 151: 'pressure', 165: 'wind_u', 166: 'wind_v' },
  // Several Nordic services use this table, with only some of the WMO's numbers.
  253: { 1: 'pressure', 11: 'temperature', 33: 'wind_u', 34: 'wind_v' },
  140: {
    229: 'wave_height',
    230: 'wave_direction',
    232: 'wave_period',
    234: 'wind_wave_height',
    235: 'wind_wave_direction',
    236: 'wind_wave_period',
    237: 'swell_height',
    238: 'swell_direction',
    239: 'swell_period',
  },
};

/** Name of a parameter of edition 1. Tables 1 to 3 are versions of the WMO's. */
export function gribEdition1ParameterName(table: number, number: number): GribParameterName {
  return EDITION_1[table <= 3 ? 2 : table]?.[number] ?? 'unknown';
}

/** The height or depth of a field, with the level types of edition 2. */
export interface GribLevel {
  type: number;
  value: number;
}

/** Level types of edition 2. */
export const SURFACE = 1;
export const MEAN_SEA_LEVEL = 101;
export const HEIGHT_ABOVE_GROUND = 103;
const DEPTH_BELOW_SEA = 160;
const SEQUENCE = 241;
const UNSPECIFIED = 255;

/**
 * Ranks a field's level. The highest rank is used; below 0 the field is ignored. Wind is taken at 10 m, air temperature at
 * 2 m, pressure at sea level, the first swell of a sequence, and the current nearest to the surface.
 */
export function gribLevelRank(name: GribParameterName, { type, value }: GribLevel): number {
  const nearSurface = [SURFACE, MEAN_SEA_LEVEL, UNSPECIFIED].includes(type);
  if (name.startsWith('wind_u') || name.startsWith('wind_v') || name === 'wind_gust') {
    if (type === HEIGHT_ABOVE_GROUND) return value === 10 ? 1 : -1;
    return nearSurface ? 0 : -1;
  }
  if (name === 'temperature') return type === HEIGHT_ABOVE_GROUND && value === 2 ? 1 : -1;
  if (name === 'pressure') return type === MEAN_SEA_LEVEL || type === UNSPECIFIED ? 1 : -1;
  if (name.startsWith('current')) {
    if (type === DEPTH_BELOW_SEA) return 1 / (1 + value);
    return nearSurface ? 1 : -1;
  }
  return type === SEQUENCE && value !== 1 ? -1 : 1;
}
