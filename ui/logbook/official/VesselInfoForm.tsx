/*
 * Lets the user edit the boat and its crew, either as a complete form or as bare fields for use
 * within another form. Changes are collected in a draft, and each one passes a whole new
 * VesselInfo upwards. The owner gets the result through onSave only when the form is submitted.
 */
import { NumberInput, TextInput } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import type { VesselInfo } from '../../onboard/ship/vesselInfo';
import { Actions, Form } from './DavivuForms';
import styles from './officialLog.module.css';
import { officialLog as texts } from './texts';
import { useDraft } from './useDraft';

interface VesselInfoFormProps {
  vessel: VesselInfo;
  /**
   * Receives the complete draft, including fields that weren't touched. The caller decides whether
   * the form closes afterwards.
   */
  onSave: (vessel: VesselInfo) => void;
  onCancel: () => void;
}

/**
 * The form for the boat and its crew, which are copied into new voyages of the official logbook. The code calls a voyage a
 * "davivu".
 */
export function VesselInfoForm({ vessel: savedVessel, onSave, onCancel }: VesselInfoFormProps) {
  const t = useText();
  // The saved boat is only the starting value; from then on the fields show and change the draft.
  const [vessel, setVessel] = useDraft('vessel', () => savedVessel);
  return (
    <Form title={t(texts.vesselInfo)} onSubmit={() => onSave(vessel)}>
      <VesselFields vessel={vessel} onChange={setVessel} />
      <Actions action={t(texts.save)} onCancel={onCancel} />
    </Form>
  );
}

interface VesselFieldsProps {
  vessel: VesselInfo;
  /**
   * Gets a full copy with one field replaced; the object passed in as "vessel" is never modified.
   */
  onChange: (vessel: VesselInfo) => void;
}

/** The fields for the boat and its crew. */
export function VesselFields({ vessel, onChange }: VesselFieldsProps) {
  const t = useText();
  // The text is kept apart from the parsed names. If the field showed the joined names, the comma
  // in "Anna," would vanish as soon as it was typed, and a second name could not be begun.
  const [crew, setCrew] = useDraft('crew', () => vessel.crew.join(', '));
  const field = (key: 'name' | 'registration' | 'flag' | 'hullType' | 'homePort' | 'skipper') => ({
    value: vessel[key],
    onChange: (event: { currentTarget: { value: string } }) =>
      onChange({ ...vessel, [key]: event.currentTarget.value }),
  });
  return (
    <div className={styles.fields}>
      <TextInput label={t(texts.vesselName)} placeholder="S/Y Odyssey" {...field('name')} />
      <TextInput label={t(texts.registration)} placeholder="AC 123456" {...field('registration')} />
      <TextInput label={t(texts.flag)} placeholder="FR" {...field('flag')} />
      <TextInput label={t(texts.hullType)} placeholder="Mono / Cata" {...field('hullType')} />
      <NumberInput
        label={t(texts.length)}
        placeholder="m"
        step={0.1}
        allowedDecimalSeparators={['.', ',']}
        value={vessel.length ?? ''}
        onChange={(value) => onChange({ ...vessel, length: value === '' ? null : Number(value) })}
      />
      <TextInput label={t(texts.homePort)} placeholder="La Rochelle" {...field('homePort')} />
      <TextInput label={t(texts.skipper)} {...field('skipper')} />
      <TextInput
        label={t(texts.crew)}
        placeholder={t(texts.crewPlaceholder)}
        value={crew}
        onChange={(event) => {
          const typed = event.currentTarget.value;
          setCrew(typed);
          // "Anna, , Ben " gives "Anna" and "Ben": spaces around names are cut, and parts that are
          // then empty are dropped.
          const names = typed.split(',').map((name) => name.trim());
          onChange({ ...vessel, crew: names.filter(Boolean) });
        }}
      />
    </div>
  );
}
