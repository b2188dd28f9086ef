import { RadioTower } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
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
  const { status, message, isBrokenOff } = useVhfDsc();
  const obstacle = useObstacle();
  const tooltip = obstacle
    ? `${t(obstacle)}\n${t(vhfDsc.ownButton)}`
    : t(message?.text ?? vhfDsc.sosButton, message?.values);
  const hold = useHoldToCall('undesignated');
  return (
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
  );
}
