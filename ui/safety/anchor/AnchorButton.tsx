import { Anchor } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton, Light } from '../../core/kit/IconButton';
import { useIsPanelOpen } from '../../core/session/chartPanels';
import { anchorAlarm } from '../texts';
import { holdOf } from './anchorWatch';
import { toggleAnchorPanel, useAnchorAlarm } from './useAnchorAlarm';

const COLOUR = { holds: 'good', unseen: 'warn', drags: 'danger', lost: 'danger' };

/** Opens the anchor watch, and shows its state at a glance. */
export function AnchorButton() {
  const t = useText();
  const isOpen = useIsPanelOpen('anchor');
  const isSet = useAnchorAlarm((s) => s.anchor !== null);
  const hold = useAnchorAlarm(holdOf);
  return (
    <IconButton
      icon={Anchor}
      label={t(anchorAlarm.toggle)}
      size={40}
      iconSize={20}
      aria-pressed={isOpen}
      style={isSet ? { color: `var(--${COLOUR[hold]})` } : undefined}
      onClick={toggleAnchorPanel}
    >
      {isSet && <Light colour="currentColor" blinks={hold !== 'holds'} />}
    </IconButton>
  );
}
