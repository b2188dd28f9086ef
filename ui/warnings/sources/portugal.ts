import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { GeoFeature } from '../../core/net/geoJson';
import { dateTimeIn } from '../dateTimeGroup';
import { type NavWarning, navWarning } from '../inForce/navWarning';

function placed(shape: GeoFeature['geometry']): { places: LatLng[]; areas: LatLng[][] } {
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

/** The collections name their fields differently: the first with a text counts. */
function parsePortugueseWarning({ id, geometry, properties }: GeoFeature): NavWarning {
  const texts = Object.entries(properties).filter(
    (field): field is [string, string] => typeof field[1] === 'string',
  );
  const first = (names: RegExp, fits = (_: string) => true) =>
    texts.find(([name, text]) => names.test(name) && text.trim() && fits(text))?.[1].trim();
  const isDate = (text: string) => dateTimeIn(text) !== null;
  const number = first(/^anav|num/i);
  const title = first(/^tit/i);
  const dateExpires = first(/end|fim|expir|cancel/i, isDate);
  return navWarning({
    source: 'portugal',
    key: number ?? String(id ?? ''),
    title: number ?? title ?? 'ANAV',
    description: [title, first(/^(?:text|desc|mess|mens|cont|body)/i)].filter(Boolean).join('\n'),
    dateIssued: first(/start|begin|inici|issue|publi|date|data/i, isDate) ?? '',
    ...(dateExpires && { dateExpires }),
    ...(number && { messageNumber: number }),
    ...placed(geometry),
  });
}

/** A warning with several places may come as several features of one number. */
function joined(parts: readonly NavWarning[]): NavWarning[] {
  const warnings = new Map<string, NavWarning>();
  for (const part of parts) {
    const known = warnings.get(part.id);
    const [places, areas] = [
      [...(known?.places ?? []), ...part.places],
      [...(known?.areas ?? []), ...part.areas],
    ];
    warnings.set(part.id, { ...(known ?? part), places, areas });
  }
  return [...warnings.values()];
}

export const PortugueseWarnings = v.pipe(
  v.object({ features: v.array(GeoFeature) }),
  v.transform(({ features }) => joined(features.map(parsePortugueseWarning))),
);
