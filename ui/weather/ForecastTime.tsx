import { useEffect } from 'react';
import { keepFree } from '../core/kit/floating';
import { useIsPanelOpen } from '../core/session/chartPanels';
import { useOverlays } from '../core/session/overlays';
import { useForecastView } from './chart/useForecastView';
import { ForecastProblems } from './ForecastProblems';
import { ForecastTimeSlider } from './ForecastTimeSlider';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { GribJobStatus } from './grib/GribJobStatus';
import { GribProblems } from './grib/GribProblems';
import styles from './weather.module.css';

/** The forecast's time at the chart's lower edge, and above it what is wrong with the weather on the chart. */
export function ForecastTime() {
  // Switched off, the time still stands over the weather of a file, which stays on the chart.
  const showForecast = useOverlays((s) => s.showForecast);
  const isPanelOpen = useIsPanelOpen('forecast');
  const isGettingFile = useGribJob((s) => s.job.phase === 'busy');
  const { drawingArea, wantForecast } = useForecastView();
  // An area that was drawn for a file stays empty only as long as the file is being got: it would look like a calm.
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

function Problems() {
  const gribFile = useGribStack((s) => s.gribFile);
  return (
    <div className={styles.looseProblems} {...keepFree}>
      <GribJobStatus />
      {gribFile ? <GribProblems gribFile={gribFile} brief /> : <ForecastProblems />}
    </div>
  );
}
