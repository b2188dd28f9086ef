import { Anchor } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton, Light, WarningSign } from '../../core/kit/IconButton';
import { useIsPanelOpen } from '../../core/session/chartPanels';
import { formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import { anchorWatchState } from './anchorWatch';
import { toggleAnchorPanel, useAnchorAlarm } from './useAnchorAlarm';

/** Colours of the watch's states. "unseen": the position is missing. "lost": it has been for over a minute. */
const SIGNALS = { holds: 'good', unseen: 'warn', drags: 'danger', lost: 'danger' } as const;

/** The top bar's button that opens the anchor watch. Its colour and label show the watch's state. */
export function AnchorButton() {
  const t = useText();
  const isOpen = useIsPanelOpen('anchor');
  const watchState = useAnchorAlarm((s) => (s.anchor ? anchorWatchState(s) : null));
  const distance = useAnchorAlarm((s) => formatShortDistance(s.currentDistance ?? 0));
  const labels = {
    holds: anchorAlarm.toggle,
    drags: anchorAlarm.dragsBy,
    unseen: anchorAlarm.lost,
    lost: anchorAlarm.lost,
  };
  const signal = watchState && SIGNALS[watchState];
  return (
    <IconButton
      icon={Anchor}
      label={t(watchState ? labels[watchState] : anchorAlarm.toggle, { distance })}
      size={40}
      iconSize={20}
      aria-pressed={isOpen}
      style={signal ? { color: `var(--${signal})` } : undefined}
      onClick={toggleAnchorPanel}
    >
      {signal && (signal === 'good' ? <Light colour="currentColor" /> : <WarningSign signal={signal} />)}
    </IconButton>
  );
}
