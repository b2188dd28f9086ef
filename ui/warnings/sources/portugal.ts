import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { GeoFeature } from '../../core/net/geoJson';
import { dateTimeIn } from '../dateTimeIn';
import { type NavWarning, navWarning } from '../inForce/navWarning';

/** The places and areas of a GeoJSON geometry. */
function positionsOf(shape: GeoFeature['geometry']): { places: LatLng[]; areas: LatLng[][] } {
  switch (shape?.type) {
    case 'Point':
      return { places: [shape.coordinates], areas: [] };
    case 'MultiPoint':
    case 'LineString':
      return { places: shape.coordinates, areas: [] };
    case 'Polygon':
      return { places: [], areas: shape.coordinates.slice(0, 1) };
    case 'MultiPolygon':
      return { places: [], areas: shape.coordinates.flatMap((rings) => rings.slice(0, 1)) };
    default:
      return { places: [], areas: [] };
  }
}

/** Reads one warning. The service's collections name their fields differently, so the first field that fits is used. */
function parsePortugueseWarning({ id, geometry, properties }: GeoFeature): NavWarning {
  const texts = Object.entries(properties).filter(
    (field): field is [string, string] => typeof field[1] === 'string',
  );
  const firstField = (names: RegExp, fits = (_: string) => true) =>
    texts.find(([name, text]) => names.test(name) && text.trim() && fits(text))?.[1].trim();
  const isDate = (text: string) => dateTimeIn(text) !== null;
  const number = firstField(/^anav|num/i);
  const title = firstField(/^tit/i);
  const dateExpires = firstField(/end|fim|expir|cancel/i, isDate);
  return navWarning({
    source: 'portugal',
    key: number ?? String(id ?? ''),
    title: number ?? title ?? 'ANAV',
    description: [title, firstField(/^(?:text|desc|mess|mens|cont|body)/i)].filter(Boolean).join('\n'),
    dateIssued: firstField(/start|begin|inici|issue|publi|date|data/i, isDate) ?? '',
    ...(dateExpires && { dateExpires }),
    ...(number && { messageNumber: number }),
    ...positionsOf(geometry),
  });
}

/** Merges features with the same id into one warning: the service can send a separate feature for each place of a warning. */
function mergedById(parts: readonly NavWarning[]): NavWarning[] {
  const warnings = new Map<string, NavWarning>();
  for (const part of parts) {
    const merged = warnings.get(part.id);
    if (!merged) {
      warnings.set(part.id, part);
      continue;
    }
    const places = [...merged.places, ...part.places];
    const areas = [...merged.areas, ...part.areas];
    warnings.set(part.id, { ...merged, places, areas });
  }
  return [...warnings.values()];
}

/** Checks and parses the response of the Portuguese service. */
export const PortugueseWarnings = v.pipe(
  v.object({ features: v.array(GeoFeature) }),
  v.transform(({ features }) => mergedById(features.map(parsePortugueseWarning))),
);
