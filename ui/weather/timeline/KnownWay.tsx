import { DAY_MS, HOUR_MS } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { FORECAST_MS } from '../../routing/passage/forecastOnTheWay';
import type { Passage } from '../../routing/passage/reckonPassage';
import { dayAndClockText } from '../times';
import { unknownOnTheWay } from './routeWeather';
import { timeline } from './texts';
import styles from './timeline.module.css';

/** How much of the way the forecast knows. */
export function KnownWay({ passage, hasFailed }: { passage: Passage; hasFailed: boolean }) {
  const t = useText();
  const language = useContentLanguage();
  const isEmpty = passage.moments.every(({ weather }) => !weather.wind && !weather.sea);
  const isTooEarly = passage.departureMs > useNow(HOUR_MS) + FORECAST_MS;
  const gaps = (['wind', 'sea'] as const).flatMap((part) => {
    const unknown = unknownOnTheWay(passage, part);
    const isAll = unknown && unknown.hours * HOUR_MS >= passage.arrivalMs - passage.departureMs;
    const values = unknown && {
      hours: formatDaysHoursMinutes(unknown.hours),
      from: dayAndClockText(unknown.fromMs, language),
    };
    return values ? [t(isAll ? GAPS[part].all : GAPS[part].part, values)] : [];
  });
  if (gaps.length === 0) return <p className={styles.soft}>{t(timeline.knownAllTheWay)}</p>;
  return (
    <Notice signal="warn" title={isEmpty && t(timeline.noData)}>
      {!isEmpty && gaps.map((gap) => <div key={gap}>{gap}</div>)}
      {isTooEarly && t(timeline.tooEarly, { days: FORECAST_MS / DAY_MS })}
      {hasFailed && t(timeline.fetchFailed)}
    </Notice>
  );
}

const GAPS = {
  wind: { all: timeline.noWind, part: timeline.windUnknown },
  sea: { all: timeline.noSea, part: timeline.seaUnknown },
};
