import { NumberInput, Select, Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { type Text, useText, type Values } from '../../core/i18n/texts';
import { DateTimeField } from '../../core/kit/DateTimeField';
import { parseCoordinatePair } from '../../core/map/coordinates';
import { beaufort } from '../../weather/wind';
import { loggedPosition } from '../automatic/loggedPosition';
import { Actions, Form } from './DavivuForms';
import {
  AIR_FIELDS,
  ENGINE_FIELDS,
  NAVIGATION_FIELDS,
  type NumberField,
  WATER_FIELDS,
  WIND_FIELDS,
} from './numberFields';
import {
  createOfficialLogEntry,
  type EntryFacts,
  NONE,
  OFFICIAL_LOG_EVENT_TYPES,
  OFFICIAL_LOG_SAIL_CONFIGS,
  OFFICIAL_LOG_VISIBILITY_VALUES,
  OFFICIAL_LOG_WATCH_IDS,
  type OfficialLogEntry,
  type OfficialLogPrefill,
} from './officialLog';
import styles from './officialLog.module.css';
import {
  DOUGLAS_SEA_STATE_LABELS,
  OFFICIAL_LOG_EVENT_LABELS,
  OFFICIAL_LOG_SAIL_PLAN_LABELS,
  OFFICIAL_LOG_VISIBILITY_LABELS,
  officialLog as texts,
} from './texts';
import { useDraft } from './useDraft';

/** Where the real boat is now, else an empty place: a demonstration fills no official form. */
function newEntry(previous?: OfficialLogPrefill) {
  const now = Date.now();
  const position = loggedPosition(now);
  return createOfficialLogEntry(now, position?.lat ?? null, position?.lng ?? null, previous);
}

/** Why a figure isn't taken; null when it is. */
function fault({ key, range }: NumberField, entry: EntryFacts): Values | null {
  const value = entry[key];
  if (!range || value === null) return null;
  const [from, to] = range;
  return value < from || value > to ? { from, to } : null;
}

interface OfficialLogEntryFormProps {
  /** The entry that is corrected; else a new one is written. */
  corrected?: OfficialLogEntry;
  previousEntry?: OfficialLogPrefill;
  onSubmit: (entry: OfficialLogEntry) => void;
  onCancel: () => void;
}

export function OfficialLogEntryForm(props: OfficialLogEntryFormProps) {
  const { corrected, previousEntry, onSubmit, onCancel } = props;
  const t = useText();
  const [entry, setEntry] = useDraft('entry', () => corrected ?? newEntry(previousEntry));
  const known = { lat: entry.lat?.toFixed(5) ?? '', lng: entry.lng?.toFixed(5) ?? '' };
  const [place, setPlace] = useDraft('place', () => known);
  const [isWrong, setWrong] = useState(false);
  const change = (changes: Partial<OfficialLogEntry>) => setEntry({ ...entry, ...changes });

  function submit() {
    const isEmpty = !place.lat.trim() && !place.lng.trim();
    const isKept = place.lat === known.lat && place.lng === known.lng;
    const position = isEmpty
      ? { lat: null, lng: null }
      : isKept
        ? {} // the form shows it rounded
        : parseCoordinatePair(`${place.lat} / ${place.lng}`);
    setWrong(!position);
    const isFaulty = [...NAVIGATION_FIELDS, ...WIND_FIELDS].some((field) => fault(field, entry));
    // What the crew has set right is no plan any more.
    const wasPlanned = entry.isPlanned === undefined ? {} : { isPlanned: false };
    if (position && !isFaulty) onSubmit({ ...entry, ...position, ...wasPlanned });
  }

  const coordinate = (key: 'lat' | 'lng') => (
    <TextInput
      label={t(texts[key])}
      placeholder={key === 'lat' ? "48°23.0'N" : "4°29.5'W"}
      value={place[key]}
      error={isWrong && (key === 'lat' ? t(texts.wrongPosition) : true)}
      onChange={(event) => {
        setPlace({ ...place, [key]: event.currentTarget.value });
        setWrong(false);
      }}
    />
  );
  const numbers = (fields: readonly NumberField[]) =>
    fields.map((field) => {
      const { key, label, unit, step } = field;
      const wrong = fault(field, entry);
      return (
        <NumberInput
          key={key}
          label={t(label)}
          placeholder={unit}
          step={step}
          hideControls
          error={wrong && t(texts.wrongFigure, wrong)}
          allowedDecimalSeparators={['.', ',']}
          value={entry[key] ?? ''}
          onChange={(text) => {
            const value = text === '' || Number.isNaN(Number(text)) ? null : Number(text);
            const force = value === null || value < 0 ? null : beaufort(value).force;
            change({ [key]: value, ...(key === 'windSpeedKts' && { beaufort: force }) });
          }}
        />
      );
    });
  /** A dash stands for none, where there may be none. */
  const choice = <Value extends string>(
    label: Text,
    value: Value | null,
    choices: readonly { value: Value; label: string }[],
    choose: (value: Value | null) => void,
    isNeeded = false,
  ) => (
    <Select
      label={t(label)}
      allowDeselect={false}
      data={isNeeded ? [...choices] : [{ value: '', label: NONE }, ...choices]}
      value={value ?? ''}
      onChange={(chosen) => choose((chosen || null) as Value | null)}
    />
  );

  return (
    <Form title={t(corrected ? texts.correctEntry : texts.newEntry)} onSubmit={submit}>
      {corrected && <p className={styles.soft}>{t(texts.correctionStays)}</p>}
      <Group title={texts.dateTime}>
        <div className={styles.wide}>
          <DateTimeField
            label={t(texts.dateTime)}
            value={new Date(entry.timestamp)}
            onChange={(chosen) => change({ timestamp: chosen.toISOString() })}
          />
        </div>
      </Group>
      <Group title={texts.position}>
        {coordinate('lat')}
        {coordinate('lng')}
      </Group>
      <Group title={texts.navigation}>{numbers(NAVIGATION_FIELDS)}</Group>
      <Group title={texts.weather}>
        {numbers(WIND_FIELDS)}
        <TextInput
          label={t(texts.beaufort)}
          readOnly
          value={entry.beaufort === null ? NONE : `F${entry.beaufort}`}
        />
        {choice(
          texts.seaState,
          entry.seaState === null ? null : String(entry.seaState),
          DOUGLAS_SEA_STATE_LABELS.map((label, i) => ({ value: String(i), label: `${i} — ${t(label)}` })),
          (chosen) => change({ seaState: chosen === null ? null : Number(chosen) }),
        )}
        {numbers(AIR_FIELDS)}
        {choice(
          texts.visibility,
          entry.visibility,
          OFFICIAL_LOG_VISIBILITY_VALUES.map((value) => ({
            value,
            label: t(OFFICIAL_LOG_VISIBILITY_LABELS[value]),
          })),
          (visibility) => change({ visibility }),
        )}
      </Group>
      <Group title={texts.sailPlanLabel}>
        {choice(
          texts.sailPlan,
          entry.sailPlan,
          OFFICIAL_LOG_SAIL_CONFIGS.map((value) => ({
            value,
            label: t(OFFICIAL_LOG_SAIL_PLAN_LABELS[value]),
          })),
          (sailPlan) => sailPlan && change({ sailPlan }),
          true,
        )}
        {numbers(ENGINE_FIELDS)}
      </Group>
      <Group title={texts.watchLabel}>
        {choice(
          texts.watchLabel,
          entry.watch,
          OFFICIAL_LOG_WATCH_IDS.map((value) => ({ value, label: `${t(texts.watchLabel)} ${value}` })),
          (watch) => change({ watch }),
        )}
        <TextInput
          label={t(texts.watchLeaderLabel)}
          placeholder={t(texts.watchLeaderPlaceholder)}
          value={entry.watchLeader}
          onChange={(event) => change({ watchLeader: event.currentTarget.value })}
        />
      </Group>
      <Group title={texts.eventLabel}>
        {choice(
          texts.eventLabel,
          entry.event,
          OFFICIAL_LOG_EVENT_TYPES.map((value) => ({ value, label: t(OFFICIAL_LOG_EVENT_LABELS[value]) })),
          (event) => change({ event }),
        )}
        {numbers(WATER_FIELDS)}
      </Group>
      <Textarea
        label={t(texts.notes)}
        placeholder={t(texts.notesPlaceholder)}
        rows={2}
        value={entry.notes}
        onChange={(event) => change({ notes: event.currentTarget.value })}
      />
      <Actions action={t(corrected ? texts.correct : texts.add)} onCancel={onCancel} />
    </Form>
  );
}

function Group({ title, children }: { title: Text; children: React.ReactNode }) {
  const t = useText();
  return (
    <fieldset className={styles.group}>
      <legend>{t(title)}</legend>
      <div className={styles.fields}>{children}</div>
    </fieldset>
  );
}
