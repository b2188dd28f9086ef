import { latLngBounds } from 'leaflet';
import { useEffect, useMemo } from 'react';
import { ImageOverlay, useMap } from 'react-leaflet';
import { DAY_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useRestingView, useZoom } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { useTileLoadState } from '../../ocean/useTileLoadState';
import { sargassumLayer } from '../texts';
import { SargassumTiles } from './SargassumTiles';
import { meetsSargassumWaters, monthText, SARGASSUM_WATERS } from './sargassum';
import { sargassum as texts } from './sargassumTexts';
import { recordImageLoad, shownForecast, useNewestDay, useSargassum } from './useSargassum';

const MIN_ZOOM = 3;
const OPACITY = 0.7;
const { south, west, north, east } = SARGASSUM_WATERS;
const SATELLITE_BOUNDS = latLngBounds([south, west], [north, east]);
const REST_MS = 300;
const FORECAST_BOUNDS: [number, number][] = [
  [-6.44, -111.54],
  [37.58, 2.92],
];
/** Age from which the newest image counts as old. Each image combines seven days, and is published a day later. */
const MAX_AGE_MS = 5 * DAY_MS;

/** Map layer: sargassum in the tropical Atlantic, as satellites see it or as it is forecast. */
export function SargassumOverlay() {
  const mode = useSargassum((s) => s.mode);
  return mode === 'satellite' ? <SatelliteView /> : <ForecastView />;
}

function SatelliteView() {
  const t = useText();
  const newest = useNewestDay();
  const chosenDay = useSargassum((s) => s.day);
  const day = chosenDay ?? (newest.phase === 'ready' ? newest.value : null);
  const isFar = useZoom() < MIN_ZOOM;
  useZoomNote(t(sargassumLayer.layer), isFar);
  const view = useRestingView(REST_MS);
  if (isFar || !day) return null;
  if (!meetsSargassumWaters(view)) return <Outside />;
  return <ImageOfDay key={day} day={day} isChosen={chosenDay !== null} />;
}

function ImageOfDay({ day, isChosen }: { day: string; isChosen: boolean }) {
  const map = useMap();
  const now = useNow(DAY_MS);
  const stateWhenLoaded = useMemo((): AnswerState => {
    const fetchedAt = Date.parse(day);
    return { phase: 'ready', fetchedAt, isOld: !isChosen && now - fetchedAt > MAX_AGE_MS };
  }, [day, isChosen, now]);
  const { attempt, eventHandlers } = useTileLoadState(stateWhenLoaded);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry asks for the tiles again
  useEffect(() => {
    const tiles = new SargassumTiles(day, {
      bounds: SATELLITE_BOUNDS,
      opacity: OPACITY,
      attribution: 'USF AFAI / NOAA AOML',
    });
    tiles.on(eventHandlers).addTo(map);
    return () => {
      tiles.remove();
    };
  }, [map, day, eventHandlers, attempt]);
  return null;
}

const OUTSIDE: AnswerState = { phase: 'nothing', reason: { text: texts.outside }, isViewEmpty: true };

/** Reports that there are no satellite images of the waters on the chart. */
function Outside() {
  useReportState(OUTSIDE);
  return null;
}

function ForecastView() {
  const now = useNow(DAY_MS);
  const language = useContentLanguage();
  const { month, path, state } = shownForecast(useSargassum(), now);
  useReportState(
    useMemo((): AnswerState | null => {
      if (state === 'loading') return { phase: 'loading' };
      const values = { month: monthText(month, language) };
      return state === 'missing' ? { phase: 'failed', reason: { text: texts.none, values } } : null;
    }, [state, month, language]),
  );
  return (
    state !== 'missing' && (
      <ImageOverlay
        key={path}
        url={service('sargassumForecast').url + path}
        bounds={FORECAST_BOUNDS}
        opacity={OPACITY}
        attribution="ForeSea CNRS"
        eventHandlers={{
          load: () => recordImageLoad(path, true, Date.now()),
          error: () => recordImageLoad(path, false, Date.now()),
        }}
      />
    )
  );
}
