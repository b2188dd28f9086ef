import { useMemo } from 'react';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useLandReady } from '../../geo/land/useLandReady';
import { useWeatherAt } from '../../weather/at/useWeatherAt';
import { isOldWeather, oldestOf, type WeatherHere } from '../../weather/at/weatherAt';
import { nodesOf } from '../../weather/passage/lattice';
import { fetchViewSeaForAll } from '../../weather/view/useViewSea';
import { useFetchedView } from '../../weather/view/useViewWeather';
import { viewLattice } from '../../weather/view/viewLattice';
import { seaLevel as texts } from '../oceanTexts';

/** Each pan and zoom costs the service's allowance. */
const REST_MS = 1000;
/** As many marks with a number as a chart has room for. */
const MOST_POINTS = 120;
const CLOSEST_DEG = 1 / 8;

export interface SeaMark<Part extends 'current' | 'seaLevel'> extends LatLng {
  value: NonNullable<WeatherHere[Part]>;
}

interface SeaMarks<Part extends 'current' | 'seaLevel'> {
  marks: SeaMark<Part>[];
  /** Which shows at the layer's switch. */
  state: AnswerState;
}

/**
 * Currents or sea levels all over the view, from the file in use or the public forecast, which is asked once for both.
 * The levels stand between the currents, so that each number can be read.
 */
export function useSeaMarks<Part extends 'current' | 'seaLevel'>(part: Part, at: number): SeaMarks<Part> {
  const t = useText();
  const isLandKnown = useLandReady();
  const view = useRestingView(REST_MS);
  const lattice = useMemo(() => viewLattice(view, MOST_POINTS, CLOSEST_DEG), [view]);
  const places = useMemo(() => {
    const aside = part === 'seaLevel' ? 0.5 : 0;
    return nodesOf(lattice)
      .map(({ lat, lng }) => ({ lat: lat + aside * lattice.latStep, lng: lng + aside * lattice.lngStep }))
      .filter(({ lat, lng }) => isLandKnown && !isLand(lat, foldLongitude(lng)));
  }, [lattice, part, isLandKnown]);
  const weather = useWeatherAt();
  const isWanted = useMemo(
    () => places.some((place) => weather(place, at)[part]?.source !== 'file'),
    [places, weather, at, part],
  );
  const { state, retry } = useFetchedView(fetchViewSeaForAll, lattice, isWanted);
  const marks = useMemo(
    () =>
      places.flatMap((place) => {
        const value = weather(place, at)[part] as SeaMark<Part>['value'] | null;
        return value ? [{ ...place, value }] : [];
      }),
    [places, weather, at, part],
  );
  const nothing = useMemo((): AnswerState => ({ phase: 'nothing', reason: t(texts.none) }), [t]);
  const isMissing = isWanted && state.phase === 'ready' && marks.length === 0;
  // A file in use can be older than what was fetched beside it.
  const ofMarks = useMemo((): AnswerState => {
    const fetchedAt = oldestOf(marks.map(({ value }) => value));
    return { phase: 'ready', fetchedAt, isOld: isOldWeather(fetchedAt, Date.now()) };
  }, [marks]);
  const isNew = state.phase === 'ready' && !state.isOld;
  const told = isMissing ? nothing : isWanted && !isNew ? state : ofMarks;
  useReportState(told, retry);
  return { marks, state: told };
}
