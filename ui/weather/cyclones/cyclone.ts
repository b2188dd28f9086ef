import * as v from 'valibot';
import { type KeepOut, keepOut } from '../../../common/land/keepOut';
import { possible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { type GeoFeature as Feature, GeoFeature, linesOf, pointOf, polygonsOf } from '../../core/net/geoJson';

/** Tropical depression, tropical storm, and the five classes of Saffir and Simpson. */
export const CYCLONE_CATEGORIES = ['TD', 'TS', '1', '2', '3', '4', '5'] as const;
export type CycloneCategory = (typeof CYCLONE_CATEGORIES)[number];

/** Lower bound of the maximum wind for each category. */
export const CATEGORY_FROM_KN: Readonly<Record<CycloneCategory, number>> = {
  TD: 0,
  TS: 34,
  1: 64,
  2: 83,
  3: 96,
  4: 113,
  5: 137,
};

/** The category by the service's class, or else by the wind; null when both are unknown. */
export function cycloneCategory(windKn: number | null, saffirSimpson: number | null): CycloneCategory | null {
  const named = CYCLONE_CATEGORIES.find((category) => category === String(saffirSimpson));
  if (named) return named;
  if (windKn === null) return null;
  return CYCLONE_CATEGORIES.findLast((category) => windKn >= CATEGORY_FROM_KN[category]) ?? null;
}

/** A position of the centre, measured or forecast. */
export interface CyclonePosition extends LatLng {
  timeMs: number | null;
  windKn: number | null;
  gustKn: number | null;
  category: CycloneCategory | null;
  /** Stage in the warning centre's words, such as "Tropical Storm". */
  development: string;
}

export interface Cyclone {
  id: string;
  name: string;
  basin: string;
  /** Time at which the warning centre issued its advisory. */
  advisoryMs: number | null;
  /** Sorted by time: the measured position first, then the forecast. */
  positions: readonly CyclonePosition[];
  towardsDeg: number | null;
  speedKn: number | null;
}

/** Forecast cone: the area in which the centre is expected to move. */
export interface Cone {
  cycloneId: string;
  /** The rings of each polygon, its outline first, then its holes, in the form in which a route is tested against them. */
  polygons: readonly (readonly KeepOut[])[];
  /** The highest category forecast within the cone. */
  category: CycloneCategory | null;
}

/** The past or forecast path of a cyclone. */
export interface Track {
  cycloneId: string;
  path: readonly LatLng[];
}

/** A stretch of coast under a watch or warning. */
export interface WarnedCoast {
  /** Kind of watch or warning, such as "HWR" for a hurricane warning. */
  code: string;
  path: readonly LatLng[];
}

/** A number from a feature's properties. Null if it is missing, which the service writes as 9999. */
function numberIn({ properties }: Feature, name: string): number | null {
  const value = properties[name];
  return typeof value === 'number' && Number.isFinite(value) && Math.abs(value) !== 9999 ? value : null;
}

const textIn = ({ properties }: Feature, name: string) => String(properties[name] ?? '').trim();
const idOf = (feature: Feature) => textIn(feature, 'BASIN') + textIn(feature, 'STORMNUM');

/** Hours ahead of UTC, by the names that the warning centres use. */
const ZONES: Readonly<Record<string, number>> = {
  UTC: 0,
  GMT: 0,
  Z: 0,
  CVT: -1,
  AST: -4,
  ADT: -3,
  EST: -5,
  EDT: -4,
  CST: -6,
  CDT: -5,
  MST: -7,
  MDT: -6,
  PST: -8,
  PDT: -7,
  AKST: -9,
  AKDT: -8,
  HST: -10,
  SST: -11,
  CHST: 10,
};

/** Reads "2026-06-04 5:00 AM Thu PDT". Null for another format or an unknown zone. */
export function labelledTime(label: string): number | null {
  const parts = /^(\d{4}-\d\d-\d\d) (\d{1,2}):(\d\d) ([AP])M \w+ (\w+)$/i.exec(label.trim());
  const zone = ZONES[parts?.[5]?.toUpperCase() ?? ''];
  if (!parts || zone === undefined) return null;
  const [, day, hour, minute, half = ''] = parts;
  const hours = (Number(hour) % 12) + (half.toUpperCase() === 'P' ? 12 : 0) - zone;
  return utcMs(`${day}T00:${minute}`) + hours * HOUR_MS;
}

/** Time from the measurement of the first position to the advisory. */
const MEASURED_BEFORE_MS = 3 * HOUR_MS;

/**
 * Fields with the hours from the first position to a forecast one. Some storms have one of them filled with a
 * constant, so the first that varies is used.
 */
const HOURS_AHEAD_FIELDS = ['TAU', 'FCSTPRD'];

/** The times of a cyclone's positions, by their label or by their hours ahead. */
function timesOf(features: readonly Feature[], advisoryMs: number | null): (number | null)[] {
  const hoursField = HOURS_AHEAD_FIELDS.find(
    (name) => new Set(features.map((feature) => numberIn(feature, name))).size > 1,
  );
  return features.map((feature) => {
    const labelled = labelledTime(textIn(feature, 'FLDATELBL') || textIn(feature, 'DATELBL'));
    const hours = hoursField === undefined ? null : numberIn(feature, hoursField);
    if (labelled !== null || advisoryMs === null || hours === null) return labelled;
    return advisoryMs - MEASURED_BEFORE_MS + hours * HOUR_MS;
  });
}

function cycloneOf(id: string, features: readonly Feature[]): Cyclone {
  const advisories = features.flatMap((feature) => numberIn(feature, 'ADVDATE') ?? []);
  const advisoryMs = advisories.length > 0 ? Math.max(...advisories) : null;
  const times = timesOf(features, advisoryMs);
  const entries = features.flatMap((feature, i) => {
    const place = pointOf(feature);
    if (!place) return [];
    const windKn = possible('windKn', numberIn(feature, 'MAXWIND'));
    const position: CyclonePosition = {
      ...place,
      timeMs: times[i] ?? null,
      windKn,
      gustKn: possible('windKn', numberIn(feature, 'GUST')),
      category: cycloneCategory(windKn, numberIn(feature, 'SSNUM')),
      development: textIn(feature, 'TCDVLP') || textIn(feature, 'STORMTYPE'),
    };
    return [{ position, feature }];
  });
  // `|| 0` replaces the NaN that two unknown times give.
  entries.sort((a, b) => (a.position.timeMs ?? Infinity) - (b.position.timeMs ?? Infinity) || 0);
  const first = entries[0]?.feature;
  return {
    id,
    name: features.map((feature) => textIn(feature, 'STORMNAME')).find(Boolean) ?? '',
    basin: features.map((feature) => textIn(feature, 'BASIN')).find(Boolean) ?? '',
    advisoryMs,
    positions: entries.map(({ position }) => position),
    towardsDeg: possible('directionDeg', (first && numberIn(first, 'TCDIR')) ?? null),
    speedKn: possible('shipKn', (first && numberIn(first, 'TCSPD')) ?? null),
  };
}

/**
 * Schema for one of the service's lists. A truncated list is refused, as what it lacks would look like a clear sea.
 * The result is wrapped in a record: a bare empty list would count as "nothing there" and lose its age.
 */
const listOf = <T>(read: (features: readonly Feature[]) => readonly T[]) =>
  v.pipe(
    v.object({
      features: v.array(GeoFeature),
      exceededTransferLimit: v.optional(v.literal(false)),
      properties: v.optional(v.looseObject({ exceededTransferLimit: v.optional(v.literal(false)) })),
    }),
    v.transform(({ features }) => ({ list: read(features) })),
  );

export const Cyclones = listOf((features): Cyclone[] => {
  const ids = [...new Set(features.map(idOf))];
  const cyclones = ids.map((id) =>
    cycloneOf(
      id,
      features.filter((feature) => idOf(feature) === id),
    ),
  );
  return cyclones.filter(({ positions }) => positions.length > 0);
});

export const Cones = listOf((features): Cone[] =>
  features.flatMap((feature) => {
    const polygons = polygonsOf(feature)
      .filter(([outline = []]) => outline.length > 2)
      .map((rings) => rings.map(keepOut));
    const windKn = possible('windKn', numberIn(feature, 'MAX_WIND'));
    const category = cycloneCategory(windKn, numberIn(feature, 'MAX_SS'));
    return polygons.length > 0 ? [{ cycloneId: idOf(feature), polygons, category }] : [];
  }),
);

export const Tracks = listOf((features): Track[] =>
  features.flatMap((feature) => linesOf(feature).map((path) => ({ cycloneId: idOf(feature), path }))),
);

export const WarnedCoasts = listOf((features): WarnedCoast[] =>
  features.flatMap((feature) =>
    [...linesOf(feature), ...polygonsOf(feature).flat()].map((path) => ({
      code: textIn(feature, 'TCWW'),
      path,
    })),
  ),
);

/** Layer numbers of the service. */
const LIST_IDS = { positions: 0, forecastTracks: 2, pastTracks: 3, cones: 4, coasts: 5 };
export const cyclonePath = (list: keyof typeof LIST_IDS) =>
  `/${LIST_IDS[list]}/query?where=1%3D1&outFields=*&f=geojson`;

/** The service's lists, all from the same update of its data. */
export interface CycloneRun {
  cyclones: readonly Cyclone[];
  cones: readonly Cone[];
  forecastTracks: readonly Track[];
  pastTracks: readonly Track[];
  coasts: readonly WarnedCoast[];
}

/** Stale lists fetched within this time count as being from the same update of the service's data. */
const MAX_APART_MS = 10 * 60_000;

/**
 * Whether lists count as being from the same update of the service's data. Fresh ones always do, even if they were fetched minutes
 * apart: after a failed request, the lists are no longer refreshed together.
 */
export function areOfOneRun(lists: readonly { fetchedAt: number; isOld: boolean }[]): boolean {
  const times = lists.map(({ fetchedAt }) => fetchedAt);
  return lists.every(({ isOld }) => !isOld) || Math.max(...times) - Math.min(...times) < MAX_APART_MS;
}
