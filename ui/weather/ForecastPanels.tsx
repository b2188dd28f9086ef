import { growsInPlace, raisedByPress } from '../core/kit/floating';
import { useOverlays } from '../core/session/overlays';
import { ForecastTimeSlider } from './ForecastTimeSlider';
import { LooseProblems, WeatherPanel } from './WeatherPanel';
import styles from './weather.module.css';

/** The forecast's time and panel, at the top of the chart. */
export function ForecastPanels() {
  // Switched off, the time still stands over the weather of a file, which stays on the chart.
  const showForecast = useOverlays((s) => s.showForecast);
  return (
    <div ref={raisedByPress} className={styles.forecast}>
      <div ref={growsInPlace} className={styles.column}>
        <ForecastTimeSlider />
        {showForecast ? <WeatherPanel /> : <LooseProblems />}
      </div>
    </div>
  );
}
