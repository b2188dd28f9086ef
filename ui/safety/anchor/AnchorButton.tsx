import { Anchor } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton, Light, WarningSign } from '../../core/kit/IconButton';
import { useIsPanelOpen } from '../../core/session/chartPanels';
import { formatShortDistance } from '../formats';
import { anchorAlarm } from '../texts';
import { holdOf } from './anchorWatch';
import { toggleAnchorPanel, useAnchorAlarm } from './useAnchorAlarm';

const SIGNALS = { holds: 'good', unseen: 'warn', drags: 'danger', lost: 'danger' } as const;

/** Opens the anchor watch, and shows its state at a glance. */
export function AnchorButton() {
  const t = useText();
  const isOpen = useIsPanelOpen('anchor');
  const hold = useAnchorAlarm((s) => (s.anchor ? holdOf(s) : null));
  const distance = useAnchorAlarm((s) => formatShortDistance(s.currentDistance ?? 0));
  const state = {
    holds: anchorAlarm.toggle,
    drags: anchorAlarm.dragsBy,
    unseen: anchorAlarm.lost,
    lost: anchorAlarm.lost,
  };
  const signal = hold && SIGNALS[hold];
  return (
    <IconButton
      icon={Anchor}
      label={t(hold ? state[hold] : anchorAlarm.toggle, { distance })}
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
