import type { HeadFigure } from '../../core/feature';
import { useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';

/**
 * How many warnings are in force, in the panel's head: "1/12" while filters hide the others, also from the chart. Marked
 * where that says nothing of the waters on the chart.
 */
export function useWarningsFigure(): HeadFigure | null {
  const count = useNavWarnings((s) => s.warnings.length);
  const phase = useNavWarnings((s) => s.onChart?.phase);
  const shown = useShownWarnings().filtered.length;
  const isUnknown = phase === 'nothing' || phase === 'failed';
  if (count === 0 && !isUnknown) return null;
  const text = shown < count ? `${shown}/${count}` : String(count);
  return { text: count > 0 ? text : '--', signal: isUnknown || shown < count ? 'warn' : undefined };
}
