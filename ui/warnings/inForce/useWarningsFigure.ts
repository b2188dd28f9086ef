import type { HeadFigure } from '../../core/feature';
import { useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';

/**
 * The number of warnings in the panel's head, "1/12" while filters hide the others. It is marked as a warning while
 * they do, and if the sources don't cover the waters on the chart.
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
