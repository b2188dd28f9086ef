import { Button } from '@mantine/core';
import { OctagonAlert, VolumeX } from 'lucide-react';
import { useText } from '../i18n/texts';
import { useBoat } from '../session/useBoat';
import styles from './alarm.module.css';
import { type Alarm, silenceAlarm, useAlarms } from './alarms';
import { alarm as texts } from './texts';

/** Across the window: each alarm that nobody has answered yet, the most urgent first. */
export function AlarmStrips() {
  const t = useText();
  const raised = useAlarms((s) => s.raised);
  const isSimulated = useBoat((s) => s.isSimulated);
  return raised.map(({ alarm, isSilenced, values }) => {
    if (!alarm.strip || isSilenced) return null;
    const { label, press } = alarm.strip.answer ?? silencing(alarm);
    return (
      <div key={alarm.id} className={styles.strip} role="alert">
        <OctagonAlert size={22} aria-hidden />
        <div className={styles.text}>
          {isSimulated && `${t(texts.demonstration)} · `}
          {t(alarm.strip.text, values)}
        </div>
        <PressForSound />
        {alarm.strip.help?.map((help) => (
          <Button key={t(help.label)} size="lg" onClick={help.press}>
            {t(help.label)}
          </Button>
        ))}
        <Button size="lg" onClick={press}>
          {t(label)}
        </Button>
      </div>
    );
  });
}

const silencing = ({ id }: Alarm) => ({ label: texts.silence, press: () => silenceAlarm(id) });

/** Stands with an alarm that the browser doesn't let sound yet. Any press will do. */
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
