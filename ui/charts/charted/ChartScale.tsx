import { useMemo } from 'react';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { isFineEnough } from './chartedAt';
import { chartScale as texts } from './texts';
import { useSeenCharts } from './useSeenCharts';

/** From here on the sailor is told that a chart is enlarged. */
const ENLARGED = 2;

/** Says at the chart's edge how much too large the coarsest chart in the view is drawn. */
export function ChartScale() {
  const t = useText();
  const largest = useSeenCharts((s) => s.largest);
  const state = useMemo((): AnswerState | null => {
    if (!largest || largest.times < ENLARGED) return null;
    const { name, scale, times } = largest;
    const values = { chart: scale ? `1:${formatCount(scale)}` : name, times: formatCount(Math.round(times)) };
    return { phase: 'nothing', reason: t(isFineEnough(largest) ? texts.enlarged : texts.tooCoarse, values) };
  }, [largest, t]);
  useReportState(state);
  return null;
}
