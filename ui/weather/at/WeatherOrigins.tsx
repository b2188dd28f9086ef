import { useText } from '../../core/i18n/texts';
import { formatUpdatedAgo } from '../../core/i18n/times';
import { Age } from '../../core/kit/phases';
import { useNow } from '../../core/kit/useNow';
import { forecast, sources } from '../texts';
import styles from '../weather.module.css';
import { isOldWeather } from './weatherAge';
import { originsOf } from './weatherAt';

const STEP_MS = 15_000;

/** A line with the sources and ages of the values shown. */
export function WeatherOrigins({ values }: { values: Parameters<typeof originsOf>[0] }) {
  const t = useText();
  const now = useNow(STEP_MS);
  return (
    <p className={styles.origins}>
      {originsOf(values).map(({ source, fetchedAt, isBridged }) => {
        const age = fetchedAt !== null && t(forecast.old, { age: formatUpdatedAgo(fetchedAt, now) });
        const isOld = isOldWeather(fetchedAt, now);
        return (
          <span key={source}>
            {t(sources[source])} {isOld ? <Age>{age}</Age> : age}
            {isBridged && <Age>{t(forecast.bridged)}</Age>}
          </span>
        );
      })}
    </p>
  );
}
