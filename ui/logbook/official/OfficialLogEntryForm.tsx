import { Textarea, TextInput } from '@mantine/core';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { DateTimeField } from '../../core/kit/DateTimeField';
import kit from '../../core/kit/kit.module.css';
import { parseCoordinatePair } from '../../core/map/coordinates';
import { loggedPosition, reckonedPosition } from '../automatic/loggedPosition';
import { Actions, Form } from './DavivuForms';
import {
  ChoiceField,
  FieldGroup,
  NumberFields,
  rangeError,
  SailAndEngineFields,
  WatchFields,
  WeatherFields,
} from './EntryFields';
import { NAVIGATION_FIELDS, WATER_FIELDS, WIND_FIELDS } from './numberFields';
import {
  createOfficialLogEntry,
  type EntryFacts,
  OFFICIAL_LOG_EVENT_TYPES,
  type OfficialLogEntry,
  type OfficialLogPrefill,
} from './officialLog';
import styles from './officialLog.module.css';
import { OFFICIAL_LOG_EVENT_LABELS, officialLog as texts } from './texts';
import { useDraft } from './useDraft';

/** Creates an entry at the real boat's position, without a fix at the reckoned one. A simulated boat's position must not get into an official log. */
function newEntry(previous?: OfficialLogPrefill) {
  const now = Date.now();
  const fix = loggedPosition(now);
  const position = fix ?? reckonedPosition(now);
  const entry = createOfficialLogEntry(now, position?.lat ?? null, position?.lng ?? null, previous);
  return position && !fix ? { ...entry, isReckoned: true } : entry;
}

/** Latitude and longitude as typed. */
interface PositionTexts {
  lat: string;
  lng: string;
}

/**
 * Returns the typed position, or null if it is invalid. For unchanged texts the result is empty, so that the entry
 * keeps its exact position: the form shows a rounded one.
 */
function typedPosition(typed: PositionTexts, initial: PositionTexts): Partial<EntryFacts> | null {
  if (!typed.lat.trim() && !typed.lng.trim()) return { lat: null, lng: null, isReckoned: undefined };
  if (typed.lat === initial.lat && typed.lng === initial.lng) return {};
  const position = parseCoordinatePair(`${typed.lat} / ${typed.lng}`);
  return position && { ...position, isReckoned: undefined };
}

interface OfficialLogEntryFormProps {
  /** The entry to correct; without it the form writes a new one. */
  corrected?: OfficialLogEntry;
  /** The entry from which a new one copies sail plan, engine and watch. */
  previousEntry?: OfficialLogPrefill;
  onSubmit: (entry: OfficialLogEntry) => void;
  onCancel: () => void;
}

/**
 * The form for an entry of the official logbook, new or corrected. `DavivuForms` has the frame of all forms in this logbook; a
 * davivu is one of its voyages.
 */
export function OfficialLogEntryForm(props: OfficialLogEntryFormProps) {
  const { corrected, previousEntry, onSubmit, onCancel } = props;
  const t = useText();
  const [entry, setEntry] = useDraft('entry', () => corrected ?? newEntry(previousEntry));
  const initialPosition = { lat: entry.lat?.toFixed(5) ?? '', lng: entry.lng?.toFixed(5) ?? '' };
  const [position, setPosition] = useDraft('position', () => initialPosition);
  const [isPositionInvalid, setPositionInvalid] = useState(false);
  const change = (changes: Partial<EntryFacts>) => setEntry({ ...entry, ...changes });

  function submit() {
    const newPosition = typedPosition(position, initialPosition);
    setPositionInvalid(!newPosition);
    const isOutOfRange = [...NAVIGATION_FIELDS, ...WIND_FIELDS].some((field) => rangeError(field, entry));
    if (!newPosition || isOutOfRange) return;
    // A watch of the watch plan that the crew has corrected counts as a real entry: a new plan doesn't replace it.
    const planState = entry.isPlanned === undefined ? {} : { isPlanned: false };
    onSubmit({ ...entry, ...newPosition, ...planState });
  }

  const coordinate = (key: 'lat' | 'lng') => (
    <TextInput
      label={t(texts[key])}
      placeholder={key === 'lat' ? "48°23.0'N" : "4°29.5'W"}
      value={position[key]}
      error={isPositionInvalid && (key === 'lat' ? t(texts.wrongPosition) : true)}
      onChange={(event) => {
        setPosition({ ...position, [key]: event.currentTarget.value });
        setPositionInvalid(false);
      }}
    />
  );

  return (
    <Form title={t(corrected ? texts.correctEntry : texts.newEntry)} onSubmit={submit}>
      {corrected && <div className={kit.note}>{t(texts.correctionStays)}</div>}
      <FieldGroup title={texts.dateTime}>
        <div className={styles.wide}>
          <DateTimeField
            label={t(texts.dateTime)}
            value={new Date(entry.timestamp)}
            onChange={(chosen) => change({ timestamp: chosen.toISOString() })}
          />
        </div>
      </FieldGroup>
      <FieldGroup title={texts.position}>
        {coordinate('lat')}
        {coordinate('lng')}
        {entry.isReckoned && <span className={kit.note}>{t(texts.reckoned)}</span>}
      </FieldGroup>
      <FieldGroup title={texts.navigation}>
        <NumberFields fields={NAVIGATION_FIELDS} entry={entry} change={change} />
      </FieldGroup>
      <WeatherFields entry={entry} change={change} />
      <SailAndEngineFields entry={entry} change={change} />
      <WatchFields entry={entry} change={change} />
      <FieldGroup title={texts.eventLabel}>
        <ChoiceField
          label={texts.eventLabel}
          value={entry.event}
          options={OFFICIAL_LOG_EVENT_TYPES.map((value) => ({
            value,
            label: t(OFFICIAL_LOG_EVENT_LABELS[value]),
          }))}
          onChoose={(event) => change({ event })}
        />
        <NumberFields fields={WATER_FIELDS} entry={entry} change={change} />
      </FieldGroup>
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
