import { CRS } from 'leaflet';
import { useMemo, useState } from 'react';
import { ImageOverlay, WMSTileLayer } from 'react-leaflet';
import { DAY_MS } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import { useZoom } from '../../core/map/useChartView';
import { useZoomNote } from '../../core/map/useZoomNote';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { service } from '../../core/net/services';
import { sargassumLayer } from '../texts';
import { monthText, SARGASSUM_LAYER, SARGASSUM_WMS_PATH } from './sargassum';
import { sargassum as texts } from './sargassumTexts';
import { settlePicture, shownForecast, useNewestDay, useSargassum } from './useSargassum';

const MIN_ZOOM = 3;
const OPACITY = 0.7;
const SATELLITE_BOUNDS: [number, number][] = [
  [0, -98],
  [38, -38],
];
const FORECAST_BOUNDS: [number, number][] = [
  [-6.44, -111.54],
  [37.58, 2.92],
];
/** A picture is of the seven days before it, and a day behind. */
const OLD_MS = 5 * DAY_MS;

/** Where seaweed drifts in the tropical Atlantic, as satellites see it or as it is forecast. */
export function SargassumOverlay() {
  const mode = useSargassum((s) => s.mode);
  return mode === 'satellite' ? <SatelliteView /> : <ForecastView />;
}

function SatelliteView() {
  const t = useText();
  const newest = useNewestDay();
  const chosen = useSargassum((s) => s.day);
  const day = chosen ?? (newest.phase === 'ready' ? newest.value : null);
  const isFar = useZoom() < MIN_ZOOM;
  useZoomNote(t(sargassumLayer.layer), isFar);
  return !isFar && day && <PictureOfDay key={day} day={day} isChosen={chosen !== null} />;
}

function PictureOfDay({ day, isChosen }: { day: string; isChosen: boolean }) {
  const now = useNow(DAY_MS);
  const [isMissing, setMissing] = useState(false);
  const [round, setRound] = useState(0);
  useReportState(
    useMemo((): AnswerState => {
      if (isMissing) return { phase: 'failed', reason: { text: texts.missing } };
      const fetchedAt = Date.parse(day);
      return { phase: 'ready', fetchedAt, isOld: !isChosen && now - fetchedAt > OLD_MS };
    }, [isMissing, day, isChosen, now]),
    () => setRound(round + 1),
  );
  return (
    <WMSTileLayer
      key={round}
      url={service('sargassumIndex').url + SARGASSUM_WMS_PATH}
      params={
        {
          layers: SARGASSUM_LAYER,
          format: 'image/png',
          transparent: true,
          version: '1.1.1',
          time: `${day}T12:00:00Z`,
        } as { layers: string }
      }
      crs={CRS.EPSG4326}
      bounds={SATELLITE_BOUNDS}
      opacity={OPACITY}
      attribution="USF AFAI / NOAA AOML"
      eventHandlers={{ loading: () => setMissing(false), tileerror: () => setMissing(true) }}
    />
  );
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
          load: () => settlePicture(path, true, Date.now()),
          error: () => settlePicture(path, false, Date.now()),
        }}
      />
    )
  );
}
