import { useText } from '../core/i18n/texts';
import { useForecastAge } from './ForecastStatus';
import { type ForecastClock, ForecastTimeSlider } from './ForecastTimeSlider';
import { useGribStack } from './grib/useGribStack';
import { forecast } from './texts';
import { WeatherPanel } from './WeatherPanel';
import styles from './weather.module.css';

interface ForecastPanelsProps extends ForecastClock {
  onTimeChange: (day: number, hour: number | null) => void;
  gribTimeStep: number;
  onGribTimeStepChange: (index: number) => void;
}

/** The forecast's time and panel, at the top of the chart. */
export function ForecastPanels({ gribTimeStep, onGribTimeStepChange, ...clock }: ForecastPanelsProps) {
  const t = useText();
  const gribFile = useGribStack((s) => s.gribFile);
  const age = useForecastAge();
  return (
    <div className={styles.forecast}>
      <div className={styles.column}>
        <ForecastTimeSlider
          {...clock}
          gribFile={gribFile}
          gribTimeStep={gribTimeStep}
          onGribTimeStepChange={onGribTimeStepChange}
          age={!gribFile && age ? t(forecast.old, { age }) : undefined}
        />
        <WeatherPanel {...clock} />
      </div>
    </div>
  );
}
