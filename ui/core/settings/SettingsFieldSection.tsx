/*
 * Draws one section of settings fields, each with a button that resets it. The texts come from the
 * parent by storage key, and each edit or reset goes back to it as a key and a text, so the
 * parent's values alone decide what the fields show. `FieldInput` picks the input by the field's
 * type.
 */
import { ActionIcon, NumberInput, PasswordInput, TextInput } from '@mantine/core';
import { RotateCcw } from 'lucide-react';
import { type Text, useText } from '../i18n/texts';
import { Section } from '../kit/Panel';
import { Tooltip } from '../kit/Tooltip';
import { SETTINGS_DEFAULTS, SETTINGS_STORAGE_KEYS, type SettingStorageKey } from './settings';
import styles from './settings.module.css';
import type { SettingsField, SettingsSection } from './settingsTabs';
import { config } from './texts';

/**
 * A setting may be missing here; its field is then shown empty.
 */
export type SettingsValues = Readonly<Partial<Record<SettingStorageKey, string>>>;
export type ChangeSetting = (key: SettingStorageKey, text: string) => void;

interface SettingsFieldSectionProps {
  section: SettingsSection;
  values: SettingsValues;
  onChange: ChangeSetting;
  /**
   * Gets the default text as its second argument, so the parent needn't look it up.
   */
  onReset: ChangeSetting;
}

/** A titled list of settings. It stores nothing: the panel does, when the sailor saves. */
export function SettingsFieldSection({ section, values, onChange, onReset }: SettingsFieldSectionProps) {
  const t = useText();
  return (
    <Section title={t(section.title)}>
      <div className={styles.fields}>
        {section.fields.map((field) => {
          // Fields name a setting, but values and callbacks use its storage key.
          const key = SETTINGS_STORAGE_KEYS[field.setting];
          return (
            <div key={key} className={styles.field} data-short={field.type === 'number' || undefined}>
              <FieldInput field={field} value={values[key] ?? ''} onChange={(text) => onChange(key, text)} />
              <Tooltip content={t(config.reset)}>
                <ActionIcon
                  className={styles.reset}
                  aria-label={`${t(config.reset)}: ${t(config[field.setting])}`}
                  onClick={() => onReset(key, SETTINGS_DEFAULTS[field.setting])}
                >
                  <RotateCcw size={16} />
                </ActionIcon>
              </Tooltip>
            </div>
          );
        })}
      </div>
    </Section>
  );
}

interface FieldInputProps {
  field: SettingsField;
  value: string;
  onChange: (text: string) => void;
}

function FieldInput({ field: { setting, type }, value, onChange }: FieldInputProps) {
  const t = useText();
  // Widened to a plain record because not every setting has a help text: a missing one gives
  // undefined, and the description is left out.
  const texts: Readonly<Record<string, Text>> = config;
  const help = texts[`${setting}Help`];
  const common = {
    label: t(config[setting]),
    placeholder: t(config[`${setting}Placeholder`]),
    description: help && t(help),
    inputWrapperOrder: ['label', 'input', 'description', 'error'] as const satisfies string[],
    value,
  };
  // Mantine reports a number, or a string such as '' for a cleared field. `String` turns both into
  // the text that settings are stored as.
  if (type === 'number') {
    return (
      <NumberInput
        {...common}
        min={0}
        step={0.1}
        allowNegative={false}
        onChange={(n) => onChange(String(n))}
      />
    );
  }
  const onText = {
    onChange: (event: { currentTarget: { value: string } }) => onChange(event.currentTarget.value),
  };
  if (type === 'key') return <PasswordInput {...common} {...onText} autoComplete="off" />;
  const wrong = type === 'url' && value !== '' && !/^https?:\/\//i.test(value);
  return (
    <TextInput
      {...common}
      {...onText}
      error={wrong && t(config.notAnAddress)}
      inputMode={type === 'url' ? 'url' : undefined}
      spellCheck={false}
    />
  );
}
