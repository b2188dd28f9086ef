/*
 * Holds a fixed list of places on ocean passages and answers two questions about it. One function
 * turns a waypoint's name and position into a tag for a prompt, the other finds the place that a
 * click on the chart meant. Both go through the whole list by great-circle distance, but the tag
 * takes the first match and the click the nearest. They keep no state, so their calls need no
 * order; the click depends on a land test that the caller passes in.
 */
import { RAD } from '../../../common/angles';
import type { LandTest } from '../../../common/land/landTest';
import { haversineNm, type LatLng } from '../../../common/sphere';

/** A cape, strait, island or harbour on common ocean passages. */
export interface PassagePoint {
  /**
   * Unique in the list, and begins with 'pp-' in each entry.
   */
  id: string;
  /**
   * Compared letter for letter by `passagePointTag`, accents and commas included. After a change
   * here, waypoints that carry the old name are recognized by their position alone.
   */
  name: string;
  /**
   * Decimal degrees, negative in the south.
   */
  lat: number;
  /**
   * Decimal degrees from -180 to 180, negative in the west: Fiji is at 178.433, Tonga beyond the
   * date line at -174.
   */
  lng: number;
  /**
   * Decides the tag. A new type that isn't added to `TRANSIT_POINT_TYPES` is tagged with its own
   * name in capitals, as islands are.
   */
  type: 'cape' | 'channel' | 'strait' | 'island' | 'anchorage';
}

/**
 * The order matters where two entries match: `passagePointTag` takes the earlier one, and so does
 * `clickedPassagePoint` if both are equally far from the click.
 */
export const PASSAGE_POINTS: readonly PassagePoint[] = [
  { id: 'pp-finisterre', name: 'Cap Finisterre', lat: 42.883, lng: -9.272, type: 'cape' },
  { id: 'pp-sao-vicente', name: 'Cabo de São Vicente', lat: 37.023, lng: -8.997, type: 'cape' },
  { id: 'pp-roca', name: 'Cabo da Roca', lat: 38.781, lng: -9.499, type: 'cape' },
  { id: 'pp-ushant', name: "Île d'Ouessant", lat: 48.457, lng: -5.089, type: 'island' },
  { id: 'pp-lizard', name: 'Lizard Point', lat: 49.96, lng: -5.203, type: 'cape' },
  { id: 'pp-lands-end', name: "Land's End", lat: 50.066, lng: -5.713, type: 'cape' },
  { id: 'pp-fastnet', name: 'Fastnet Rock', lat: 51.386, lng: -9.602, type: 'island' },
  { id: 'pp-biscay-ne', name: 'Biscay NE corner', lat: 47.5, lng: -3, type: 'channel' },
  { id: 'pp-goulet-brest', name: 'Goulet de Brest', lat: 48.327, lng: -4.61, type: 'channel' },
  { id: 'pp-chenal-four', name: 'Chenal du Four', lat: 48.378, lng: -4.773, type: 'channel' },
  { id: 'pp-raz-sein', name: 'Raz de Sein', lat: 48.037, lng: -4.737, type: 'channel' },
  { id: 'pp-needles', name: 'The Needles', lat: 50.66, lng: -1.588, type: 'channel' },
  { id: 'pp-gibraltar', name: 'Strait of Gibraltar', lat: 35.96, lng: -5.585, type: 'strait' },
  { id: 'pp-tarifa', name: 'Punta de Tarifa', lat: 36.003, lng: -5.607, type: 'cape' },
  { id: 'pp-sicily', name: 'Strait of Messina', lat: 38.232, lng: 15.636, type: 'strait' },
  { id: 'pp-bonifacio', name: 'Strait of Bonifacio', lat: 41.25, lng: 9.2, type: 'strait' },
  { id: 'pp-cape-bon', name: 'Cap Bon', lat: 37.079, lng: 11.045, type: 'cape' },
  { id: 'pp-cabo-gata', name: 'Cabo de Gata', lat: 36.725, lng: -2.195, type: 'cape' },
  { id: 'pp-cape-matapan', name: 'Cape Matapan', lat: 36.383, lng: 22.483, type: 'cape' },
  { id: 'pp-cape-sounion', name: 'Cape Sounion', lat: 37.65, lng: 24.024, type: 'cape' },
  { id: 'pp-corinth-canal', name: 'Corinth Canal', lat: 37.934, lng: 22.989, type: 'channel' },
  { id: 'pp-lanzarote-s', name: 'Lanzarote South', lat: 28.85, lng: -13.85, type: 'island' },
  { id: 'pp-gran-canaria', name: 'Las Palmas, Gran Canaria', lat: 28.15, lng: -15.417, type: 'anchorage' },
  { id: 'pp-tenerife-s', name: 'Tenerife South', lat: 28, lng: -16.65, type: 'island' },
  { id: 'pp-la-palma', name: 'La Palma', lat: 28.683, lng: -17.833, type: 'island' },
  { id: 'pp-madeira', name: 'Funchal, Madeira', lat: 32.633, lng: -16.917, type: 'anchorage' },
  { id: 'pp-porto-santo', name: 'Porto Santo', lat: 33.067, lng: -16.333, type: 'island' },
  { id: 'pp-azores-horta', name: 'Horta, Azores', lat: 38.533, lng: -28.633, type: 'anchorage' },
  { id: 'pp-azores-ponta', name: 'Ponta Delgada, Azores', lat: 37.733, lng: -25.683, type: 'anchorage' },
  { id: 'pp-cape-verde', name: 'Mindelo, Cape Verde', lat: 16.883, lng: -25, type: 'anchorage' },
  { id: 'pp-barbados', name: 'Barbados', lat: 13.1, lng: -59.617, type: 'island' },
  { id: 'pp-martinique', name: 'Le Marin, Martinique', lat: 14.45, lng: -60.875, type: 'anchorage' },
  { id: 'pp-st-lucia', name: 'Rodney Bay, St Lucia', lat: 14.083, lng: -60.95, type: 'anchorage' },
  { id: 'pp-stmartin', name: 'St Martin', lat: 18.067, lng: -63.083, type: 'island' },
  { id: 'pp-vieques', name: 'Vieques Passage', lat: 18.133, lng: -65.433, type: 'channel' },
  { id: 'pp-mona', name: 'Mona Passage', lat: 18.333, lng: -67.833, type: 'channel' },
  { id: 'pp-windward', name: 'Windward Passage', lat: 19.833, lng: -73.833, type: 'channel' },
  { id: 'pp-panama', name: 'Panama Canal (Caribbean)', lat: 9.367, lng: -79.917, type: 'channel' },
  { id: 'pp-panama-pac', name: 'Panama Canal (Pacific)', lat: 8.95, lng: -79.55, type: 'channel' },
  { id: 'pp-bermuda', name: "St George's, Bermuda", lat: 32.383, lng: -64.667, type: 'anchorage' },
  { id: 'pp-cape-hatteras', name: 'Cape Hatteras', lat: 35.217, lng: -75.533, type: 'cape' },
  { id: 'pp-chesapeake', name: 'Chesapeake Bay Entrance', lat: 36.967, lng: -76, type: 'channel' },
  { id: 'pp-cape-cod', name: 'Cape Cod Canal', lat: 41.767, lng: -70.5, type: 'channel' },
  { id: 'pp-nantucket', name: 'Nantucket', lat: 41.283, lng: -70.1, type: 'island' },
  { id: 'pp-good-hope', name: 'Cape of Good Hope', lat: -34.357, lng: 18.474, type: 'cape' },
  { id: 'pp-agulhas', name: 'Cape Agulhas', lat: -34.833, lng: 20.017, type: 'cape' },
  { id: 'pp-cape-town', name: 'Cape Town', lat: -33.917, lng: 18.417, type: 'anchorage' },
  { id: 'pp-dakar', name: 'Dakar, Senegal', lat: 14.683, lng: -17.433, type: 'anchorage' },
  { id: 'pp-suez-n', name: 'Port Said (Suez N)', lat: 31.267, lng: 32.3, type: 'channel' },
  { id: 'pp-suez-s', name: 'Suez Canal (S)', lat: 29.95, lng: 32.55, type: 'channel' },
  { id: 'pp-bab-mandeb', name: 'Bab el-Mandeb', lat: 12.583, lng: 43.333, type: 'strait' },
  { id: 'pp-aden', name: 'Gulf of Aden', lat: 12.5, lng: 45, type: 'channel' },
  { id: 'pp-socotra', name: 'Socotra', lat: 12.467, lng: 53.833, type: 'island' },
  { id: 'pp-chagos', name: 'Chagos Archipelago', lat: -6.5, lng: 72, type: 'island' },
  { id: 'pp-reunion', name: 'La Réunion', lat: -20.867, lng: 55.45, type: 'island' },
  { id: 'pp-mauritius', name: 'Port Louis, Mauritius', lat: -20.15, lng: 57.5, type: 'anchorage' },
  { id: 'pp-maldives', name: 'Maldives (Uligan)', lat: 6.683, lng: 73.167, type: 'island' },
  { id: 'pp-cochin', name: 'Cochin, India', lat: 9.967, lng: 76.267, type: 'anchorage' },
  { id: 'pp-galle', name: 'Galle, Sri Lanka', lat: 6.033, lng: 80.217, type: 'anchorage' },
  { id: 'pp-malacca', name: 'Strait of Malacca', lat: 2.5, lng: 101.5, type: 'strait' },
  { id: 'pp-singapore', name: 'Singapore Strait', lat: 1.267, lng: 103.833, type: 'strait' },
  { id: 'pp-lombok', name: 'Lombok Strait', lat: -8.4, lng: 115.7, type: 'strait' },
  { id: 'pp-torres', name: 'Torres Strait', lat: -10.583, lng: 142.167, type: 'strait' },
  { id: 'pp-galapagos', name: 'Galápagos (Wreck Bay)', lat: -0.9, lng: -89.617, type: 'anchorage' },
  { id: 'pp-marquesas', name: 'Hiva Oa, Marquesas', lat: -9.8, lng: -139.033, type: 'anchorage' },
  { id: 'pp-tahiti', name: 'Papeete, Tahiti', lat: -17.533, lng: -149.567, type: 'anchorage' },
  { id: 'pp-bora-bora', name: 'Bora Bora', lat: -16.5, lng: -151.75, type: 'island' },
  { id: 'pp-tonga', name: "Vava'u, Tonga", lat: -18.65, lng: -174, type: 'anchorage' },
  { id: 'pp-fiji', name: 'Suva, Fiji', lat: -18.133, lng: 178.433, type: 'anchorage' },
  { id: 'pp-noumea', name: 'Nouméa, New Caledonia', lat: -22.267, lng: 166.433, type: 'anchorage' },
  { id: 'pp-opua', name: 'Opua, New Zealand', lat: -35.317, lng: 174.117, type: 'anchorage' },
  { id: 'pp-auckland', name: 'Auckland, NZ', lat: -36.85, lng: 174.767, type: 'anchorage' },
  { id: 'pp-hawaii', name: 'Honolulu, Hawaii', lat: 21.3, lng: -157.867, type: 'anchorage' },
  { id: 'pp-sydney', name: 'Sydney Harbour', lat: -33.85, lng: 151.233, type: 'anchorage' },
  { id: 'pp-darwin', name: 'Darwin', lat: -12.467, lng: 130.85, type: 'anchorage' },
  { id: 'pp-cape-leeuwin', name: 'Cape Leeuwin', lat: -34.367, lng: 115.133, type: 'cape' },
  { id: 'pp-cape-horn', name: 'Cape Horn', lat: -55.983, lng: -67.267, type: 'cape' },
  { id: 'pp-le-maire', name: 'Strait of Le Maire', lat: -54.833, lng: -65, type: 'strait' },
  { id: 'pp-magellan', name: 'Strait of Magellan', lat: -52.567, lng: -70, type: 'strait' },
  { id: 'pp-fernando', name: 'Fernando de Noronha', lat: -3.85, lng: -32.417, type: 'island' },
  { id: 'pp-salvador', name: 'Salvador, Brazil', lat: -12.983, lng: -38.517, type: 'anchorage' },
  { id: 'pp-rio', name: 'Rio de Janeiro', lat: -22.9, lng: -43.167, type: 'anchorage' },
];

/** Types of points where no boat can stop or wait. */
const TRANSIT_POINT_TYPES: ReadonlySet<PassagePoint['type']> = new Set(['channel', 'strait', 'cape']);
/**
 * Within this distance a waypoint counts as the point itself, so that it gets its tag even if it
 * has another name or none.
 */
const AT_POINT_NM = 1;

/**
 * A tag for a language model's prompt that says whether a boat can stop at a waypoint. Empty unless it is a known
 * point.
 */
export function passagePointTag(name: string | undefined, lat: number, lng: number): string {
  // Name and position count alike, and the first entry that matches in either way wins. So a
  // waypoint called 'Cape Horn' matches that entry wherever it lies, unless an earlier entry is
  // less than 1 NM from it. An undefined name equals none in the list, which leaves the distance
  // to decide.
  const point = PASSAGE_POINTS.find(
    (candidate) =>
      candidate.name === name || haversineNm(lat, lng, candidate.lat, candidate.lng) < AT_POINT_NM,
  );
  // The other results begin with a space, so that a tag can directly follow a name; this one
  // leaves the text as it was.
  if (!point) return '';
  // Has to come before the last return, which would tag a strait merely as ' [STRAIT]', without
  // saying that no boat can stop there.
  if (TRANSIT_POINT_TYPES.has(point.type)) return ' [TRANSIT — no anchorage possible]';
  // Only 'anchorage' and 'island' get this far, so the second case gives ' [ISLAND]'.
  return point.type === 'anchorage' ? ' [PORT/ANCHORAGE]' : ` [${point.type.toUpperCase()}]`;
}

/** Maximum distance between the pointer and the clicked point. */
const SNAP_PX = 12;
/** Maximum distance in miles, for small scales where a few pixels cover many miles. */
const SNAP_NM = 3;

/**
 * Returns the passage point that was clicked on a chart of this zoom, or null. Half of the points lie on land, at capes and
 * towns. Only a click on land finds those, so that a click at sea never makes a waypoint on land. Without the land data none is
 * found.
 */
export function clickedPassagePoint(
  { lat, lng }: LatLng,
  zoom: number,
  isLand: LandTest | null,
): PassagePoint | null {
  // Without the data, a point ashore couldn't be told from one at sea, and the check at the end
  // would have nothing to go by.
  if (!isLand) return null;
  // The equator's 21,600 NM are spread over a world 256 px wide at zoom 0, which doubles with each
  // zoom level. Mercator stretches the chart away from the equator, so a pixel covers fewer miles
  // there, by the cosine of the latitude. Near Cape Horn, at 56° S, that makes about 0.37 NM per
  // pixel at zoom 7 and 0.09 at zoom 9.
  const nmPerPx = ((60 * 360) / (256 * 2 ** zoom)) * Math.cos(lat * RAD);
  let nearest: PassagePoint | null = null;
  // The smaller limit holds. Near Cape Horn, 12 px are about 4.4 NM at zoom 7, so the limit is 3
  // NM and a click 2.5 NM off finds the cape. At zoom 9 they are 1.1 NM, and the same click finds
  // nothing.
  let nearestNm = Math.min(SNAP_NM, SNAP_PX * nmPerPx);
  for (const point of PASSAGE_POINTS) {
    const distanceNm = haversineNm(lat, lng, point.lat, point.lng);
    // `nearestNm` is first the limit and then the distance of the best point so far, so one
    // comparison serves both. A click at 35.98, -5.596 is about 1.3 NM from the Strait of
    // Gibraltar, and Punta de Tarifa at 1.5 NM no longer replaces it. A point exactly at the limit
    // isn't found.
    if (distanceNm >= nearestNm) continue;
    nearest = point;
    nearestNm = distanceNm;
  }
  // A point at sea is found from anywhere, one on land only if the click is on land too. Just the
  // nearest point is tested: if it is turned down, the result is null and not the next nearest.
  return nearest && (!isLand(nearest.lat, nearest.lng) || isLand(lat, lng)) ? nearest : null;
}
