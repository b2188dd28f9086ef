import { ActionIcon } from '@mantine/core';
import { RadioTower, X } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { vital } from '../../core/kit/vital';
import { showTab } from '../../core/session/useSidebar';
import { vhfDsc } from '../texts';
import styles from './distress.module.css';
import { HoldBar } from './HoldBar';
import { useHoldToCall } from './useHoldToCall';
import { useObstacle } from './useObstacle';
import { useVhfDsc } from './useVhfDsc';

/**
 * Calls for help from the chart. Where it can't, it leads to the panel that says why. Its tooltip stands below: above is
 * the button for a man overboard.
 */
export function DscDistressButton() {
  const t = useText();
  const { status, isBrokenOff } = useVhfDsc();
  const obstacle = useObstacle();
  const tooltip = obstacle ? `${t(obstacle)}\n${t(vhfDsc.ownButton)}` : t(vhfDsc.sosButton);
  const hold = useHoldToCall('undesignated');
  return (
    <div className={styles.withOutcome}>
      <Tooltip content={tooltip}>
        <button
          type="button"
          className={`${styles.sos} ${styles.onChart}`}
          aria-label={t(vhfDsc.sosButton)}
          data-off={obstacle !== null || undefined}
          data-status={status}
          {...hold}
          {...vital}
          onClick={() => obstacle && showTab('safety/distress')}
        >
          <HoldBar />
          <RadioTower size={22} aria-hidden />
          <span>{isBrokenOff ? t(vhfDsc.holdLonger) : 'SOS'}</span>
        </button>
      </Tooltip>
      <Outcome />
    </div>
  );
}

/** What became of the last call, until that is put away: in a small window the panel has no room for it. */
function Outcome() {
  const t = useText();
  const { status, message } = useVhfDsc();
  const [known, setKnown] = useState<typeof message>(null);
  if (!message || message === known || (status !== 'ok' && status !== 'error')) return null;
  return (
    <div className={styles.outcome} {...vital}>
      <Notice
        signal={status === 'ok' ? 'warn' : 'danger'}
        action={
          <ActionIcon aria-label={t(common.close)} onClick={() => setKnown(message)}>
            <X size={16} />
          </ActionIcon>
        }
      >
        {t(message.text, message.values)}
      </Notice>
    </div>
  );
}
