/*
 * Shows the watch timer and lets the sailor arm it, check in and change its settings. The timer's
 * state is in the store behind useWatchkeeping: the panel only reads it and calls arm, disarm, tap
 * and updateSettings, so closing the panel loses nothing but a half-typed interval. The phase from
 * the store selects the label, the colour and which figure is shown. The interval has its own
 * component, which keeps input that isn't allowed to itself and passes on the rest.
 */
import { Button, Checkbox, NumberInput } from '@mantine/core';
import { Timer } from 'lucide-react';
import { useState } from 'react';
import { alarm } from '../../core/alarm/texts';
import { formatMinutesSeconds } from '../../core/i18n/durations';
import { type Text, useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { PanelHelp } from '../../core/kit/PanelHelp';
import { type Condition, Notice, StateMark } from '../../core/kit/signals';
import { useBoat } from '../../core/session/useBoat';
import styles from '../safety.module.css';
import { safetyHelp } from '../safetyTexts';
import { watch } from '../texts';
import { arm, disarm, isOverdue, tap, updateSettings, useWatchkeeping } from './useWatchkeeping';
import { INTERVAL_RANGE_MINUTES, type WatchPhase } from './watchPhase';
import { watchPanel } from './watchTexts';

/**
 * The Record type demands an entry for each phase, so a new WatchPhase doesn't compile until it
 * has one here. The colour is also that of the check-in button.
 */
const PHASES: Record<WatchPhase, { label: Text; condition: Condition; colour: string }> = {
  idle: { label: watchPanel.phaseIdle, condition: 'off', colour: 'gray' },
  armed: { label: watchPanel.phaseArmed, condition: 'connected', colour: 'green' },
  prealarm: { label: watchPanel.phasePrealarm, condition: 'warning', colour: 'orange' },
  alarm: { label: watchPanel.phaseAlarm, condition: 'failed', colour: 'red' },
  triggered: { label: watchPanel.phaseTriggered, condition: 'failed', colour: 'red' },
};

/**
 * The watch timer's settings, its countdown, and the button to check in. The timer runs also while the panel is
 * closed.
 */
export function WatchkeepingPanel() {
  const t = useText();
  const { settings, checkIn, phase, secondsRemaining, secondsOverdue } = useWatchkeeping();
  const isSimulated = useBoat((s) => s.isSimulated);
  const { autoMobOnTimeout, preAlarmSec, autoMobAfterSec } = settings;
  // The stored check-in decides, not the phase: as long as there is one, the button disarms and
  // the interval is locked, also during an alarm.
  const isArmed = checkIn !== null;
  const { label, condition, colour } = PHASES[phase];
  const isLate = isOverdue({ phase });
  // The key of the arm button changes with isArmed, so React mounts a new button instead of giving
  // the old one the opposite action.
  return (
    <div className={styles.panel}>
      <PanelHelp text={safetyHelp.watchHelp} />
      <div className={styles.head}>
        <Timer size={20} aria-hidden />
        {t(watch.title)}
        <StateMark condition={condition}>{t(label)}</StateMark>
      </div>
      {isSimulated && <Notice signal="warn" title={t(alarm.demonstration)} />}
      <div className={styles.row}>
        <IntervalField isDisabled={isArmed} />
        <Button key={String(isArmed)} onClick={isArmed ? disarm : arm}>
          {t(isArmed ? watch.disarm : watchPanel.arm)}
        </Button>
      </div>
      <Checkbox
        label={t(watchPanel.autoMobOnTimeout)}
        checked={autoMobOnTimeout}
        onChange={({ currentTarget }) => updateSettings({ autoMobOnTimeout: currentTarget.checked })}
      />
      {phase === 'triggered' && <Notice signal="danger">{t(watchPanel.autoMobFired)}</Notice>}
      {(phase === 'armed' || isLate) && (
        <>
          <Figures
            underWay // large enough to be read from the helm
            figures={[
              isLate
                ? {
                    label: t(watchPanel.overdue),
                    value: `+${formatMinutesSeconds(secondsOverdue)}`,
                    scale: 'var(--warn)',
                  }
                : { label: t(watchPanel.nextCheckIn), value: formatMinutesSeconds(secondsRemaining) },
            ]}
          />
          <Button className={styles.tap} fullWidth variant="filled" color={colour} onClick={tap}>
            {t(watch.tapHere)}
          </Button>
        </>
      )}
      <p className={styles.soft}>
        {t(autoMobOnTimeout ? watchPanel.description : watchPanel.descriptionWithoutMob, {
          preAlarm: preAlarmSec,
          alarm: autoMobAfterSec,
        })}
      </p>
    </div>
  );
}

/** Number field for the time between two check-ins. What isn't allowed is moved into the range when the field is left. */
function IntervalField({ isDisabled }: { isDisabled: boolean }) {
  const t = useText();
  const intervalMinutes = useWatchkeeping((s) => s.settings.intervalMinutes);
  // Input that isn't allowed, kept so that the field can show it while the sailor is still typing;
  // null if the stored interval is shown.
  const [refused, setRefused] = useState<number | string | null>(null);
  const { min, max } = INTERVAL_RANGE_MINUTES;
  const change = (typed: number | string) => {
    const minutes = Number(typed);
    // With 7.5 the integer test fails: the stored interval stays as it is, and the field goes on
    // showing 7.5.
    const isAllowed = Number.isInteger(minutes) && minutes >= min && minutes <= max;
    if (isAllowed) updateSettings({ intervalMinutes: minutes });
    setRefused(isAllowed ? null : typed);
  };
  const leave = () => {
    // 7.5 is rounded to 8, moved into the range if necessary, and stored. A refused empty field
    // stores nothing, so the previous interval comes back. Text that is no number stays NaN
    // through the rounding and is refused again.
    if (refused !== null && refused !== '') change(Math.max(min, Math.min(max, Math.round(Number(refused)))));
    // Must follow the call of change, which may have set refused once more; after this the field
    // shows what is stored.
    setRefused(null);
  };
  // The field's own clamping is off, because change and leave do it. The operator ?? lets an empty
  // string through, so the field can be emptied before a new number is typed.
  return (
    <NumberInput
      label={t(watchPanel.intervalMinutes)}
      {...INTERVAL_RANGE_MINUTES}
      clampBehavior="none"
      disabled={isDisabled}
      value={refused ?? intervalMinutes}
      onChange={change}
      onBlur={leave}
    />
  );
}
