import { RAD } from '../../../common/angles';
import { type Box, boxAround, haversineNm, type LatLng, METRES_PER_NM } from '../../../common/sphere';
import { inBothLanguages, lookUp, type Message } from '../../core/i18n/texts';
import { countryName, DESTINATIONS, flagOf } from '../../countries/destinations';
import { nearbySeaSeekPOIs } from '../../harbours/pilot/nearbyPois';
import { atlas as texts } from './atlasTexts';
import { faoAreaAt } from './faoAreas';
import { atlasBox } from './species';
import type { AtlasContext } from './useAtlas';

/** An area whose animals are listed. */
export interface AtlasScope {
  label: Message;
  box: Box;
  /** True for one of the FAO's fishing areas. Others are widened if hardly any animals are recorded in them. */
  isFao?: boolean;
}

/** Positions and areas from which the scope is chosen. */
interface Around {
  centre: LatLng;
  view: Box | null;
  route: readonly LatLng[];
  drawn: Box | null;
}

const ROUTE_MARGIN_DEG = 1;
const PORT_MARGIN_DEG = 0.75;
/** Maximum distance of the nearest anchorage: 50 km. */
const MAX_ANCHORAGE_NM = 50_000 / METRES_PER_NM;
const ANCHORAGE_RADIUS_KM = 15;
const KM_PER_DEG = 111;

function boxAroundPointKm({ lat, lng }: LatLng, km: number): Box {
  const latDeg = km / KM_PER_DEG;
  const lngDeg = latDeg / Math.max(0.1, Math.cos(lat * RAD));
  return { south: lat - latDeg, north: lat + latDeg, west: lng - lngDeg, east: lng + lngDeg };
}

/** The coast around the ports of entry of the nearest country. */
function countryNear(position: LatLng): AtlasScope | null {
  const ports = DESTINATIONS.flatMap((country) =>
    country.portsOfEntry.map((port) => ({
      country,
      nm: haversineNm(position.lat, position.lng, port.lat, port.lng),
    })),
  );
  const nearest = ports.reduce((best, port) => (port.nm < best.nm ? port : best), {
    country: DESTINATIONS[0],
    nm: Number.POSITIVE_INFINITY,
  }).country;
  const box = nearest && boxAround(nearest.portsOfEntry, PORT_MARGIN_DEG);
  return box
    ? { label: inBothLanguages((language) => `${flagOf(nearest)} ${countryName(nearest, language)}`), box }
    : null;
}

/** The area for a choice such as "visible" or "route"; null where there is none. */
export function resolveAtlasScope(context: AtlasContext, around: Around): AtlasScope | null {
  const { centre, view, route, drawn } = around;
  const scopeOf = (label: Message, box: Box | null): AtlasScope | null =>
    box && { label, box: atlasBox(box) };
  switch (context) {
    case 'visible':
      return scopeOf({ text: texts.visibleArea }, view);
    case 'route':
      return scopeOf({ text: texts.activeRoute }, boxAround(route, ROUTE_MARGIN_DEG));
    case 'drawn':
      return scopeOf({ text: texts.drawnZone }, drawn);
    case 'country':
      return countryNear(centre);
    case 'fao': {
      const area = faoAreaAt(centre.lat, centre.lng);
      if (!area) return null;
      const label = inBothLanguages((language) => `FAO ${area.code} — ${lookUp(area.name, language)}`);
      return { label, box: area, isFao: true };
    }
    case 'anchorage': {
      const [near] = nearbySeaSeekPOIs(centre.lat, centre.lng, MAX_ANCHORAGE_NM, 1);
      return near ? scopeOf(near.poi.name, boxAroundPointKm(near.poi, ANCHORAGE_RADIUS_KM)) : null;
    }
  }
}
