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

/** The note at the edge of the map that names the most enlarged chart in the view, and how much it is enlarged. */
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
