import { create } from 'zustand';
import { useChartPlace } from '../../core/session/useChartPlace';
import { showPlace } from '../../core/session/useFlyTo';
import type { RouteForecastAlert } from './routeDanger';

/** The alert that the chart shows. */
export const useShownAlert = create<{ alert: RouteForecastAlert | null }>()(() => ({ alert: null }));

const LEAST_ZOOM = 7;

export function showAlert(alert: RouteForecastAlert) {
  useShownAlert.setState({ alert });
  showPlace(alert.lat, alert.lng, Math.max(LEAST_ZOOM, useChartPlace.getState().zoom));
}

export const hideAlert = () => useShownAlert.setState({ alert: null });
