import { useState } from 'react';
import { formatNumber } from '../../../core/i18n/format';
import styles from '../polar.module.css';

interface NumberCellProps {
  label: string;
  /** Null is a gap. */
  value: number | null;
  chosen?: boolean;
  /** Told at each key; null when nothing is left. What is no number isn't told. */
  onChange: (value: number | null) => void;
  onFocus?: () => void;
}

/** A number in a table of a hundred. It stands as typed until it is left. */
export function NumberCell({ label, value, chosen, onChange, onFocus }: NumberCellProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <input
      className={styles.cell}
      aria-label={label}
      inputMode="decimal"
      data-chosen={chosen || undefined}
      placeholder="--"
      value={typed ?? (value === null ? '' : formatNumber(value))}
      onFocus={(event) => {
        event.currentTarget.select();
        onFocus?.();
      }}
      onBlur={() => setTyped(null)}
      onChange={({ currentTarget }) => {
        const text = currentTarget.value.trim();
        setTyped(text);
        const number = Number(text.replace(',', '.'));
        if (!text) onChange(null);
        else if (Number.isFinite(number) && number >= 0) onChange(number);
      }}
    />
  );
}
