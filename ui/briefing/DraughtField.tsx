/*
 * Edits the stored draught directly: each keystroke goes to the settings, and the field shows what
 * the settings return.
 */
import { TextInput } from '@mantine/core';
import { formatNumber } from '../core/i18n/format';
import { useText } from '../core/i18n/texts';
import { common } from '../core/kit/texts';
import { useDraught } from '../core/settings/draught';
import { SETTINGS_STORAGE_KEYS, useSetting, writeSetting } from '../core/settings/settings';
import styles from './briefing.module.css';
import { tideTexts } from './briefingTexts';

/** Input field for the boat's draught, which is stored in the settings. */
export function DraughtField() {
  const t = useText();
  // The text exactly as typed, so an unfinished entry stays in the field. If it isn't empty and
  // draughtM is still assumed, the error about the unit appears.
  const typed = useSetting(SETTINGS_STORAGE_KEYS.keelDepth);
  const { draughtM, isAssumed } = useDraught();
  return (
    <TextInput
      className={styles.draught}
      label={t(tideTexts.draught)}
      placeholder={`${formatNumber(draughtM)} m`}
      inputMode="decimal"
      value={typed}
      error={typed !== '' && isAssumed && t(common.otherUnit, { unit: 'm' })}
      onChange={(event) => writeSetting(SETTINGS_STORAGE_KEYS.keelDepth, event.currentTarget.value)}
    />
  );
}
