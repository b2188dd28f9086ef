import { useEffect, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { ForecastPoint } from '../../core/net/forecastPoint';
import { fetchPointForecast } from '../../core/net/pointForecast';

const keyOf = ({ lat, lng }: LatLng) => `${lat},${lng}`;

/** The public forecasts of places, fetched one after the other; those of other places are forgotten. */
export function useWaypointForecasts(places: readonly LatLng[]): (at: LatLng) => ForecastPoint | undefined {
  const [forecasts, setForecasts] = useState<ReadonlyMap<string, ForecastPoint>>(new Map());
  const wanted = places.map(keyOf).join(' ');
  useEffect(() => {
    let left = false;
    const fetchAll = async () => {
      for (const key of wanted.split(' ').filter(Boolean)) {
        const [lat = 0, lng = 0] = key.split(',').map(Number);
        const forecast = await fetchPointForecast(lat, lng);
        if (left) return;
        if (forecast) setForecasts((known) => new Map(known).set(key, forecast));
      }
    };
    fetchAll();
    return () => {
      left = true;
    };
  }, [wanted]);
  return (at) => forecasts.get(keyOf(at));
}
