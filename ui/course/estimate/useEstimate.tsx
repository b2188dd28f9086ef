import { useMemo } from 'react';
import { create } from 'zustand';
import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { useNow } from '../../core/kit/useNow';
import { trueWind } from '../../onboard/signalk/trueWind';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { activePassage, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../../routing/polar/usePolarSelection';
import { type WeatherHere, weatherAt } from '../../weather/at/weatherAt';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { type DrEstimate, projectDeadReckoning } from './projectDeadReckoning';

interface Choices {
  start: LatLng | null;
  heading: number;
  hours: number;
  mode: 'fixed' | 'chase';
}

const AT_FIRST: Choices = { start: null, heading: 90, hours: 48, mode: 'fixed' };

/** What the sailor has chosen for the estimate; forgotten when its layer is switched off. */
export const useEstimateChoices = create<Choices>()(() => AT_FIRST);
const set = useEstimateChoices.setState;

/** Opens the tool anew. */
export const beginEstimate = (hasDestination: boolean) =>
  set({ ...AT_FIRST, mode: hasDestination ? 'chase' : 'fixed' });

export function startEstimateAt(start: LatLng, destination: LatLng | null) {
  set({ start });
  if (destination)
    set({
      heading: Math.round(initialBearingDeg(start.lat, start.lng, destination.lat, destination.lng)) % 360,
    });
}

/** The last mark of the active route. */
export const useDestination = (): LatLng | null => useUserRoutes(activePassage)?.waypoints.at(-1) ?? null;

const RECKON_MS = 60_000;

export interface Estimate {
  /** What is missing for one; null with a result. */
  lacks: 'start' | 'polar' | 'wind' | null;
  result: DrEstimate | null;
  usesFile: boolean;
}

/** Where the forecast, or the wind that blows now, and the chosen polar would take the boat. */
export function useEstimate(): Estimate {
  const { start, heading, hours, mode } = useEstimateChoices();
  const polar = usePolarSelection(activePolar);
  const file = useGribStack((s) => s.gribFile);
  const destination = useDestination();
  const startMs = useNow(RECKON_MS);
  return useMemo((): Estimate => {
    const measured = trueWind(useInstruments.getState().data, Date.now());
    const usesFile = file !== null;
    const without = (lacks: Estimate['lacks']) => ({ lacks, result: null, usesFile });
    if (!start) return without('start');
    if (!polar) return without('polar');
    if (!file && !measured) return without('wind');
    const steady = measured && { speed: measured.speedKn, direction: measured.fromDeg, gust: null };
    const now: Pick<WeatherHere, 'wind' | 'current'> = {
      wind: steady && { value: steady, source: 'forecast', fetchedAt: startMs },
      current: null,
    };
    const onHand = { file, areas: [], points: [], climatology: null };
    const towards = mode === 'chase' && destination ? destination : heading;
    const result = projectDeadReckoning({
      start,
      startMs,
      hours,
      polar,
      towards,
      weatherAt: (at, timeMs) => (file ? weatherAt(onHand, at, timeMs) : now),
    });
    return { lacks: null, result, usesFile };
  }, [start, heading, hours, mode, polar, file, destination, startMs]);
}
