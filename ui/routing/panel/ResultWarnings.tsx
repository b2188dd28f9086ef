import { HOUR_MS } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { formatUpdatedAgo } from '../../core/i18n/times';
import { Age } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import type { RoutingNotice } from '../isochroneResult';
import type { Change } from '../runInputs';
import { isochrone as texts } from '../texts';

/** Age from which results are marked as old, because there are newer forecasts. */
const OLD_MS = 6 * HOUR_MS;

interface ResultWarningsProps {
  computedAt: number;
  changes: readonly Change[];
  notices?: readonly RoutingNotice[];
}

/** Warnings above computed figures: their age, what has changed since, and the run's notices, such as missing weather data. */
export function ResultWarnings({ computedAt, changes, notices = [] }: ResultWarningsProps) {
  const t = useText();
  const now = useNow(60_000);
  return (
    <>
      {now - computedAt > OLD_MS && (
        <Age>{t(texts.computedAgo, { age: formatUpdatedAgo(computedAt, now) })}</Age>
      )}
      {changes.map((change) => (
        <Notice key={change} signal="warn">
          {t(texts[change])}
        </Notice>
      ))}
      {notices.map(({ text, values }) => (
        <Notice key={text} signal="warn">
          {t(texts[text], values)}
        </Notice>
      ))}
    </>
  );
}
