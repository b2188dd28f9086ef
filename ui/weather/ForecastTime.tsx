import { useEffect } from 'react';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { keepFree } from '../core/kit/chartRoom';
import { useIsPanelOpen } from '../core/session/chartPanels';
import { useOverlays } from '../core/session/overlays';
import { useTimedLayers } from '../core/session/useLayerTime';
import { hourShown, useShown } from '../core/session/useShown';
import { useForecastView } from './chart/useForecastView';
import { ForecastProblems } from './ForecastProblems';
import { ForecastTimeSlider } from './ForecastTimeSlider';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { GribJobStatus } from './grib/GribJobStatus';
import { GribProblems } from './grib/GribProblems';
import { hourText } from './momentText';
import { forecast } from './texts';
import styles from './weather.module.css';

/** The time slider at the chart's lower edge. Above it are messages about weather that is loading, failed or missing. */
export function ForecastTime() {
  // False while the time slider is only shown for a GRIB file or a routed passage.
  const showForecast = useOverlays((s) => s.showForecast);
  const isPanelOpen = useIsPanelOpen('forecast');
  const isGettingFile = useGribJob((s) => s.job.phase === 'busy');
  const { drawingArea, wantForecast } = useForecastView();
  // If the sailor draws an area for a GRIB file but then gets no file, the area shows the public forecast: an empty chart would
  // look like a calm.
  const wantsForecast = showForecast && !isPanelOpen && !isGettingFile && !drawingArea;
  useEffect(() => {
    if (wantsForecast) wantForecast();
  }, [wantsForecast, wantForecast]);
  return (
    <>
      <Problems />
      <ForecastTimeSlider />
    </>
  );
}

/** Names what has no worst hour to show of a whole day, and the hour that it shows instead. */
function SingleHour() {
  const t = useText();
  const language = useContentLanguage();
  const shown = useShown();
  const timedLayers = useTimedLayers((s) => s.layers);
  const layers = new Set(timedLayers.flatMap(({ hourOnly }) => (hourOnly ? t(hourOnly) : [])));
  if (shown.span === 'hour' || layers.size === 0) return null;
  const time = hourText(hourShown(shown), language);
  return (
    <div className={styles.elsewhere}>{t(forecast.singleHour, { time, layers: [...layers].join(', ') })}</div>
  );
}

function Problems() {
  const gribFile = useGribStack((s) => s.gribFile);
  return (
    <div className={styles.floatingMessages} {...keepFree}>
      <GribJobStatus />
      <SingleHour />
      {gribFile ? <GribProblems gribFile={gribFile} brief /> : <ForecastProblems />}
    </div>
  );
}
