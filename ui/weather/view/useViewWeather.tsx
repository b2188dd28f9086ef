import { useCallback, useEffect, useMemo, useState } from 'react';
import { boxContains } from '../../../common/sphere';
import { DAY_MS } from '../../../common/utcTime';
import { toldBy } from '../../core/i18n/textError';
import { defineTexts } from '../../core/i18n/texts';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useOfflineStatus } from '../../core/net/useOfflineStatus';
import { FRESH_MS, restoreAreas, useForecastAreas } from '../areas/useForecastAreas';
import { gribMadeAtMs } from '../grib/decode/gribFile';
import { shownGribStep } from '../grib/decode/gribLookUp';
import { useGribStack } from '../grib/files/useGribStack';
import type { Lattice } from '../passage/lattice';
import type { WeatherField, WeatherGrid } from '../passage/weatherGrid';
import { type Moment, seriesAt } from './moment';
import { type FetchView, fetchViewForecast, type ViewForecast } from './viewForecast';
import { latticeFor } from './viewLattice';
import { viewOfFile } from './viewOfFile';

const viewTexts = defineTexts({
  nothing: [
    'The forecast has no such data here for this time.',
    "La prévision n'a pas ces données ici pour cette heure.",
  ],
  nothingInFile: [
    'The file {{file}} has no such data here for this time.',
    "Le fichier {{file}} n'a pas ces données ici pour cette heure.",
  ],
});

const REST_MS = 500;
const AGAIN_MS = 60_000;
/** Polled against the clock, since a timer stands still while the computer sleeps. */
const LOOK_EVERY_MS = 10_000;

/** What a layer has to draw, and its load state. */
export interface ViewWeather {
  /** That of the last view stays while the new one is on its way; null until there is any. */
  grid: WeatherGrid | null;
  /** The time to ask the grid for: a file has only its own moments, and noon speaks for a whole day. */
  at: number;
  state: AnswerState;
  source: 'forecast' | 'grib';
}

type Fetched = Omit<ViewWeather, 'at'> & { retry: () => void; filename?: string };

/** The public forecast over what the chart shows, asked for once for all layers. */
function useFetched(isWanted: boolean): Fetched {
  const view = useRestingView(REST_MS);
  const lattice = useMemo(() => latticeFor(view), [view]);
  return useFetchedView(fetchViewForecast, lattice, isWanted);
}

/** What a view has fetched, refreshed whenever it is stale. */
export function useFetchedView(fetchView: FetchView, lattice: Lattice, isWanted: boolean): Fetched {
  const [held, setHeld] = useState<ViewForecast | null>(null);
  const [state, setState] = useState<AnswerState>({ phase: 'loading' });
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another round asks again
  useEffect(() => {
    if (!isWanted) return;
    const ended = new AbortController();
    let againAt = Number.POSITIVE_INFINITY;
    const load = async () => {
      againAt = Number.POSITIVE_INFINITY;
      try {
        const found = await fetchView(lattice, ended.signal);
        if (ended.signal.aborted) return;
        const { problem, fetchedAt } = found;
        const isOld = Date.now() >= fetchedAt + FRESH_MS;
        setHeld(found);
        setState(
          problem !== null && !isOld
            ? { phase: 'failed', reason: problem }
            : { phase: 'ready', fetchedAt, isOld },
        );
        againAt = problem === null && !isOld ? fetchedAt + FRESH_MS : Date.now() + AGAIN_MS;
      } catch (error) {
        if (ended.signal.aborted) return;
        setHeld(null); // what was there belongs to another part of the sea
        const isOffline = !useOfflineStatus.getState().online;
        setState({ phase: 'failed', reason: toldBy(error), isOffline });
        againAt = Date.now() + AGAIN_MS;
      }
    };
    setState({ phase: 'loading' });
    void load();
    const timer = setInterval(() => Date.now() >= againAt && void load(), LOOK_EVERY_MS);
    return () => {
      ended.abort();
      clearInterval(timer);
    };
  }, [fetchView, lattice, isWanted, round]);
  const retry = useCallback(() => setRound((count) => count + 1), []);
  return useMemo(
    () => ({ grid: held?.grid ?? null, state, retry, source: 'forecast' }),
    [held, state, retry],
  );
}

/** Whether any place has a value. */
const hasValue = (grid: WeatherGrid, field: WeatherField, moment: Moment) =>
  seriesAt(grid, field, moment)?.some((value) => !Number.isNaN(value)) ?? false;

/** Without a network the forecast of an area serves that was fetched for a passage, where it is the newer one. */
function useOnBoardInstead(fetched: Fetched, field: WeatherField): Fetched {
  const { state } = fetched;
  const { south, west, north, east } = useRestingView(REST_MS);
  const areas = useForecastAreas((s) => s.areas);
  const isLacking = state.phase === 'failed' || (state.phase === 'ready' && state.isOld);
  useEffect(() => {
    if (isLacking) void restoreAreas();
  }, [isLacking]);
  return useMemo(() => {
    if (!isLacking) return fetched;
    const knownAt = state.phase === 'ready' ? (state.fetchedAt ?? 0) : 0;
    const area = areas.find(
      ({ grid, fetchedAt }) =>
        fetchedAt > knownAt &&
        grid.series[field] &&
        boxContains(grid.bounds, (south + north) / 2, (west + east) / 2),
    );
    if (!area) return fetched;
    const { grid, fetchedAt } = area;
    return { ...fetched, grid, state: { phase: 'ready', fetchedAt, isOld: true } };
  }, [fetched, field, areas, isLacking, state, south, west, north, east]);
}

function useTold(
  { grid, state, retry, source, filename: file }: Fetched,
  field: WeatherField,
  { at, span }: Moment,
): ViewWeather {
  const told = useMemo((): ViewWeather => {
    const isThere = grid !== null && hasValue(grid, field, { at, span });
    const time = grid?.times.length === 1 ? (grid.times[0] as number) : span === 'day' ? at + DAY_MS / 2 : at;
    if (state.phase !== 'ready' || isThere) return { grid, at: time, source, state };
    const reason = file ? { text: viewTexts.nothingInFile, values: { file } } : { text: viewTexts.nothing };
    return { grid: null, at: time, source, state: { phase: 'nothing', reason } };
  }, [grid, state, source, file, field, at, span]);
  useReportState(told.state, retry);
  return told;
}

/** The public forecast for a layer that draws this field, whether a file is in use or not. */
export function useViewForecast(field: WeatherField, moment: Moment): ViewWeather {
  return useTold(useOnBoardInstead(useFetched(true), field), field, moment);
}

/**
 * The weather for a layer that draws this field: from the forecast file in use, at its moment nearest to the one wanted,
 * else from the public forecast. What is loading, failed or not there shows at the layer's switch.
 */
export function useViewWeather(field: WeatherField, moment: Moment): ViewWeather {
  const file = useGribStack((s) => s.gribFile);
  const fetched = useOnBoardInstead(useFetched(file === null), field);
  const view = useRestingView(REST_MS);
  const { at } = moment;
  const ofFile = useMemo(() => {
    if (!file) return null;
    const ofThisFile = { source: 'grib', retry: () => {}, filename: file.filename } as const;
    const step = shownGribStep(file, at);
    const fetchedAt = step && gribMadeAtMs(file, step);
    const isOld = fetchedAt !== null && Date.now() - fetchedAt > DAY_MS;
    const state = { phase: 'ready', fetchedAt, isOld } as const;
    return { ...ofThisFile, grid: step && viewOfFile(step, view), state };
  }, [file, at, view]);
  return useTold(ofFile ?? fetched, field, moment);
}
