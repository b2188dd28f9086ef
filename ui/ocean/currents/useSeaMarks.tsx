import { useMemo } from 'react';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useLandReady } from '../../geo/land/useLandReady';
import { useWeatherAt } from '../../weather/at/useWeatherAt';
import { isOldWeather } from '../../weather/at/weatherAge';
import { oldestOf, type WeatherHere } from '../../weather/at/weatherAt';
import { nodesOf } from '../../weather/passage/lattice';
import { fetchViewSeaForAll } from '../../weather/view/useViewSea';
import { useFetchedView } from '../../weather/view/useViewWeather';
import { viewLattice } from '../../weather/view/viewLattice';
import { seaLevel as texts } from '../oceanTexts';

/** Debounce time after the chart moves: each request counts against the service's quota. */
const REST_MS = 1000;
/** Maximum number of marks on the chart: each shows a number, and more wouldn't be legible. */
const MAX_MARKS = 120;
const MIN_SPACING_DEG = 1 / 8;

export interface SeaMark<Part extends 'current' | 'seaLevel'> extends LatLng {
  value: NonNullable<WeatherHere[Part]>;
}

interface SeaMarks<Part extends 'current' | 'seaLevel'> {
  marks: SeaMark<Part>[];
  /** Load state, as reported at the layer's switch. */
  state: AnswerState;
}

/**
 * A grid of currents or sea levels over the view, from the forecast file in use or the public forecast. Currents and levels
 * share one request. Levels are offset by half a cell, so that their numbers don't cover those of the currents.
 */
export function useSeaMarks<Part extends 'current' | 'seaLevel'>(part: Part, timeMs: number): SeaMarks<Part> {
  const t = useText();
  const isLandKnown = useLandReady();
  const view = useRestingView(REST_MS);
  const lattice = useMemo(() => viewLattice(view, MAX_MARKS, MIN_SPACING_DEG), [view]);
  const places = useMemo(() => {
    const offset = part === 'seaLevel' ? 0.5 : 0;
    return nodesOf(lattice)
      .map(({ lat, lng }) => ({ lat: lat + offset * lattice.latStep, lng: lng + offset * lattice.lngStep }))
      .filter(({ lat, lng }) => isLandKnown && !isLand(lat, foldLongitude(lng)));
  }, [lattice, part, isLandKnown]);
  const weatherFor = useWeatherAt();
  const needsForecast = useMemo(
    () => places.some((place) => weatherFor(place, timeMs)[part]?.source !== 'file'),
    [places, weatherFor, timeMs, part],
  );
  const { state: forecastState, retry } = useFetchedView(fetchViewSeaForAll, lattice, needsForecast);
  const marks = useMemo(
    () =>
      places.flatMap((place) => {
        const value = weatherFor(place, timeMs)[part] as SeaMark<Part>['value'] | null;
        return value ? [{ ...place, value }] : [];
      }),
    [places, weatherFor, timeMs, part],
  );
  const noForecast = useMemo((): AnswerState => ({ phase: 'nothing', reason: t(texts.none) }), [t]);
  const isMissing = needsForecast && forecastState.phase === 'ready' && marks.length === 0;
  // The reported age is that of the oldest mark, because a forecast file can be older than the fetched forecast.
  const stateOfMarks = useMemo((): AnswerState => {
    const fetchedAt = oldestOf(marks.map(({ value }) => value));
    return { phase: 'ready', fetchedAt, isOld: isOldWeather(fetchedAt, Date.now()) };
  }, [marks]);
  const isForecastFresh = forecastState.phase === 'ready' && !forecastState.isOld;
  const reportedState = isMissing
    ? noForecast
    : needsForecast && !isForecastFresh
      ? forecastState
      : stateOfMarks;
  useReportState(reportedState, retry);
  return { marks, state: reportedState };
}
