import { useState } from 'react';
import { formatNumber } from '../../../core/i18n/format';
import styles from '../polar.module.css';

interface NumberCellProps {
  label: string;
  /** Null for an empty cell. */
  value: number | null;
  chosen?: boolean;
  /** Called on each keystroke, with null for an empty cell. Not called for a negative number or other text. */
  onChange: (value: number | null) => void;
  onFocus?: () => void;
}

/** An editable number in a table. While it has the focus it shows the text as typed, without reformatting. */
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
