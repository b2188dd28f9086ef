/*
 * Draws the input groups for a logbook entry: weather, sails and engine, and watch. The components
 * keep no values of their own: they show `entry` and report edits through `change`, so the form
 * above holds the single copy. A figure or choice that is not given is null in the entry and an
 * empty string in the input, and is converted in both directions here. `rangeError` marks a field
 * and also lets the entry form refuse to submit.
 */
import { NumberInput, Select, TextInput } from '@mantine/core';
import type { ReactNode } from 'react';
import { type Text, useText } from '../../core/i18n/texts';
import { beaufort, DOUGLAS_SEA_STATE_LABELS } from '../../core/i18n/weatherNames';
import { AIR_FIELDS, ENGINE_FIELDS, type NumberField, WIND_FIELDS } from './numberFields';
import {
  type EntryFacts,
  NONE,
  OFFICIAL_LOG_SAIL_CONFIGS,
  OFFICIAL_LOG_VISIBILITY_VALUES,
  OFFICIAL_LOG_WATCH_IDS,
} from './officialLog';
import styles from './officialLog.module.css';
import { OFFICIAL_LOG_SAIL_PLAN_LABELS, OFFICIAL_LOG_VISIBILITY_LABELS, officialLog as texts } from './texts';

/** The entry in the form, and a function that changes some of its values. */
export interface FieldsProps {
  entry: EntryFacts;
  /**
   * Takes just the values that differ. One call may carry several that belong together, as wind
   * speed and Beaufort force do.
   */
  change: (changes: Partial<EntryFacts>) => void;
}

/** A titled group of fields. */
export function FieldGroup({ title, children }: { title: Text; children: ReactNode }) {
  const t = useText();
  return (
    <fieldset className={styles.group}>
      <legend>{t(title)}</legend>
      <div className={styles.fields}>{children}</div>
    </fieldset>
  );
}

/** Returns the allowed range if the entry's value lies outside it, otherwise null. */
export function rangeError({ key, range }: NumberField, entry: EntryFacts) {
  // A missing figure is no error, and neither is one without a range. Both limits are allowed: for
  // a range of 0 to 360, 360 passes and 361 returns `{ from: 0, to: 360 }`, which fills the
  // placeholders of the error text.
  const value = entry[key];
  if (!range || value === null) return null;
  const [from, to] = range;
  return value < from || value > to ? { from, to } : null;
}

/**
 * A figure out of range still gets into the entry and is only marked, so the user can go on
 * typing. Refusing it is up to the form's submission.
 */
export function NumberFields({ fields, entry, change }: FieldsProps & { fields: readonly NumberField[] }) {
  const t = useText();
  return fields.map((field) => {
    const { key, label, unit, step } = field;
    const error = rangeError(field, entry);
    return (
      <NumberInput
        key={key}
        label={t(label)}
        placeholder={unit}
        step={step}
        hideControls
        error={error && t(texts.wrongFigure, error)}
        allowedDecimalSeparators={['.', ',']}
        value={entry[key] ?? ''}
        onChange={(typed) => {
          // The empty string needs its own test because `Number('')` is 0, which would record a
          // figure nobody entered. Unfinished input such as "-" gives NaN and becomes null too.
          const value = typed === '' || Number.isNaN(Number(typed)) ? null : Number(typed);
          // A missing or negative speed has no force. For -3 the entry gets the speed -3 and the
          // force null, shown as a dash.
          const force = value === null || value < 0 ? null : beaufort(value).force;
          // Speed and force go out in one change so that they can't disagree. For the other fields
          // the spread of `false` adds nothing.
          change({ [key]: value, ...(key === 'windSpeedKts' && { beaufort: force }) });
        }}
      />
    );
  });
}

interface ChoiceFieldProps<Value extends string> {
  label: Text;
  value: Value | null;
  options: readonly { value: Value; label: string }[];
  /** Whether a value must be chosen. If not, a dash stands for null. */
  isRequired?: boolean;
  /**
   * Gets null when the dash is chosen.
   */
  onChoose: (value: Value | null) => void;
}

/**
 * The empty string stands for null in the list, so no option may use it as its value. Choosing the
 * selected option again doesn't clear it, as `allowDeselect` is off; the dash is the way back to
 * null. A required field has no dash.
 */
export function ChoiceField<Value extends string>(props: ChoiceFieldProps<Value>) {
  const { label, value, options, isRequired = false, onChoose } = props;
  const t = useText();
  return (
    <Select
      label={t(label)}
      allowDeselect={false}
      data={isRequired ? [...options] : [{ value: '', label: NONE }, ...options]}
      value={value ?? ''}
      onChange={(chosen) => onChoose((chosen || null) as Value | null)}
    />
  );
}

/**
 * The Beaufort field is read-only because `NumberFields` derives it from the wind speed. A sea
 * state is stored as its index in the list of labels and travels through the choice as text: 0
 * becomes "0", which is truthy and so isn't mistaken for the empty choice, and then 0 again.
 */
export function WeatherFields({ entry, change }: FieldsProps) {
  const t = useText();
  return (
    <FieldGroup title={texts.weather}>
      <NumberFields fields={WIND_FIELDS} entry={entry} change={change} />
      <TextInput
        label={t(texts.beaufort)}
        readOnly
        value={entry.beaufort === null ? NONE : `F${entry.beaufort}`}
      />
      <ChoiceField
        label={texts.seaState}
        value={entry.seaState === null ? null : String(entry.seaState)}
        options={DOUGLAS_SEA_STATE_LABELS.map((label, i) => ({
          value: String(i),
          label: `${i} — ${t(label)}`,
        }))}
        onChoose={(seaState) => change({ seaState: seaState === null ? null : Number(seaState) })}
      />
      <NumberFields fields={AIR_FIELDS} entry={entry} change={change} />
      <ChoiceField
        label={texts.visibility}
        value={entry.visibility}
        options={OFFICIAL_LOG_VISIBILITY_VALUES.map((value) => ({
          value,
          label: t(OFFICIAL_LOG_VISIBILITY_LABELS[value]),
        }))}
        onChoose={(visibility) => change({ visibility })}
      />
    </FieldGroup>
  );
}

/**
 * Unlike the other choices, the sail plan can't be empty: there is no dash, and the guard before
 * `change` keeps null out of the entry.
 */
export function SailAndEngineFields({ entry, change }: FieldsProps) {
  const t = useText();
  return (
    <FieldGroup title={texts.sailPlanLabel}>
      <ChoiceField
        label={texts.sailPlan}
        value={entry.sailPlan}
        options={OFFICIAL_LOG_SAIL_CONFIGS.map((value) => ({
          value,
          label: t(OFFICIAL_LOG_SAIL_PLAN_LABELS[value]),
        }))}
        isRequired
        onChoose={(sailPlan) => sailPlan && change({ sailPlan })}
      />
      <NumberFields fields={ENGINE_FIELDS} entry={entry} change={change} />
    </FieldGroup>
  );
}

/**
 * The watch may be left open with the dash. The leader's name is stored as typed, blanks included.
 */
export function WatchFields({ entry, change }: FieldsProps) {
  const t = useText();
  return (
    <FieldGroup title={texts.watchLabel}>
      <ChoiceField
        label={texts.watchLabel}
        value={entry.watch}
        options={OFFICIAL_LOG_WATCH_IDS.map((value) => ({
          value,
          label: `${t(texts.watchLabel)} ${value}`,
        }))}
        onChoose={(watch) => change({ watch })}
      />
      <TextInput
        label={t(texts.watchLeaderLabel)}
        placeholder={t(texts.watchLeaderPlaceholder)}
        value={entry.watchLeader}
        onChange={(event) => change({ watchLeader: event.currentTarget.value })}
      />
    </FieldGroup>
  );
}
