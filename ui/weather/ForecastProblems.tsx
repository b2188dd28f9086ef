import { Button } from '@mantine/core';
import { useText } from '../core/i18n/texts';
import { clockText } from '../core/i18n/times';
import { Busy } from '../core/kit/Busy';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { ownArea, shownArea, useForecastAreas } from './areas/useForecastAreas';
import { useForecastView } from './chart/useForecastView';
import { useChartIsEmpty } from './chart/WeatherOnChart';
import { weather } from './texts';
import { useIsForecastOutOfView } from './useIsForecastOutOfView';
import styles from './weather.module.css';

/**
 * Says that the public forecast is loading, has failed, lacks the chosen weather, or hardly covers what the chart shows.
 * No failure is shown while an older forecast for the same area is on the chart: the time slider shows its age, and at sea there may be no
 * network for weeks.
 */
export function ForecastProblems() {
  const t = useText();
  const { load, reload } = useForecastAreas();
  const area = useForecastAreas(shownArea);
  const isFetched = useForecastAreas((s) => ownArea(s) !== null);
  const viewMode = useForecastView((s) => s.viewMode);
  const isElsewhere = useIsForecastOutOfView();
  const lacksData = useChartIsEmpty() && area !== null;
  return (
    <>
      {load.phase === 'loading' && (
        <div className={styles.busy}>
          {load.waitsUntilMs ? t(weather.waits, { time: clockText(load.waitsUntilMs) }) : t(weather.loading)}
          <Busy percent={load.percent} label={t(weather.loading)} />
        </div>
      )}
      {load.phase === 'failed' && !(isFetched && !lacksData) && (
        <Notice
          signal="danger"
          title={t(weather.failed)}
          action={
            <Button size="xs" onClick={reload}>
              {t(common.tryAgain)}
            </Button>
          }
        >
          {t(load.reason)}
        </Notice>
      )}
      {isElsewhere && load.phase === 'idle' && <div className={styles.elsewhere}>{t(weather.elsewhere)}</div>}
      {lacksData && load.phase !== 'loading' && (
        <Notice signal="warn">{t(weather.noData, { what: t(weather[viewMode]) })}</Notice>
      )}
    </>
  );
}
