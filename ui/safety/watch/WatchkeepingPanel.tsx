import { Button, Checkbox, NumberInput } from '@mantine/core';
import { Timer } from 'lucide-react';
import { alarm } from '../../core/alarm/texts';
import { formatMinutesSeconds } from '../../core/i18n/durations';
import { type Text, useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { type Condition, Notice, StateMark } from '../../core/kit/signals';
import { useBoat } from '../../core/session/useBoat';
import { SafetyHelp } from '../SafetyHelp';
import styles from '../safety.module.css';
import { safety, watch } from '../texts';
import { arm, disarm, isOverdue, tap, updateSettings, useWatchkeeping } from './useWatchkeeping';
import { INTERVAL_MIN, type WatchPhase } from './watchPhase';

const PHASES: Record<WatchPhase, { label: Text; condition: Condition; colour: string }> = {
  idle: { label: watch.phaseIdle, condition: 'off', colour: 'gray' },
  armed: { label: watch.phaseArmed, condition: 'connected', colour: 'green' },
  prealarm: { label: watch.phasePrealarm, condition: 'warning', colour: 'orange' },
  alarm: { label: watch.phaseAlarm, condition: 'failed', colour: 'red' },
  triggered: { label: watch.phaseTriggered, condition: 'failed', colour: 'red' },
};

/** The timer for whoever keeps watch alone. It runs whatever is shown. */
export function WatchkeepingPanel() {
  const t = useText();
  const { settings, phase, secondsRemaining, secondsOverdue } = useWatchkeeping();
  const isSimulated = useBoat((s) => s.isSimulated);
  const { enabled, intervalMinutes, autoMobOnTimeout, preAlarmSec, autoMobAfterSec } = settings;
  const { label, condition, colour } = PHASES[phase];
  const isLate = isOverdue({ phase });
  const take = (typed: number | string) => {
    const minutes = Number(typed);
    const isGood = Number.isInteger(minutes) && minutes >= INTERVAL_MIN.min && minutes <= INTERVAL_MIN.max;
    if (isGood) updateSettings({ intervalMinutes: minutes });
  };
  return (
    <div className={styles.panel}>
      <SafetyHelp text={safety.watchHelp} />
      <div className={styles.head}>
        <Timer size={20} aria-hidden />
        {t(watch.title)}
        <StateMark condition={condition}>{t(label)}</StateMark>
      </div>
      {isSimulated && <Notice signal="warn" title={t(alarm.demonstration)} />}
      <div className={styles.row}>
        <NumberInput
          label={t(watch.intervalMinutes)}
          {...INTERVAL_MIN}
          disabled={enabled}
          value={intervalMinutes}
          onChange={take}
        />
        <Button key={String(enabled)} onClick={enabled ? disarm : arm}>
          {t(enabled ? watch.disarm : watch.arm)}
        </Button>
      </div>
      <Checkbox
        label={t(watch.autoMobOnTimeout)}
        checked={autoMobOnTimeout}
        onChange={({ currentTarget }) => updateSettings({ autoMobOnTimeout: currentTarget.checked })}
      />
      {phase === 'triggered' && <Notice signal="danger">{t(watch.autoMobFired)}</Notice>}
      {(phase === 'armed' || isLate) && (
        <>
          <Figures
            underWay
            figures={[
              isLate
                ? {
                    label: t(watch.overdue),
                    value: `+${formatMinutesSeconds(secondsOverdue)}`,
                    scale: 'var(--warn)',
                  }
                : { label: t(watch.nextCheckIn), value: formatMinutesSeconds(secondsRemaining) },
            ]}
          />
          <Button className={styles.tap} fullWidth variant="filled" color={colour} onClick={tap}>
            {t(watch.tapHere)}
          </Button>
        </>
      )}
      <p className={styles.soft}>
        {t(autoMobOnTimeout ? watch.description : watch.descriptionWithoutMob, {
          preAlarm: preAlarmSec,
          alarm: autoMobAfterSec,
        })}
      </p>
    </div>
  );
}
