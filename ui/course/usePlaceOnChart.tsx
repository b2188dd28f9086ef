import { useCallback } from 'react';
import { type LatLng, unwrapLongitude } from '../../common/sphere';
import { useCentreLongitude } from '../core/map/useChartView';

/** Moves a position to the copy of the world that the chart shows: near 180° its longitude may have to exceed that. */
export type PlaceOnChart = (position: LatLng) => LatLng;

/** Returns the function for the present view: a new one only after the chart has moved far. */
export function usePlaceOnChart(): PlaceOnChart {
  const centreLng = useCentreLongitude();
  return useCallback(({ lat, lng }) => ({ lat, lng: unwrapLongitude(lng, centreLng) }), [centreLng]);
}
