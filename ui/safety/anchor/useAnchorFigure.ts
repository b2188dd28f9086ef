import type { HeadFigure } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import { holdOf } from './anchorWatch';
import { useAnchorAlarm } from './useAnchorAlarm';

/** How far the boat lies from her anchor, in the panel's head; null while none is set. */
export function useAnchorFigure(): HeadFigure | null {
  const t = useText();
  const isSet = useAnchorAlarm((s) => s.anchor !== null);
  const hold = useAnchorAlarm(holdOf);
  const metres = useAnchorAlarm((s) => formatShortDistance(s.currentDistance ?? 0));
  if (!isSet) return null;
  if (hold === 'holds') return { text: metres };
  if (hold === 'drags') return { text: `${t(anchorAlarm.drags)} ${metres}`, signal: 'danger' };
  return { text: t(anchorAlarm.unseen), signal: hold === 'lost' ? 'danger' : 'warn' };
}
