import type { MultiPolygon, Polygon } from 'geojson';
import * as v from 'valibot';
import type { LatLngPair } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import type { Place } from '../../core/map/places/place';

export const PROTECTED_AREA_CATEGORIES = [
  'pnm',
  'natura2000hab',
  'natura2000ois',
  'reserve',
  'parcNational',
  'biotope',
  'conservatoire',
  'other',
] as const;
export type ProtectedAreaCategory = (typeof PROTECTED_AREA_CATEGORIES)[number];

/** A marine protected area. Null means unknown. */
export interface ProtectedAreaFeature extends Place {
  kind: ProtectedAreaCategory;
  /** The legal designation, in French. */
  designation: string;
  status: string | null;
  year: number | null;
  /** Its area, without the land where that is known. */
  surfaceKm2: number | null;
  iucnCategory: string | null;
  sublocation: string | null;
  url: string | null;
}

const N2000 = /natura 2000|n2000/;

/**
 * Tests of the designation in lower case and without accents. The first one that matches decides on the category. "dhff" and "do"
 * stand for the European directives on habitats and on birds.
 */
const CATEGORIES: readonly [ProtectedAreaCategory, (text: string) => boolean][] = [
  ['pnm', (text) => text.includes('parc naturel marin')],
  ['natura2000hab', (text) => N2000.test(text) && /habitat|dhff/.test(text)],
  ['natura2000ois', (text) => N2000.test(text) && /oiseau|\bdo\b/.test(text)],
  ['natura2000hab', (text) => N2000.test(text)],
  ['parcNational', (text) => text.includes('parc national')],
  ['reserve', (text) => text.includes('reserve naturelle')],
  ['conservatoire', (text) => text.includes('conservatoire')],
  ['biotope', (text) => text.includes('biotope')],
];

export function protectedAreaCategory(designation: string): ProtectedAreaCategory {
  const text = withoutAccents(designation);
  return CATEGORIES.find(([, fits]) => fits(text))?.[0] ?? 'other';
}

type Properties = Readonly<Record<string, unknown>>;

/** Returns the first of these fields that has a value, as text. The service has renamed its fields more than once. */
function fieldOf(properties: Properties, ...names: readonly string[]): string | null {
  const firstValue = names.map((name) => properties[name]).find((value) => value != null && value !== '');
  return firstValue === undefined ? null : String(firstValue);
}

/** Like `fieldOf`, but returns a number. Null also for 0, which means unknown. */
function numberOf(properties: Properties, ...names: readonly string[]): number | null {
  return Number.parseFloat(fieldOf(properties, ...names) ?? '') || null;
}

type Feature = v.InferOutput<typeof Feature>;
const Feature = v.object({
  id: v.optional(v.union([v.string(), v.number()])),
  properties: v.record(v.string(), v.unknown()),
  geometry: v.custom<Polygon | MultiPolygon>((shape) =>
    v.is(
      v.object({ type: v.picklist(['Polygon', 'MultiPolygon']), coordinates: v.array(v.array(v.any())) }),
      shape,
    ),
  ),
});

export function parseProtectedAreaFeature({
  id,
  properties,
  geometry,
}: Feature): ProtectedAreaFeature | null {
  const polygons = geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates;
  const area = polygons.flat().map((ring) => ring.map(([lng = 0, lat = 0]): LatLngPair => [lat, lng]));
  const [lat, lng] = area[0]?.[0] ?? [];
  if (lat === undefined || lng === undefined) return null;
  const designation = fieldOf(properties, 'des_desigfr', 'designation') ?? '';
  const iucn = fieldOf(properties, 'iucn_idiucn');
  return {
    id:
      fieldOf(properties, 'identifiant amp', 'mpa_mnhnid', 'mpa_id', 'gid') ?? String(id ?? `${lat},${lng}`),
    name: fieldOf(properties, 'mpa_oriname', 'mpa_name', 'nom') ?? '',
    kind: protectedAreaCategory(designation),
    lat,
    lng,
    area,
    designation,
    status: fieldOf(properties, 'mpa_status', 'statut'),
    year:
      Number(/\b(?:19|20)\d\d\b/.exec(fieldOf(properties, 'mpa_statusyr', 'mpa_datebegin', 'debut') ?? '')) ||
      null,
    surfaceKm2: numberOf(properties, 'mpa_calcmarea', 'mpa_calcarea'),
    iucnCategory: iucn === 'Not Reported' ? null : iucn,
    sublocation: fieldOf(properties, 'subloc_name'),
    url: fieldOf(properties, 'mpa_url', 'url'),
  };
}

/**
 * Validates the service's response, and turns it into areas. There are hundreds of them, so an empty response is a fault of the
 * service: accepting it would show an unprotected coast.
 */
export const ProtectedAreas = v.pipe(
  v.object({ features: v.array(v.unknown()) }),
  v.transform(({ features }) =>
    features.flatMap((feature) => {
      const parsed = v.safeParse(Feature, feature);
      return (parsed.success && parseProtectedAreaFeature(parsed.output)) || [];
    }),
  ),
  v.minLength(1),
);

/** The query for all areas at once. The response is cached for a week. */
export const PROTECTED_AREAS_QUERY = `?${new URLSearchParams({
  service: 'WFS',
  version: '2.0.0',
  request: 'GetFeature',
  typeNames: 'gestion:ges_omon_amp_ofb_pol_3857_vue',
  outputFormat: 'application/json',
  srsName: 'EPSG:4326',
})}`;
