import { useCallback, useEffect, useState } from 'react';
import type { ForecastPoint } from '../core/net/forecastPoint';
import { fetchPointForecast } from '../core/net/pointForecast';
import { useForecastGrid } from './chart/useForecastGrid';
import { type ForecastAtHand, forecastAtHand } from './forecastAtHand';
import { useGribStack } from './grib/files/useGribStack';

export type PointForecastLoad =
  | { phase: 'loading' }
  /** `from` is set when the weather service gave nothing, and what is on the chart stands in. */
  | { phase: 'ready'; forecast: ForecastPoint; from?: ForecastAtHand['from'] }
  | { phase: 'failed' };

const ATTEMPTS = 5;
const PAUSE_MS = 500;

/** The forecast of a position, asked for again a few times before it counts as failed. */
export function usePointForecast(lat: number, lng: number): { load: PointForecastLoad; retry: () => void } {
  const [load, setLoad] = useState<PointForecastLoad>({ phase: 'loading' });
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    let left = false;
    let timer: ReturnType<typeof setTimeout>;
    const ask = async (attempt: number) => {
      const forecast = await fetchPointForecast(lat, lng);
      if (left) return; // an answer for another position must not land
      const { gribFile } = useGribStack.getState();
      const { grid } = useForecastGrid.getState();
      const atHand = forecast ? { forecast } : forecastAtHand({ gribFile, grid }, lat, lng, Date.now());
      if (atHand) setLoad({ phase: 'ready', ...atHand });
      else if (attempt === ATTEMPTS) setLoad({ phase: 'failed' });
      else timer = setTimeout(ask, PAUSE_MS, attempt + 1);
    };
    setLoad({ phase: 'loading' });
    ask(1);
    return () => {
      left = true;
      clearTimeout(timer);
    };
  }, [lat, lng, round]);
  return { load, retry: useCallback(() => setRound((count) => count + 1), []) };
}
