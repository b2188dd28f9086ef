/*
 * Lists one stepper for each entry of ALERT_THRESHOLD_FIELDS, with a reset button in the section's
 * note once a value differs from its default. The values live in the useAlertThresholds store, so
 * the steppers hold no state of their own: a click writes the new value to the store, and both the
 * stepper and the editor draw again from there.
 */
import { ActionIcon, Button } from '@mantine/core';
import { Minus, Plus } from 'lucide-react';
import { formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { ALERT_THRESHOLD_FIELDS, useAlertThresholds, WEATHER_THRESHOLDS } from '../alertThresholds';
import styles from './barometer.module.css';
import { thresholds as texts } from './texts';

/** The limits from which on the weather warns. */
export function AlertThresholdsEditor() {
  const t = useText();
  const { thresholds, resetThresholds } = useAlertThresholds();
  // Compares with the defaults by value. Stepping a limit back to its default by hand therefore
  // hides the button again, just as a reset does.
  const isChanged = ALERT_THRESHOLD_FIELDS.some(({ key }) => thresholds[key] !== WEATHER_THRESHOLDS[key]);
  return (
    <Section
      title={t(texts.title)}
      note={
        isChanged && (
          <Button size="xs" onClick={resetThresholds}>
            {t(texts.resetDefaults)}
          </Button>
        )
      }
    >
      {ALERT_THRESHOLD_FIELDS.map((field) => (
        <ThresholdStepper key={field.key} field={field} />
      ))}
    </Section>
  );
}

function ThresholdStepper({ field }: { field: (typeof ALERT_THRESHOLD_FIELDS)[number] }) {
  const t = useText();
  const { key, unit, min, max, step } = field;
  // Selects just this field's number, so that a change to another limit needn't redraw this
  // stepper.
  const value = useAlertThresholds((s) => s.thresholds[key]);
  const setThreshold = useAlertThresholds((s) => s.setThreshold);
  // The limit's translated name. It is shown as the label and also put into the aria-labels of
  // both buttons, which otherwise contain nothing but an icon.
  const limit = t(texts[key]);
  return (
    <div className={styles.threshold}>
      <span>
        {limit} {value !== WEATHER_THRESHOLDS[key] && <small>{t(texts.modified)}</small>}
      </span>
      <ActionIcon
        size={36}
        variant="default"
        aria-label={t(texts.less, { limit })}
        disabled={value <= min}
        onClick={() => setThreshold(key, value - step)}
      >
        <Minus size={16} />
      </ActionIcon>
      <output>
        <b>{step < 1 ? formatNumber(value, 1) : value}</b> {unit}
      </output>
      <ActionIcon
        size={36}
        variant="default"
        aria-label={t(texts.more, { limit })}
        disabled={value >= max}
        onClick={() => setThreshold(key, value + step)}
      >
        <Plus size={16} />
      </ActionIcon>
    </div>
  );
}
