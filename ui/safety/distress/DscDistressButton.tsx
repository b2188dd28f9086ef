import { ActionIcon } from '@mantine/core';
import { RadioTower, X } from 'lucide-react';
import { useState } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { Announcement } from '../../core/kit/Announcement';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { vital } from '../../core/kit/vital';
import { vhfDsc } from '../texts';
import { CallOutcome, RefusedCall } from './CallOutcome';
import styles from './distress.module.css';
import { HoldBar } from './HoldBar';
import { useHoldToCall } from './useHoldToCall';
import { useNoCallReason } from './useNoCallReason';
import { dismissRefusal, useVhfDsc } from './useVhfDsc';

/**
 * The SOS button over the chart: held for three seconds, it makes a digital distress call (DSC) by the VHF radio. When no
 * call can be made, a press shows why.
 */
export function DscDistressButton() {
  const t = useText();
  const { status, isReleasedEarly, isRefused } = useVhfDsc();
  const noCallReason = useNoCallReason();
  const tooltip = noCallReason ? `${t(noCallReason)}\n${t(vhfDsc.ownButton)}` : t(vhfDsc.sosButton);
  const holdHandlers = useHoldToCall('undesignated');
  return (
    <div className={styles.withOutcome}>
      <Announcement isUrgent>{isReleasedEarly ? t(vhfDsc.sosButton) : ''}</Announcement>
      <Tooltip content={isRefused ? null : tooltip}>
        <button
          type="button"
          className={`${styles.sos} ${styles.onChart}`}
          aria-label={`SOS. ${t(vhfDsc.sosButton)}`}
          data-off={noCallReason !== null || undefined}
          data-status={status}
          {...holdHandlers}
          {...vital}
        >
          <HoldBar />
          <RadioTower size={22} aria-hidden />
          <span>{isReleasedEarly ? t(vhfDsc.holdLonger) : 'SOS'}</span>
        </button>
      </Tooltip>
      <Outcome noCallReason={noCallReason} />
    </div>
  );
}

/**
 * The outcome of the last press, shown beside the button until the sailor dismisses it. The panel shows it too, but may
 * be closed in a small window.
 */
function Outcome({ noCallReason }: { noCallReason: Text | null }) {
  const { message, isCall, isRefused } = useVhfDsc();
  const [dismissedMessage, setDismissedMessage] = useState<typeof message>(null);
  const isDismissed = message !== null && message === dismissedMessage;
  if (isRefused && noCallReason)
    return (
      <div className={styles.outcome} {...vital}>
        <RefusedCall reason={noCallReason} action={<CloseButton onClick={dismissRefusal} />} />
      </div>
    );
  if (!isCall || isDismissed) return null;
  return (
    <div className={styles.outcome} {...vital}>
      <CallOutcome action={message && <CloseButton onClick={() => setDismissedMessage(message)} />} />
    </div>
  );
}

function CloseButton({ onClick }: { onClick: () => void }) {
  const t = useText();
  return (
    <ActionIcon aria-label={t(common.close)} onClick={onClick}>
      <X size={16} />
    </ActionIcon>
  );
}
