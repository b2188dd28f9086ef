/*
 * Renders one section of settings fields, each with a button that fills in its default. Typing and
 * resetting both go through `fillSetting` into the shared draft, from which each input reads its
 * value back. `isInvalid` is the one rule for bad values: here it shows an error under the field,
 * and the settings panel uses it to leave such values out when saving.
 */
import { ActionIcon, PasswordInput, TextInput } from '@mantine/core';
import { RotateCcw } from 'lucide-react';
import type { ChangeEvent } from 'react';
import type { SettingsField } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Tooltip } from '../../core/kit/Tooltip';
import { common as kit } from '../../core/kit/texts';
import { defaultOf, numberInUnit } from '../../core/settings/settings';
import { fillSetting, useSettingsDraft } from '../../core/settings/settingsDraft';
import { isSecret } from '../../core/store/storedValue';
import styles from './settings.module.css';
import { config } from './texts';

/** Whether a field's value is invalid: an address that is none, or a number in another unit. */
export function isInvalid({ type, unit }: SettingsField, value: string): boolean {
  // An empty field is valid, as a setting may be left unset.
  if (value === '') return false;
  // A unit takes precedence over `type`: such a field is only checked as a number.
  if (unit) return numberInUnit(value, unit) === null;
  return type === 'url' && !(/^https?:\/\//i.test(value) && URL.canParse(value));
}

/** A section of settings fields. They only change the draft, which the settings panel saves. */
export function SettingsFieldSection({ fields }: { fields: readonly SettingsField[] }) {
  const t = useText();
  // All fields are expected to share one section title, so the first one's stands for all. Without
  // fields there is no title.
  const [first] = fields;
  return (
    <Section title={first && t(first.section)}>
      <div className={styles.fields}>
        {fields.map((field) => (
          <div key={field.key} className={styles.field} data-short={field.unit !== undefined || undefined}>
            <FieldInput field={field} />
            <Tooltip content={t(config.reset)}>
              <ActionIcon
                className={styles.reset}
                aria-label={`${t(config.reset)}${t(kit.colon)} ${t(field.label)}`}
                onClick={() => fillSetting(field.key, defaultOf(field.key))}
              >
                <RotateCcw size={16} />
              </ActionIcon>
            </Tooltip>
          </div>
        ))}
      </div>
    </Section>
  );
}

function FieldInput({ field }: { field: SettingsField }) {
  const { key, type, unit, label, placeholder, help } = field;
  const t = useText();
  // The empty string for a missing key keeps the input controlled by the draft from the first
  // render.
  const value = useSettingsDraft((s) => s[key] ?? '');
  const commonProps = {
    label: t(label),
    placeholder: t(placeholder),
    description: help && t(help),
    inputWrapperOrder: ['label', 'input', 'description', 'error'] as const satisfies string[],
    value,
  };
  const onChange = (event: ChangeEvent<HTMLInputElement>) => fillSetting(key, event.currentTarget.value);
  // Secrets are masked until the sailor reveals them, and the browser is asked not to fill them
  // in.
  if (isSecret(key)) {
    return (
      <PasswordInput
        {...commonProps}
        visibilityToggleButtonProps={{ 'aria-label': t(config.showKey) }}
        autoComplete="off"
        onChange={onChange}
      />
    );
  }
  // The value is checked trimmed, so a pasted space at the end is no error, while the draft keeps
  // the text as typed.
  return (
    <TextInput
      {...commonProps}
      onChange={onChange}
      error={isInvalid(field, value.trim()) && (unit ? t(kit.otherUnit, { unit }) : t(config.notAnAddress))}
      inputMode={unit ? 'decimal' : type}
      spellCheck={false}
    />
  );
}
