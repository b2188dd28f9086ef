import { create } from 'zustand';
import type { Box } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { contentLanguage } from '../../core/i18n/language';
import { defineTexts, textsIn } from '../../core/i18n/texts';
import { fetchManyPoints, type ManyPointsProgress, type PointSeries } from '../../core/net/manyPoints';
import { reportProblem } from '../../core/store/problems';
import { isLand } from '../../geo/land/landTest';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { type ForecastGrid, isSameBox, keepForecast, keptForecast } from './keptForecast';
import { GRID_SERIES, planForecastGrid } from './planForecastGrid';

export const forecastGrid = defineTexts({
  noSea: ['There is no sea in this area.', "Il n'y a pas de mer dans cette zone."],
  notKept: [
    'The forecast is on the chart, but could not be kept for the next start: {{message}}',
    "La prévision est sur la carte, mais n'a pas pu être conservée : {{message}}",
  ],
});

type Load =
  | { phase: 'idle' }
  | { phase: 'loading'; percent: number; waitsUntilMs?: number }
  | { phase: 'failed'; message: string };

interface ForecastGridStore {
  /** The last one; it stays while a newer one is on its way. */
  grid: ForecastGrid | null;
  load: Load;
  /**
   * Fetches the forecast for an area, and again every three hours until `pause`. The one of the last session serves as
   * long as it is new, and until there is a newer one. Null takes it off the chart.
   */
  show(area: Box | null): void;
  /** Nothing more is fetched; what is there stays for the next `show`. */
  pause(): void;
  reload(): void;
}

/** Models run every six hours at most. */
const FRESH_MS = 3 * HOUR_MS;
const RETRY_MS = 10 * 60_000;
const CHECK_MS = 60_000;

export const useForecastGrid = create<ForecastGridStore>()((set, get) => {
  let shown: Box | null = null;
  let newest = new AbortController();
  let againAtMs = 0;
  let timer: ReturnType<typeof setInterval> | undefined;

  /** One after the other, so that the wind stands on the chart before the waves, and also without them. */
  async function fetchGrid(area: Box, signal: AbortSignal) {
    await ensureLandLoaded();
    const { stepDeg, points } = planForecastGrid(area, isLand);
    if (points.length === 0) throw new Error(textsIn(contentLanguage())(forecastGrid.noSea));
    const publish = (seas: PointSeries[] | null) => {
      const both = airs.map((air, i) => ({ lat: air.lat, lng: air.lng, air, sea: seas?.[i] ?? null }));
      const fetchedAt = Math.min(...airs.map((air) => air.fetchedAt)); // without a network it lies back
      const grid = { area, stepDeg, points: both, fetchedAt };
      set({ grid });
      keepForecast(grid).catch(({ message }: Error) =>
        reportProblem({ id: 'forecast-grid', text: forecastGrid.notKept, values: { message } }),
      );
    };
    const report =
      (half: number) =>
      ({ done, total, waitsUntilMs }: ManyPointsProgress) =>
        set({ load: { phase: 'loading', percent: 50 * (half + done / total), waitsUntilMs } });
    const airs = await fetchManyPoints(points, { weather: GRID_SERIES.weather }, signal, report(0));
    if (!isSameBox(get().grid?.area ?? null, area)) publish(null);
    publish(await fetchManyPoints(points, { marine: GRID_SERIES.marine }, signal, report(1)));
  }

  /** Answers whether the last session's forecast is new enough to do without another one. */
  async function takeKept(area: Box, signal: AbortSignal): Promise<boolean> {
    const kept = await keptForecast(area).catch(() => null);
    signal.throwIfAborted();
    if (kept) set({ grid: kept });
    return kept !== null && Date.now() < kept.fetchedAt + FRESH_MS;
  }

  async function load(area: Box) {
    newest.abort(); // an answer for another area must not land
    newest = new AbortController();
    const { signal } = newest;
    set({ load: { phase: 'loading', percent: 0 } });
    try {
      if (get().grid || !(await takeKept(area, signal))) await fetchGrid(area, signal);
      againAtMs = Math.max((get().grid?.fetchedAt ?? 0) + FRESH_MS, Date.now() + RETRY_MS);
      set({ load: { phase: 'idle' } });
    } catch (error) {
      if (signal.aborted) return;
      againAtMs = Date.now() + RETRY_MS;
      set({ load: { phase: 'failed', message: (error as Error).message } });
    }
  }

  const loadWhenDue = () => {
    if (shown && get().load.phase !== 'loading' && Date.now() >= againAtMs) load(shown);
  };

  return {
    grid: null,
    load: { phase: 'idle' },
    show(area) {
      if (!isSameBox(area, shown)) againAtMs = 0;
      shown = area;
      if (!area) set({ grid: null });
      loadWhenDue();
      clearInterval(timer);
      timer = setInterval(loadWhenDue, CHECK_MS);
    },
    pause() {
      clearInterval(timer);
      newest.abort();
      if (get().load.phase !== 'loading') return;
      againAtMs = 0;
      set({ load: { phase: 'idle' } });
    },
    reload: () => shown && load(shown),
  };
});
