import { create } from 'zustand';
import { useChartPlace } from '../../core/session/useChartPlace';
import { showPlace } from '../../core/session/useFlyTo';
import type { RouteForecastAlert } from './routeDanger';

/** The weather alert on the route that the sailor has chosen in the list, and that the chart marks. */
export const useShownAlert = create<{ alert: RouteForecastAlert | null }>()(() => ({ alert: null }));

const MIN_ZOOM = 7;

export function showAlert(alert: RouteForecastAlert) {
  useShownAlert.setState({ alert });
  showPlace(alert.lat, alert.lng, Math.max(MIN_ZOOM, useChartPlace.getState().zoom));
}

export const hideAlert = () => useShownAlert.setState({ alert: null });
