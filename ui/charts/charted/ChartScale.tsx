import { useMemo } from 'react';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { isFineEnough } from './chartedAt';
import { chartScale as texts } from './texts';
import { useChartsInView } from './useChartsInView';

/** Minimum enlargement that is reported. */
const MIN_ENLARGEMENT = 2;

/** Reports at the chart's edge which chart in the view is enlarged most, and how much. */
export function ChartScale() {
  const t = useText();
  const mostEnlarged = useChartsInView((s) => s.mostEnlarged);
  const state = useMemo((): AnswerState | null => {
    if (!mostEnlarged || mostEnlarged.enlargement < MIN_ENLARGEMENT) return null;
    const { name, scale, enlargement } = mostEnlarged;
    const chart = scale ? `1:${formatCount(scale)}` : name;
    const text = isFineEnough(mostEnlarged) ? texts.enlarged : texts.tooCoarse;
    return { phase: 'nothing', reason: t(text, { chart, times: formatCount(Math.round(enlargement)) }) };
  }, [mostEnlarged, t]);
  useReportState(state);
  return null;
}
