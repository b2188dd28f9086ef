import { Button } from '@mantine/core';
import { OctagonAlert, VolumeX } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { useText, type Values } from '../i18n/texts';
import { Notice } from '../kit/signals';
import { vital } from '../kit/vital';
import { firstActiveWatch, useActiveWatches } from '../session/activeWatches';
import { useBoat } from '../session/useBoat';
import styles from './alarm.module.css';
import { type Alarm, silenceAlarm, useAlarms } from './alarms';
import { useSoundOutput } from './soundOutput';
import { alarm as texts } from './texts';

/** The alarms that aren't silenced yet, as strips across the window's lower edge. The most urgent one is on top. */
export function AlarmStrips() {
  const visibleAlarms = useAlarms((s) => s.raised).filter(({ alarm, silenced }) => alarm.strip && !silenced);
  return visibleAlarms.map(({ alarm, values }, i) => (
    <AlarmStrip key={alarm.id} alarm={alarm} values={values} place={visibleAlarms.length - i} />
  ));
}

const SETTLE_MS = 1000;

/**
 * Returns false for the first second after `place` has changed. A view disables its buttons meanwhile, so that a press meant
 * for the view that was there before doesn't hit them.
 */
export function useSettled(place: number | boolean): boolean {
  const [isSettled, setSettled] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: restarts at each new place
  useLayoutEffect(() => {
    setSettled(false);
    const timer = setTimeout(setSettled, SETTLE_MS, true);
    return () => clearTimeout(timer);
  }, [place]);
  return isSettled;
}

interface AlarmStripProps {
  alarm: Alarm;
  values: Values;
  /** Counted from the window's lower edge. */
  place: number;
}

function AlarmStrip({ alarm, values, place }: AlarmStripProps) {
  const t = useText();
  const isSimulated = useBoat((s) => s.isSimulated);
  const isSettled = useSettled(place);
  if (!alarm.strip) return null;
  const { text, furtherButtons = [], mainButton = silencing(alarm) } = alarm.strip;
  return (
    <div
      className={styles.strip}
      role="alert"
      data-alarm-strip
      data-settles={!isSettled || undefined}
      {...vital}
    >
      <OctagonAlert size={22} aria-hidden />
      <div className={styles.text}>
        {isSimulated && `${t(texts.demonstration)} · `}
        {t(text, values)}
      </div>
      <PressForSound />
      {[...furtherButtons, mainButton].map(({ label, press }) => (
        <Button key={t(label)} size="lg" onClick={press}>
          {t(label)}
        </Button>
      ))}
    </div>
  );
}

const silencing = ({ id }: Alarm) => ({ label: texts.silence, press: () => silenceAlarm(id) });

/**
 * A hint beside an alarm that the browser keeps silent until the first user gesture. Any press or key turns the sound
 * on.
 */
export function PressForSound() {
  const t = useText();
  return (
    useAlarms((s) => s.needsPress) && (
      <span className={styles.pressForSound}>
        <VolumeX size={16} aria-hidden /> {t(texts.pressForSound)}
      </span>
    )
  );
}

/** Asks for a press while a watch is on whose alarm the browser would mute. Any press in the window will do. */
export function SoundNotice() {
  const t = useText();
  const isBlocked = useSoundOutput((s) => s.isBlocked);
  const isWatching = useActiveWatches(firstActiveWatch) !== null;
  const isAlarmShown = useAlarms((s) => s.needsPress); // its strip asks for the press
  if (!isBlocked || !isWatching || isAlarmShown) return null;
  return (
    <Notice signal="warn" icon={VolumeX} strip>
      <b>{t(texts.pressHere)}</b>
    </Notice>
  );
}
