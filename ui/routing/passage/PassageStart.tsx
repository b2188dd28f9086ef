import { formatAge } from '../../core/i18n/durations';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { passageStart as texts } from './startTexts';
import { useIsUnderWay } from './useWayAhead';
import type { PartOfRoute } from './wayAhead';

interface PassageStartProps {
  passage: PartOfRoute;
  /** It comes from `useExpectedPassage`. */
  isExpected?: boolean;
}

/** Says, while the boat is under way, where a passage begins, and how long her position has been lost. */
export function PassageStart({ passage: { isUnderWay, lastFixMs }, isExpected = false }: PassageStartProps) {
  const t = useText();
  const now = useNow(60_000);
  const hasLeft = useIsUnderWay();
  if (isExpected) return <Notice signal="warn">{t(texts.fromPlan)}</Notice>;
  if (!isUnderWay) return hasLeft && <p className={kit.soft}>{t(texts.wholeRoute)}</p>;
  if (lastFixMs === undefined) return <p className={kit.soft}>{t(texts.fromBoat)}</p>;
  return (
    <Notice signal="warn">
      {lastFixMs === null
        ? t(texts.fromUnknown)
        : t(texts.fromEstimate, { age: formatAge(Math.max(0, now - lastFixMs)) })}
    </Notice>
  );
}
