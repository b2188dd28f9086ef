import { ActionIcon } from '@mantine/core';
import { RadioTower, X } from 'lucide-react';
import { useState } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { Announcement } from '../../core/kit/Announcement';
import { Notice, type Signal } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { vital } from '../../core/kit/vital';
import { vhfDsc } from '../texts';
import styles from './distress.module.css';
import { HoldBar } from './HoldBar';
import { useHoldToCall } from './useHoldToCall';
import { useObstacle } from './useObstacle';
import { putRefusalAway, useVhfDsc } from './useVhfDsc';

/**
 * Calls for help from the chart. Where it can't, it leads to the panel that says why. Its tooltip stands below: above is
 * the button for a man overboard.
 */
export function DscDistressButton() {
  const t = useText();
  const { status, isBrokenOff, isRefused } = useVhfDsc();
  const obstacle = useObstacle();
  const tooltip = obstacle ? `${t(obstacle)}\n${t(vhfDsc.ownButton)}` : t(vhfDsc.sosButton);
  const hold = useHoldToCall('undesignated');
  return (
    <div className={styles.withOutcome}>
      <Announcement isUrgent>{isBrokenOff ? t(vhfDsc.sosButton) : ''}</Announcement>
      <Tooltip content={isRefused ? null : tooltip}>
        <button
          type="button"
          className={`${styles.sos} ${styles.onChart}`}
          aria-label={`SOS. ${t(vhfDsc.sosButton)}`}
          data-off={obstacle !== null || undefined}
          data-status={status}
          {...hold}
          {...vital}
        >
          <HoldBar />
          <RadioTower size={22} aria-hidden />
          <span>{isBrokenOff ? t(vhfDsc.holdLonger) : 'SOS'}</span>
        </button>
      </Tooltip>
      <Outcome obstacle={obstacle} />
    </div>
  );
}

/** What became of the last press, until that is put away: in a small window the panel has no room for it. */
function Outcome({ obstacle }: { obstacle: Text | null }) {
  const t = useText();
  const { status, message, isRefused } = useVhfDsc();
  const [known, setKnown] = useState<typeof message>(null);
  const put = (signal: Signal, text: string, putAway: () => void, title?: string) => (
    <div className={styles.outcome} {...vital}>
      <Notice
        signal={signal}
        title={title}
        action={
          <ActionIcon aria-label={t(common.close)} onClick={putAway}>
            <X size={16} />
          </ActionIcon>
        }
      >
        {text}
      </Notice>
    </div>
  );
  if (isRefused && obstacle) {
    const why = `${t(vhfDsc.notCalled)}${t(common.colon)} ${t(obstacle)}`;
    return put('danger', why, putRefusalAway, t(vhfDsc.ownButton));
  }
  if (!message || message === known || (status !== 'ok' && status !== 'error')) return null;
  const text = t(message.text, message.values);
  return put(status === 'ok' ? 'warn' : 'danger', text, () => setKnown(message));
}
