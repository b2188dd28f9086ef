import { useEffect } from 'react';
import { keepFree } from '../core/kit/chartRoom';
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

/** The time slider at the chart's lower edge, with the problems of the shown weather above it. */
export function ForecastTime() {
  // This is shown for a GRIB file too, also while the public forecast is switched off.
  const showForecast = useOverlays((s) => s.showForecast);
  const isPanelOpen = useIsPanelOpen('forecast');
  const isGettingFile = useGribJob((s) => s.job.phase === 'busy');
  const { drawingArea, wantForecast } = useForecastView();
  // An area drawn for a file gets the public forecast once no file is expected: an empty chart would look like a calm.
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
