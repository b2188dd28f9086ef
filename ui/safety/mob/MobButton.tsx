import { useText } from '../../core/i18n/texts';
import { Announcement } from '../../core/kit/Announcement';
import { Tooltip } from '../../core/kit/Tooltip';
import { vital } from '../../core/kit/vital';
import { mob } from '../texts';
import { MOB_TITLE_ID } from './MobPanel';
import styles from './mob.module.css';
import { pressMob, useManOverboard } from './useManOverboard';

/**
 * The man-overboard button, always over the chart. It raises the alarm without asking for confirmation, and already on
 * `pointerdown`, because a finger that slips on a wet screen triggers no click. Clicks count only from the keyboard,
 * where `detail` is 0.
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
            // The focus goes to the title, not to a button: a second Enter must not silence or cancel the alarm.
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
