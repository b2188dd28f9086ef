import { haversineNm } from '../../../common/sphere';
import table from '../../../data/zoneWinds.json';
import { cycloneBasinAt } from './stormSeasons';
import { namedZones as names } from './texts';
import { bestMonthsOf, type ZoneMonth, zoneMonthOf } from './zoneMonth';

/** A named sailing region or a point of the 10° grid, with its climate through the year. */
export interface OceanZone {
  id: string;
  /** In English, like the description. */
  name: string;
  lat: number;
  lng: number;
  /** Names the source of the climate, NOAA's statistics of ships' reports. Null for a named region: see `content/zones`. */
  description: string | null;
  /** 1 to 12, in the order of the season, which can run over the new year. Months of a cyclone season are left out. */
  bestMonths: number[];
  /** January first. */
  monthlyData: ZoneMonth[];
}

export type NamedZoneId = keyof typeof names;

interface NamedZone {
  lat: number;
  lng: number;
  /** From pilot books. Where absent, the months with the best score are used. */
  bestMonths?: number[];
}

const NAMED_ZONES: Record<NamedZoneId, NamedZone> = {
  'azores-high': { lat: 38, lng: -28, bestMonths: [6, 7, 8, 9] },
  'bay-of-bengal': { lat: 15, lng: 87, bestMonths: [11, 12, 1, 2, 3] },
  'cape-good-hope': { lat: -35, lng: 20, bestMonths: [11, 12, 1, 2, 3] },
  caribbean: { lat: 15, lng: -70, bestMonths: [12, 1, 2, 3, 4] },
  'indian-ocean-trades': { lat: -17, lng: 65 },
  mediterranean: { lat: 36, lng: 18 },
  'nat-trades': { lat: 17, lng: -40 },
  'nat-westerlies': { lat: 45, lng: -32 },
  'npac-trades': { lat: 18, lng: -150 },
  'roaring-forties-pac': { lat: -45, lng: -150 },
  'sat-trades': { lat: -18, lng: -2 },
  'spac-trades': { lat: -15, lng: -150 },
};

const MONTHS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];

/** Returns a zone's twelve months. `winds` has three values for each: east, north and spread. */
function yearOf(lat: number, lng: number, winds: readonly number[]): ZoneMonth[] {
  const value = (i: number) => (winds[i] ?? 0) * table.unitKn;
  return MONTHS.map((month, i) =>
    zoneMonthOf(lat, lng, month, {
      eastKn: value(3 * i),
      northKn: value(3 * i + 1),
      spreadKn: value(3 * i + 2),
    }),
  );
}

/** Creates a zone whose months are calculated lazily: those of all zones at once would delay the start. */
function oceanZone(
  identity: Pick<OceanZone, 'id' | 'name' | 'description'>,
  { lat, lng, bestMonths }: NamedZone,
  winds: readonly number[],
): OceanZone {
  let year: ZoneMonth[] | undefined;
  let safeBestMonths: number[] | undefined;
  return {
    ...identity,
    lat,
    lng,
    get monthlyData() {
      year ??= yearOf(lat, lng, winds);
      return year;
    },
    get bestMonths() {
      safeBestMonths ??= (bestMonths ?? bestMonthsOf(this)).filter(
        (month) => !cycloneBasinAt(lat, lng, month),
      );
      return safeBestMonths;
    },
  };
}

/** Formats a coordinate: "40°W". The equator and the Greenwich meridian are just "0°". */
export function wholeDegrees(degrees: number, hemispheres: string): string {
  return degrees === 0 ? '0°' : `${Math.abs(degrees)}°${hemispheres[degrees > 0 ? 0 : 1]}`;
}

/** Returns the ocean or inland sea that a grid point is named after. The equator counts as north. */
function oceanName(lat: number, lng: number): string {
  if (lat <= -50) return 'Southern Ocean';
  if (lat < 0) {
    if (lng >= -67 && lng < 20) return 'S. Atlantic';
    return lng >= 20 && lng < 147 ? 'S. Indian Ocean' : 'S. Pacific';
  }
  if (lat > 30 && lat < 46 && lng > 0 && lng < 36) return 'Mediterranean';
  if (lat > 53 && lat < 66 && lng > 10 && lng < 31) return 'Baltic Sea';
  const americasLng = lat < 15 ? -83 : -100;
  if (lng >= americasLng && lng < (lat > 30 ? 100 : 40)) return 'N. Atlantic';
  return lng >= 40 && lng < 100 ? 'N. Indian Ocean' : 'N. Pacific';
}

function gridZone([lat = 0, lng = 0, ...winds]: readonly number[]): OceanZone {
  const place = `${wholeDegrees(lat, 'NS')} ${wholeDegrees(lng, 'EW')}`;
  const identity = {
    id: `grid-${Math.abs(lat)}${lat < 0 ? 's' : 'n'}-${Math.abs(lng)}${lng < 0 ? 'w' : 'e'}`,
    name: `${oceanName(lat, lng)} ${place}`,
    description: `Grid point ${place} — COADS climatology`,
  };
  return oceanZone(identity, { lat, lng }, winds);
}

const namedZones = (Object.keys(NAMED_ZONES) as NamedZoneId[]).map((id) =>
  oceanZone({ id, name: names[id][0], description: null }, NAMED_ZONES[id], table.named[id]),
);

/** Sorted by id. */
export const OCEAN_ZONES: readonly OceanZone[] = [...namedZones, ...table.grid.map(gridZone)].sort((a, b) =>
  a.id < b.id ? -1 : 1,
);

/** Whether a zone is one of the named sailing regions, and not a grid point. */
export const isNamedZone = <T extends { id: string }>(zone: T): zone is T & { id: NamedZoneId } =>
  zone.id in NAMED_ZONES;

export function findZoneById(id: string): OceanZone | null {
  return OCEAN_ZONES.find((zone) => zone.id === id) ?? null;
}

export function zoneMonthData(zoneId: string, month: number): ZoneMonth | null {
  return findZoneById(zoneId)?.monthlyData.find((data) => data.month === month) ?? null;
}

/** Returns the zone whose centre is nearest, however far away. Null for an invalid position. */
export function nearestZoneId(lat: number, lng: number): string | null {
  let nearest: string | null = null;
  let nearestNm = Number.POSITIVE_INFINITY;
  for (const zone of OCEAN_ZONES) {
    const distanceNm = haversineNm(lat, lng, zone.lat, zone.lng);
    if (distanceNm < nearestNm) {
      nearest = zone.id;
      nearestNm = distanceNm;
    }
  }
  return nearest;
}
