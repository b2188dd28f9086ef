import { Anchor } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { anchorAlarm } from '../texts';
import styles from './anchor.module.css';
import { toggleAnchorPanel, useAnchorAlarm } from './useAnchorAlarm';

/** Opens the anchor watch, and shows from afar how it stands. */
export function AnchorButton() {
  const t = useText();
  const isOpen = useAnchorAlarm((s) => s.isPanelOpen);
  const isSet = useAnchorAlarm((s) => s.anchor !== null);
  const isAlarmed = useAnchorAlarm((s) => s.isDragging || s.isLost);
  const colour = isAlarmed ? 'var(--danger)' : 'var(--good)';
  return (
    <IconButton
      icon={Anchor}
      label={t(anchorAlarm.toggle)}
      size={40}
      iconSize={20}
      aria-pressed={isOpen}
      style={isSet ? { color: colour } : undefined}
      onClick={toggleAnchorPanel}
    >
      {isSet && <span className={styles.dot} data-pulses={isAlarmed || undefined} />}
    </IconButton>
  );
}
