import type { HeadFigure } from '../../core/feature';
import { useNavWarnings } from './useNavWarnings';

/** How many warnings are in force, in the panel's head; marked where that says nothing of the waters on the chart. */
export function useWarningsFigure(): HeadFigure | null {
  const count = useNavWarnings((s) => s.warnings.length);
  const phase = useNavWarnings((s) => s.onChart?.phase);
  const isUnknown = phase === 'nothing' || phase === 'failed';
  if (count === 0 && !isUnknown) return null;
  return { text: count > 0 ? String(count) : '--', signal: isUnknown ? 'warn' : undefined };
}
