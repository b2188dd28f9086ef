import { byShownAt } from '../../../common/cellOrder';
import type { ChartCell, RegulatedAreaRecord } from '../../../common/encObjects';
import { polygonContains } from '../../../common/polygonContains';
import type { LatLng } from '../../../common/sphere';
import { CLOSEST_ZOOM } from '../../core/map/baseMaps';
import { areaContains } from '../../core/map/places/outline';
import type { Place } from '../../core/map/places/place';

export type RegulatedPlace = RegulatedAreaRecord & Place;

/** S-57 classes of areas that call for caution, such as CTNARE, a caution area, and MIPARE, one for military practice. */
const CAUTIONS = new Set(['CTNARE', 'MIPARE', 'DMPGRD', 'PRCARE']);
const NATURE = /reserve|sanctuary|sensitive/;

/**
 * Returns an area's rank. Areas are listed from the lowest rank to the highest: bans of entry or anchoring, other bans, other
 * restrictions, areas of caution, nature reserves, and all others.
 */
export function rankOf({ restrictions = [], s57, category }: RegulatedAreaRecord): number {
  if (restrictions.some(([english]) => /^(entry|anchoring) prohibited/.test(english))) return -1;
  if (restrictions.some(([english]) => english.includes('prohibited'))) return 0;
  if (restrictions.length > 0) return 1;
  if (CAUTIONS.has(s57)) return 2;
  return NATURE.test(category?.[0] ?? '') ? 3 : 4;
}

/** Returns the name of the most detailed chart cell that covers a place. */
const finestCellAt = ({ lat, lng }: LatLng, cells: readonly ChartCell[]) =>
  cells
    .filter(({ coverage }) => coverage.some((area) => polygonContains(area, [lng, lat])))
    .sort(byShownAt(CLOSEST_ZOOM))[0]?.name;

/**
 * Returns the regulated areas at a place, sorted by `rankOf`. Only those of the most detailed chart cell count. Parts of an area
 * with the same rules are returned once.
 */
export function rulesAt(
  areas: readonly RegulatedPlace[],
  cells: readonly ChartCell[],
  position: LatLng,
): RegulatedPlace[] {
  const finestCell = finestCellAt(position, cells);
  const areasAtPosition = areas
    .filter((area) => finestCell === undefined || area.cell === finestCell)
    .filter((area) => areaContains(area, position))
    .sort((a, b) => rankOf(a) - rankOf(b));
  const contentOf = ({ s57, name, restrictions, category, season, info }: RegulatedPlace) =>
    JSON.stringify([s57, name, restrictions, category, season, info]);
  const byContent = new Map<string, RegulatedPlace>();
  for (const area of areasAtPosition) {
    const content = contentOf(area);
    if (!byContent.has(content)) byContent.set(content, area);
  }
  return [...byContent.values()];
}
