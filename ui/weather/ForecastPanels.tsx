import { useEffect, useState } from 'react';
import { raisedByPress } from '../core/kit/floating';
import { shownArea, useForecastAreas } from './areas/useForecastAreas';
import type { ForecastClock } from './chart/chartTime';
import { ForecastTimeSlider } from './ForecastTimeSlider';
import { gribMadeAtMs, gribStepAt } from './grib/decode/gribFile';
import { useGribStack } from './grib/files/useGribStack';
import { useAge } from './useAge';
import { LooseProblems, WeatherPanel } from './WeatherPanel';
import styles from './weather.module.css';

/** In a lower window the open panel would hide the weather that it speaks of. */
const ROOMY_PX = 800;

interface ForecastPanelsProps extends ForecastClock {
  /** Switched off, the time still stands over the weather of a file, which stays on the chart. */
  showForecast: boolean;
  onTimeChange: (day: number, hour: number | null) => void;
  gribTimeStep: number;
  onGribTimeStepChange: (index: number) => void;
}

/** The forecast's time and panel, at the top of the chart. */
export function ForecastPanels({
  showForecast,
  gribTimeStep,
  onGribTimeStepChange,
  ...clock
}: ForecastPanelsProps) {
  const gribFile = useGribStack((s) => s.gribFile);
  const fetchedAt = useForecastAreas(shownArea)?.fetchedAt;
  const gribStep = gribFile && gribStepAt(gribFile, gribTimeStep);
  const age = useAge(gribFile ? gribStep && gribMadeAtMs(gribFile, gribStep) : fetchedAt);
  // At the start nobody has asked for the panel yet.
  const [waits, setWaits] = useState(showForecast && window.innerHeight < ROOMY_PX);
  useEffect(() => {
    if (!showForecast) setWaits(false);
  }, [showForecast]);
  if (!showForecast && !gribFile) return null;
  return (
    <div ref={raisedByPress} className={styles.forecast}>
      <div className={styles.column}>
        <ForecastTimeSlider
          {...clock}
          gribFile={gribFile}
          gribTimeStep={gribTimeStep}
          onGribTimeStepChange={onGribTimeStepChange}
          age={age}
        />
        {showForecast ? <WeatherPanel {...clock} startsFolded={waits} /> : <LooseProblems />}
      </div>
    </div>
  );
}
