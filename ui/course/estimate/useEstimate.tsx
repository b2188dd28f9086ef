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
  /** "fixed": the boat steers `heading`. "chase": it always steers towards the destination. */
  mode: 'fixed' | 'chase';
}

const DEFAULTS: Choices = { start: null, heading: 90, hours: 48, mode: 'fixed' };

/** The sailor's choices for the estimated track. They are reset when its layer is switched off. */
export const useEstimateChoices = create<Choices>()(() => DEFAULTS);

/** Resets all choices. With a destination, the boat then steers towards it. */
export const resetEstimate = (hasDestination: boolean) =>
  useEstimateChoices.setState({ ...DEFAULTS, mode: hasDestination ? 'chase' : 'fixed' });

/** Sets the start point, and the heading towards the destination if there is one. */
export function startEstimateAt(start: LatLng, destination: LatLng | null) {
  useEstimateChoices.setState({ start });
  if (destination)
    useEstimateChoices.setState({
      heading: Math.round(initialBearingDeg(start.lat, start.lng, destination.lat, destination.lng)) % 360,
    });
}

/** The last mark of the active route. */
export const useDestination = (): LatLng | null => useUserRoutes(activePassage)?.waypoints.at(-1) ?? null;

const UPDATE_MS = 60_000;

export interface Estimate {
  /** The missing input; null if there is a result. */
  missing: 'start' | 'polar' | 'wind' | null;
  result: DrEstimate | null;
  /** True if the wind comes from the loaded GRIB file, false if it is the wind measured now. */
  usesFile: boolean;
}

/** The track that the boat would sail by its polar, in the wind of the loaded GRIB file, or else in the wind measured now. */
export function useEstimate(): Estimate {
  const { start, heading, hours, mode } = useEstimateChoices();
  const polar = usePolarSelection(activePolar);
  const file = useGribStack((s) => s.gribFile);
  const destination = useDestination();
  const startMs = useNow(UPDATE_MS);
  return useMemo((): Estimate => {
    const measured = trueWind(useInstruments.getState().data, Date.now());
    const usesFile = file !== null;
    const without = (missing: Estimate['missing']) => ({ missing, result: null, usesFile });
    if (!start) return without('start');
    if (!polar) return without('polar');
    if (!file && !measured) return without('wind');
    const constantWind = measured && { speed: measured.speedKn, direction: measured.fromDeg, gust: null };
    // `projectDeadReckoning` reads only the values, so the source has no effect.
    const constantWeather: Pick<WeatherHere, 'wind' | 'current'> = {
      wind: constantWind && { value: constantWind, source: 'forecast', fetchedAt: startMs },
      current: null,
    };
    const onHand = { file, areas: [], points: [] };
    const towards = mode === 'chase' && destination ? destination : heading;
    const result = projectDeadReckoning({
      start,
      startMs,
      hours,
      polar,
      towards,
      weatherAt: (position, timeMs) => (file ? weatherAt(onHand, position, timeMs) : constantWeather),
    });
    return { missing: null, result, usesFile };
  }, [start, heading, hours, mode, polar, file, destination, startMs]);
}
