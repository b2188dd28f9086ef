import { HOUR_MS } from '../../common/utcTime';
import { useText } from '../core/i18n/texts';
import { Age } from '../core/kit/phases';
import { Notice } from '../core/kit/signals';
import { forecast } from './texts';
import { formatUpdatedAgo } from './times';
import type { PointForecastLoad } from './usePointForecast';
import styles from './weather.module.css';

const FROM = { file: forecast.fromFile, area: forecast.fromArea };

/** Where a position's forecast comes from when the service didn't give it, and its age when it isn't new. */
export function ForecastOrigin({ load }: { load: PointForecastLoad & { phase: 'ready' } }) {
  const t = useText();
  const { fetchedAt } = load.forecast;
  return (
    <div className={styles.origin}>
      {load.from && <Notice signal="warn">{t(FROM[load.from])}</Notice>}
      {Date.now() - fetchedAt > HOUR_MS && <Age>{t(forecast.old, { age: formatUpdatedAgo(fetchedAt) })}</Age>}
    </div>
  );
}
