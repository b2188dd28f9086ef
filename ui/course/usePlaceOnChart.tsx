import { useCallback } from 'react';
import { type LatLng, unwrapLongitude } from '../../common/sphere';
import { useCentreLongitude } from '../core/map/useChartView';

/** Puts a position on the copy of the world that the chart shows, also across 180°. */
export function usePlaceOnChart(): (at: LatLng) => LatLng {
  const centreLng = useCentreLongitude();
  return useCallback(({ lat, lng }) => ({ lat, lng: unwrapLongitude(lng, centreLng) }), [centreLng]);
}
