import { clearanceNm } from '../../../common/land/clearance';
import { isLand, landMask } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { placesAlong } from '../placesAlong';
import { type Charts, chartedAt, isFineEnough, tileAt } from './chartedAt';

/** Near land one looks for rocks, farther out for the coast. */
const NEAR_LAND_NM = 3;
const CLOSE_ZOOM = 15;
const OPEN_SEA_ZOOM = 9;

const isNearLand = ({ lat, lng }: LatLng) =>
  isLand(lat, lng) || clearanceNm(landMask(), lat, lng, lat, lng, NEAR_LAND_NM) < NEAR_LAND_NM;

export interface ChartedWay {
  /** How much of the way is on charts that are fine enough there, from 0 to 1. */
  share: number;
  /** Which charts these are, by their ids. */
  charts: ReadonlySet<string>;
}

/** What the charts have of a way, as close as one looks at it under way. */
export async function chartedWay(way: readonly LatLng[], charts: Charts): Promise<ChartedWay> {
  await ensureLandLoaded();
  const looks = placesAlong(way).map((place) => ({
    place,
    zoom: isNearLand(place) ? CLOSE_ZOOM : OPEN_SEA_ZOOM,
  }));
  await Promise.all(
    charts.pictures.map((picture) => picture.lookUp(looks.map(({ place, zoom }) => tileAt(place, zoom)))),
  );
  const found = looks.flatMap(({ place, zoom }) => {
    const charted = chartedAt(charts, place, zoom);
    return charted && isFineEnough(charted) ? charted : [];
  });
  return { share: found.length / looks.length, charts: new Set(found.map(({ chartId }) => chartId)) };
}
