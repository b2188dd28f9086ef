import { byShownAt } from '../../../common/cellOrder';
import type { ChartCell, RegulatedAreaRecord } from '../../../common/encObjects';
import { holds } from '../../../common/holds';
import type { LatLng } from '../../../common/sphere';
import { CLOSEST_ZOOM } from '../../core/map/baseMaps';
import { holdsPlace } from '../../core/map/places/outline';
import type { Place } from '../../core/map/places/place';

export type RegulatedPlace = RegulatedAreaRecord & Place;

/** Where one is warned, whatever else is said there. */
const CAUTIONS = new Set(['CTNARE', 'MIPARE', 'DMPGRD', 'PRCARE']);
const NATURE = /reserve|sanctuary|sensitive/;

/** Bans, those first that keep the boat out or off her anchor, other restrictions, cautions, nature, and what only has a name. */
export function rankOf({ restrictions = [], s57, category }: RegulatedAreaRecord): number {
  if (restrictions.some(([words]) => /^(entry|anchoring) prohibited/.test(words))) return -1;
  if (restrictions.some(([words]) => words.includes('prohibited'))) return 0;
  if (restrictions.length > 0) return 1;
  if (CAUTIONS.has(s57)) return 2;
  return NATURE.test(category?.[0] ?? '') ? 3 : 4;
}

/** The finest cell that knows a place: it alone says what holds there. */
const speakingFor = ({ lat, lng }: LatLng, cells: readonly ChartCell[]) =>
  cells
    .filter(({ coverage }) => coverage.some((area) => holds(area, [lng, lat])))
    .sort(byShownAt(CLOSEST_ZOOM))[0]?.name;

/** All areas with rules that a place lies in, what is forbidden first. What several parts of a cell say is told once. */
export function rulesAt(
  areas: readonly RegulatedPlace[],
  cells: readonly ChartCell[],
  at: LatLng,
): RegulatedPlace[] {
  const speaking = speakingFor(at, cells);
  const here = areas
    .filter((area) => (speaking === undefined || area.cell === speaking) && holdsPlace(area, at))
    .sort((a, b) => rankOf(a) - rankOf(b));
  const saying = ({ s57, name, restrictions, category, season, info }: RegulatedPlace) =>
    JSON.stringify([s57, name, restrictions, category, season, info]);
  const told = new Set<string>();
  return here.filter((area) => !told.has(saying(area)) && told.add(saying(area)));
}
