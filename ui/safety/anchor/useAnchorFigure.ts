import type { HeadFigure } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import { anchorWatchState } from './anchorWatch';
import { useAnchorAlarm } from './useAnchorAlarm';

/** The figure in the panel's head: the boat's distance from the anchor, or what is wrong. Null while no anchor is set. */
export function useAnchorFigure(): HeadFigure | null {
  const t = useText();
  const isSet = useAnchorAlarm((s) => s.anchor !== null);
  const watchState = useAnchorAlarm(anchorWatchState);
  const metres = useAnchorAlarm((s) => formatShortDistance(s.currentDistance ?? 0));
  if (!isSet) return null;
  if (watchState === 'holds') return { text: metres };
  if (watchState === 'drags') return { text: `${t(anchorAlarm.drags)} ${metres}`, signal: 'danger' };
  return { text: t(anchorAlarm.unseen), signal: watchState === 'lost' ? 'danger' : 'warn' };
}
