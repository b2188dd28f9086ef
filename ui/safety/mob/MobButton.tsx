import { useText } from '../../core/i18n/texts';
import { Announcement } from '../../core/kit/Announcement';
import { Tooltip } from '../../core/kit/Tooltip';
import { vital } from '../../core/kit/vital';
import { mob } from '../texts';
import { MOB_TITLE_ID } from './MobPanel';
import styles from './mob.module.css';
import { pressMob, useManOverboard } from './useManOverboard';

/**
 * Always over the chart. One press gives the alarm, without a question, as soon as the finger is down: one that slips
 * on a wet screen makes no click. Only a key does, without any count.
 */
export function MobButton() {
  const t = useText();
  const isActive = useManOverboard((s) => s.event !== null);
  return (
    <>
      <Announcement isUrgent>{isActive ? t(mob.title) : ''}</Announcement>
      <Tooltip content={t(isActive ? mob.title : mob.trigger)} position="top">
        <button
          type="button"
          className={styles.button}
          data-tour="tour-mob-button"
          aria-pressed={isActive}
          onPointerDown={({ button, timeStamp }) => button === 0 && pressMob(timeStamp)}
          onClick={({ detail, timeStamp }) => {
            if (detail > 0) return;
            pressMob(timeStamp);
            // Not to a button: who hits Enter twice must not silence or cancel.
            requestAnimationFrame(() => document.getElementById(MOB_TITLE_ID)?.focus());
          }}
          {...vital}
        >
          {t(mob.button)}
        </button>
      </Tooltip>
    </>
  );
}
