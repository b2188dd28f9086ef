import * as v from 'valibot';
import { type KeepOut, keepOut } from '../../../common/land/keepOut';
import { possible } from '../../../common/possible';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS, utcMs } from '../../../common/utcTime';
import { type GeoFeature as Feature, GeoFeature, linesOf, pointOf, polygonsOf } from '../../core/net/geoJson';

/** Tropical depression, tropical storm, and the five classes of Saffir and Simpson. */
export const CYCLONE_CATEGORIES = ['TD', 'TS', '1', '2', '3', '4', '5'] as const;
export type CycloneCategory = (typeof CYCLONE_CATEGORIES)[number];

/** Maximum wind in knots from which a class counts. */
export const CATEGORY_FROM_KN: Readonly<Record<CycloneCategory, number>> = {
  TD: 0,
  TS: 34,
  1: 64,
  2: 83,
  3: 96,
  4: 113,
  5: 137,
};

export function cycloneCategory(windKn: number | null, saffirSimpson: number | null): CycloneCategory | null {
  const named = CYCLONE_CATEGORIES.find((category) => category === String(saffirSimpson));
  if (named) return named;
  if (windKn === null) return null;
  return CYCLONE_CATEGORIES.findLast((category) => windKn >= CATEGORY_FROM_KN[category]) ?? null;
}

/** A position of the advisory: one that was measured, then those that are forecast. */
export interface CyclonePosition extends LatLng {
  timeMs: number | null;
  windKn: number | null;
  gustKn: number | null;
  category: CycloneCategory | null;
  /** In the warning centre's words: "Tropical Storm". */
  development: string;
}

export interface Cyclone {
  id: string;
  name: string;
  basin: string;
  /** When the warning centre gave it out. */
  advisoryMs: number | null;
  /** The earliest first. */
  positions: readonly CyclonePosition[];
  towardsDeg: number | null;
  speedKn: number | null;
}

/** Where the centre of a cyclone may go. */
export interface Cone {
  cycloneId: string;
  /** Each with its outline first, then the holes in it. */
  polygons: readonly (readonly KeepOut[])[];
  /** The highest one in it. */
  category: CycloneCategory | null;
}

export interface Track {
  cycloneId: string;
  path: readonly LatLng[];
}

/** A coast under a watch or warning. */
export interface WarnedCoast {
  code: string;
  path: readonly LatLng[];
}

/** The service writes "no value" as 9999. */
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

/** "2026-06-04 5:00 AM Thu PDT". Null for another form or zone. */
export function labelledTime(label: string): number | null {
  const parts = /^(\d{4}-\d\d-\d\d) (\d{1,2}):(\d\d) ([AP])M \w+ (\w+)$/i.exec(label.trim());
  const zone = ZONES[parts?.[5]?.toUpperCase() ?? ''];
  if (!parts || zone === undefined) return null;
  const [, day, hour, minute, half = ''] = parts;
  const hours = (Number(hour) % 12) + (half.toUpperCase() === 'P' ? 12 : 0) - zone;
  return utcMs(`${day}T00:${minute}`) + hours * HOUR_MS;
}

/** The first position is so much older than the advisory. */
const MEASURED_BEFORE_MS = 3 * HOUR_MS;

/** The names of the field that tells how many hours ahead a position is: in some storms it is the same at all of them. */
const HOURS_AHEAD = ['TAU', 'FCSTPRD'];

function timesOf(features: readonly Feature[], advisoryMs: number | null): (number | null)[] {
  const told = HOURS_AHEAD.find((name) => new Set(features.map((one) => numberIn(one, name))).size > 1);
  return features.map((feature) => {
    const labelled = labelledTime(textIn(feature, 'FLDATELBL') || textIn(feature, 'DATELBL'));
    const hours = told === undefined ? null : numberIn(feature, told);
    if (labelled !== null || advisoryMs === null || hours === null) return labelled;
    return advisoryMs - MEASURED_BEFORE_MS + hours * HOUR_MS;
  });
}

function cycloneOf(id: string, features: readonly Feature[]): Cyclone {
  const advisories = features.flatMap((feature) => numberIn(feature, 'ADVDATE') ?? []);
  const advisoryMs = advisories.length > 0 ? Math.max(...advisories) : null;
  const times = timesOf(features, advisoryMs);
  const all = features.flatMap((feature, i) => {
    const at = pointOf(feature);
    if (!at) return [];
    const windKn = possible('windKn', numberIn(feature, 'MAXWIND'));
    const position: CyclonePosition = {
      ...at,
      timeMs: times[i] ?? null,
      windKn,
      gustKn: possible('windKn', numberIn(feature, 'GUST')),
      category: cycloneCategory(windKn, numberIn(feature, 'SSNUM')),
      development: textIn(feature, 'TCDVLP') || textIn(feature, 'STORMTYPE'),
    };
    return [{ position, feature }];
  });
  all.sort((a, b) => (a.position.timeMs ?? Infinity) - (b.position.timeMs ?? Infinity) || 0);
  const first = all[0]?.feature;
  return {
    id,
    name: features.map((feature) => textIn(feature, 'STORMNAME')).find(Boolean) ?? '',
    basin: features.map((feature) => textIn(feature, 'BASIN')).find(Boolean) ?? '',
    advisoryMs,
    positions: all.map(({ position }) => position),
    towardsDeg: possible('directionDeg', (first && numberIn(first, 'TCDIR')) ?? null),
    speedKn: possible('shipKn', (first && numberIn(first, 'TCSPD')) ?? null),
  };
}

/**
 * One of the service's lists. It is a record, so that an empty one of days ago keeps its age: it says nothing of today. One
 * that was cut short is refused: what it lacks would read as a clear sea.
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
  const all = ids.map((id) =>
    cycloneOf(
      id,
      features.filter((feature) => idOf(feature) === id),
    ),
  );
  return all.filter(({ positions }) => positions.length > 0);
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

/** The numbers of the service's lists. */
const LISTS = { positions: 0, forecastTracks: 2, pastTracks: 3, cones: 4, coasts: 5 };
export const cyclonePath = (list: keyof typeof LISTS) =>
  `/${LISTS[list]}/query?where=1%3D1&outFields=*&f=geojson`;

/** All that one run of the service tells. */
export interface CycloneRun {
  cyclones: readonly Cyclone[];
  cones: readonly Cone[];
  forecastTracks: readonly Track[];
  pastTracks: readonly Track[];
  coasts: readonly WarnedCoast[];
}

/** Stale lists that came closer together belong to one run of the service. */
const TOGETHER_MS = 10 * 60_000;

/**
 * Whether lists belong together. Fresh ones do, however far apart they came: after a failure of one of them each is
 * renewed at a minute of its own for good.
 */
export function areOfOneRun(lists: readonly { fetchedAt: number; isOld: boolean }[]): boolean {
  const times = lists.map(({ fetchedAt }) => fetchedAt);
  return lists.every(({ isOld }) => !isOld) || Math.max(...times) - Math.min(...times) < TOGETHER_MS;
}
