import type { HeadFigure } from '../../core/feature';
import { useNavWarnings } from './useNavWarnings';
import { useShownWarnings } from './useShownWarnings';

/**
 * The number of warnings in the panel's head, or "1/12" while filters hide some of them. It is highlighted while filters hide
 * warnings, and while those for the waters on the chart are unknown.
 */
export function useWarningsFigure(): HeadFigure | null {
  const count = useNavWarnings((s) => s.warnings.length);
  const phase = useNavWarnings((s) => s.onChart?.phase);
  const filteredCount = useShownWarnings().filtered.length;
  const isUnknown = phase === 'nothing' || phase === 'failed';
  if (count === 0 && !isUnknown) return null;
  const text = filteredCount < count ? `${filteredCount}/${count}` : String(count);
  return { text: count > 0 ? text : '--', signal: isUnknown || filteredCount < count ? 'warn' : undefined };
}
