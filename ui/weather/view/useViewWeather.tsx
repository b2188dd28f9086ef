import { useCallback, useEffect, useMemo, useState } from 'react';
import { boxContains } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { errorMessage } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { FORECAST_FRESH_MS, isFreshForecast } from '../../core/net/forecastAge';
import { useReportState } from '../../core/net/reportState';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { repeatWhenDue } from '../../core/repeatWhenDue';
import { hourShown, type Moment } from '../../core/session/useShown';
import { restoreAreas, useForecastAreas } from '../areas/useForecastAreas';
import { gribMadeAtMs } from '../grib/decode/gribFile';
import { shownGribStep } from '../grib/decode/gribLookUp';
import { useGribStack } from '../grib/files/useGribStack';
import type { Lattice } from '../passage/lattice';
import type { WeatherField, WeatherGrid } from '../passage/weatherGrid';
import { gridFromFile } from './gridFromFile';
import { worstAt } from './moment';
import { type FetchView, fetchViewForecast, type ViewForecast } from './viewForecast';
import { latticeFor } from './viewLattice';

const viewTexts = defineTexts({
  nothing: [
    'The forecast has no such data here for this time.',
    'La prévision n’a pas ces données ici pour cette heure.',
  ],
  nothingInFile: [
    'The file {{file}} has no such data here for this time.',
    'Le fichier {{file}} n’a pas ces données ici pour cette heure.',
  ],
});

const REST_MS = 500;
const RETRY_MS = 60_000;

/** The weather that a layer draws, and its load state. */
export interface ViewWeather {
  /** While a new view is loading, the grid of the last one; null until there is any. */
  grid: WeatherGrid | null;
  /** The time to read from the grid: for a file its nearest time step, for a whole day `hourShown`. */
  timeMs: number;
  state: AnswerState;
  source: 'forecast' | 'grib';
}

type Fetched = Omit<ViewWeather, 'timeMs'> & { retry: () => void; filename?: string };

/** The public forecast over the visible part of the chart. All layers share one request. */
function useFetched(isWanted: boolean): Fetched {
  const view = useRestingView(REST_MS);
  const lattice = useMemo(() => latticeFor(view), [view]);
  return useFetchedView(fetchViewForecast, lattice, isWanted);
}

/**
 * The load state of a fetched forecast. If fetching has failed but a stale forecast is cached, that counts as old, not as failed.
 */
function loadStateOf({ problem, fetchedAt }: ViewForecast): AnswerState {
  const isOld = !isFreshForecast({ fetchedAt });
  return problem !== null && !isOld
    ? { phase: 'failed', reason: problem }
    : { phase: 'ready', fetchedAt, isOld };
}

/** The forecast at the nodes of a lattice, fetched again whenever it is stale. */
export function useFetchedView(fetchView: FetchView, lattice: Lattice, isWanted: boolean): Fetched {
  const [forecast, setForecast] = useState<ViewForecast | null>(null);
  const [state, setState] = useState<AnswerState>({ phase: 'loading' });
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round fetches again
  useEffect(() => {
    if (!isWanted) return;
    setState({ phase: 'loading' });
    return repeatWhenDue(async (signal, setDue) => {
      try {
        const newForecast = await fetchView(lattice, signal);
        signal.throwIfAborted();
        const { problem, fetchedAt } = newForecast;
        setForecast(newForecast);
        setState(loadStateOf(newForecast));
        const isComplete = problem === null && isFreshForecast(newForecast);
        setDue(isComplete ? fetchedAt + FORECAST_FRESH_MS : Date.now() + RETRY_MS);
      } catch (error) {
        if (signal.aborted) return;
        setForecast(null); // the last one belongs to another part of the sea
        setState({
          phase: 'failed',
          reason: errorMessage(error),
          isOffline: !useOfflineStatus.getState().online,
        });
        setDue(Date.now() + RETRY_MS);
      }
    });
  }, [fetchView, lattice, isWanted, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  return useMemo(
    () => ({ grid: forecast?.grid ?? null, state, retry, source: 'forecast' }),
    [forecast, state, retry],
  );
}

/** Whether any place has a value. */
const hasValue = (grid: WeatherGrid, field: WeatherField, moment: Moment) =>
  worstAt(grid, field, moment, 'highest', () => true)?.some((value) => !Number.isNaN(value)) ?? false;

/** Falls back on a cached forecast area, such as one prepared for a passage, when the fetched view is missing or older. */
function useCachedAreaInstead(fetched: Fetched, field: WeatherField): Fetched {
  const { state } = fetched;
  const { south, west, north, east } = useRestingView(REST_MS);
  const areas = useForecastAreas((s) => s.areas);
  const isLacking = state.phase === 'failed' || (state.phase === 'ready' && state.isOld);
  useEffect(() => {
    if (isLacking) void restoreAreas();
  }, [isLacking]);
  return useMemo(() => {
    if (!isLacking) return fetched;
    const viewFetchedAt = state.phase === 'ready' ? (state.fetchedAt ?? 0) : 0;
    const newerArea = areas.find(
      ({ grid, fetchedAt }) =>
        fetchedAt > viewFetchedAt &&
        grid.series[field] &&
        boxContains(grid.bounds, (south + north) / 2, (west + east) / 2),
    );
    if (!newerArea) return fetched;
    const { grid, fetchedAt } = newerArea;
    return { ...fetched, grid, state: { phase: 'ready', fetchedAt, isOld: true } };
  }, [fetched, field, areas, isLacking, state, south, west, north, east]);
}

/** Adds the time to read, reports the load state at the layer's switch, and says so when the grid lacks the field. */
function useReported(
  { grid, state, retry, source, filename }: Fetched,
  field: WeatherField,
  { at, span, from }: Moment,
): ViewWeather {
  const weather = useMemo((): ViewWeather => {
    const moment = { at, span, from };
    const timeMs = grid?.times.length === 1 ? (grid.times[0] as number) : hourShown(moment);
    const isMissing = grid === null || !hasValue(grid, field, moment);
    if (state.phase !== 'ready' || !isMissing) return { grid, timeMs, source, state };
    const reason = filename
      ? { text: viewTexts.nothingInFile, values: { file: filename } }
      : { text: viewTexts.nothing };
    return { grid: null, timeMs, source, state: { phase: 'nothing', reason } };
  }, [grid, state, source, filename, field, at, span, from]);
  useReportState(weather.state, retry);
  return weather;
}

/** The public forecast for a layer that draws this field, even while a forecast file is in use. */
export function useViewForecast(field: WeatherField, moment: Moment): ViewWeather {
  return useReported(useCachedAreaInstead(useFetched(true), field), field, moment);
}

/**
 * The weather for a layer that draws this field: from the forecast file in use, at its time step nearest to the moment,
 * else from the public forecast. The load state shows at the layer's switch.
 */
export function useViewWeather(field: WeatherField, moment: Moment): ViewWeather {
  const file = useGribStack((s) => s.gribFile);
  const fetched = useCachedAreaInstead(useFetched(file === null), field);
  const view = useRestingView(REST_MS);
  const { at } = moment;
  const ofFile = useMemo(() => {
    if (!file) return null;
    const step = shownGribStep(file, at);
    const fetchedAt = step && gribMadeAtMs(file, step);
    const isOld = fetchedAt !== null && Date.now() - fetchedAt > DAY_MS;
    const state = { phase: 'ready', fetchedAt, isOld } as const;
    return {
      grid: step && gridFromFile(step, view),
      state,
      source: 'grib',
      retry: () => {},
      filename: file.filename,
    } as const;
  }, [file, at, view]);
  return useReported(ofFile ?? fetched, field, moment);
}
