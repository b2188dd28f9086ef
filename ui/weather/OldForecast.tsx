import { HOUR_MS } from '../../common/utcTime';
import { useText } from '../core/i18n/texts';
import { Age } from '../core/kit/phases';
import { forecast } from './texts';
import { formatUpdatedAgo } from './times';

/** The age of a position's forecast that the service couldn't renew; nothing beside a new one. */
export function OldForecast({ fetchedAt }: { fetchedAt: number }) {
  const t = useText();
  if (Date.now() - fetchedAt <= HOUR_MS) return null;
  return <Age>{t(forecast.old, { age: formatUpdatedAgo(fetchedAt) })}</Age>;
}
