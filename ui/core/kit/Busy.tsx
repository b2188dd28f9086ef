/*
 * Shows progress that the caller supplies, as a bar and as a number, and keeps no state of its
 * own.
 */
import { Button, Progress } from '@mantine/core';
import { formatWithUnit } from '../i18n/format';
import { useText } from '../i18n/texts';
import styles from './kit.module.css';
import { common } from './texts';

/** A progress bar with a cancel button. The previous result can stay below it. */
export function Busy({
  percent,
  onCancel,
  label,
}: {
  /**
   * From 0 to 100, not a share from 0 to 1: a half is 50.
   */
  percent: number;
  /**
   * Without it there is no button.
   */
  onCancel?: () => void;
  label: string;
}) {
  const t = useText();
  return (
    <div className={styles.row} style={{ padding: 0 }}>
      <Progress style={{ flex: 1 }} value={percent} color="blue" size={6} aria-label={label} />
      <span>{formatWithUnit(percent, '%', 0)}</span>
      {onCancel && (
        <Button size="xs" onClick={onCancel}>
          {t(common.cancel)}
        </Button>
      )}
    </div>
  );
}
