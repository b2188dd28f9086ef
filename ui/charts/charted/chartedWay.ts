import { clearanceNm } from '../../../common/land/clearance';
import { isLand, landMask } from '../../../common/land/landTest';
import type { LatLng } from '../../../common/sphere';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { placesAlong } from '../placesAlong';
import { type Charts, chartedAt, isFineEnough, tileAt } from './chartedAt';

/** Within this distance of land, charts have to show single rocks; farther out, only the coast. */
const NEAR_LAND_NM = 3;
const CLOSE_ZOOM = 15;
const OPEN_SEA_ZOOM = 9;

const isNearLand = ({ lat, lng }: LatLng) =>
  isLand(lat, lng) || clearanceNm(landMask(), lat, lng, lat, lng, NEAR_LAND_NM) < NEAR_LAND_NM;

export interface ChartedWay {
  /** The share of the route for which a chart is fine enough, from 0 to 1. */
  share: number;
  /** The ids of the charts that are fine enough somewhere on the route. */
  charts: ReadonlySet<string>;
}

/** Returns how much of a route the charts cover in enough detail, at the zoom levels that are usual under way. */
export async function chartedWay(route: readonly LatLng[], charts: Charts): Promise<ChartedWay> {
  await ensureLandLoaded();
  const samples = placesAlong(route).map((place) => ({
    place,
    zoom: isNearLand(place) ? CLOSE_ZOOM : OPEN_SEA_ZOOM,
  }));
  await Promise.all(
    charts.rasterCharts.map((rasterChart) =>
      rasterChart.lookUp(samples.map(({ place, zoom }) => tileAt(place, zoom))),
    ),
  );
  const fineCharts = samples.flatMap(({ place, zoom }) => {
    const charted = chartedAt(charts, place, zoom);
    return charted && isFineEnough(charted) ? charted : [];
  });
  return {
    share: fineCharts.length / samples.length,
    charts: new Set(fineCharts.map(({ chartId }) => chartId)),
  };
}
