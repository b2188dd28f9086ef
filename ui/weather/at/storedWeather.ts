import { create } from 'zustand';
import { loadOnce } from '../../core/loadOnce';
import { pause } from '../../core/net/pause';
import { warmForecastCache } from '../../core/net/pointForecast';
import { restoreAreas } from '../areas/useForecastAreas';
import { useGribStack } from '../grib/files/useGribStack';

/** Whether the weather that earlier sessions have stored is on hand. */
export const useStoredWeather = create<{ isRead: boolean }>()(() => ({ isRead: false }));

/** After this time the rest counts as unreadable, so that no verdict waits for it. */
const TIMEOUT_MS = 15_000;

const gribsAreRestored = () =>
  new Promise<void>((resolve) => {
    const resolveIfRestored = () => useGribStack.getState().isRestored && resolve();
    useGribStack.subscribe(resolveIfRestored);
    resolveIfRestored();
  });

/** Reads the stored forecasts, once, and waits for the GRIB files. */
export const readStoredWeather = loadOnce(async (): Promise<void> => {
  const read = Promise.allSettled([warmForecastCache(), restoreAreas(), gribsAreRestored()]);
  await Promise.race([read, pause(TIMEOUT_MS, undefined)]);
  useStoredWeather.setState({ isRead: true });
});
