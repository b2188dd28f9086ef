import { HOUR_MS } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { formatUpdatedAgo } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { Age } from '../../core/kit/phases';
import { useNow } from '../../core/kit/useNow';
import { ensembleRouting as texts } from '../texts';

/** Age from which an ensemble forecast is marked as old, because a newer model run is available. */
const OLD_MS = 12 * HOUR_MS;

/** Shows the age of an ensemble forecast. */
export function ForecastAge({ forecastAt }: { forecastAt: number }) {
  const t = useText();
  const now = useNow(60_000);
  const text = t(texts.forecastAge, { age: formatUpdatedAgo(forecastAt, now) });
  return now - forecastAt > OLD_MS ? <Age>{text}</Age> : <span className={kit.note}>{text}</span>;
}
