import { NumberInput } from '@mantine/core';
import { ChevronDown, ChevronUp, type LucideIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { UNKNOWN } from '../../core/kit/Figures';
import styles from './emergency.module.css';

interface CollapsibleSectionProps {
  icon: LucideIcon;
  title: string;
  isOpen: boolean;
  onToggle: () => void;
  children: ReactNode;
}

/** A section of the emergency navigation panel that opens and closes with a press on its title. */
export function CollapsibleSection({
  icon: Icon,
  title,
  isOpen,
  onToggle,
  children,
}: CollapsibleSectionProps) {
  const Chevron = isOpen ? ChevronUp : ChevronDown;
  return (
    <section className={styles.section} aria-label={title}>
      <button type="button" className={styles.sectionHead} aria-expanded={isOpen} onClick={onToggle}>
        <Icon size={16} aria-hidden />
        <span>{title}</span>
        <Chevron size={16} aria-hidden />
      </button>
      {isOpen && <div className={styles.sectionBody}>{children}</div>}
    </section>
  );
}

interface ResultRowProps {
  label: string;
  /** Null while unknown. A text is shown as it is. */
  value: number | string | null;
  unit?: string;
  decimals?: number;
}

/** A line with a computed value. */
export function ResultRow({ label, value, unit, decimals = 1 }: ResultRowProps) {
  const text = typeof value === 'number' ? formatNumber(value, decimals) : value;
  return (
    <div className={styles.result}>
      <span>{label}</span>
      <b>{text === null ? <span className={styles.soft}>{UNKNOWN}</span> : `${text}${unit ?? ''}`}</b>
    </div>
  );
}

interface NumberInputRowProps {
  label: string;
  /** Null is an empty field. */
  value: number | null;
  unit: string;
  min: number;
  max: number;
  step?: number;
  onChange: (value: number | null) => void;
}

function toNumber(typed: number | string): number | null {
  const number = typed === '' ? Number.NaN : Number(typed);
  return Number.isFinite(number) ? number : null;
}

/** A field for a number. The limits apply only to its arrows: numbers beyond them can be typed. */
export function NumberInputRow({ label, value, unit, min, max, step = 0.1, onChange }: NumberInputRowProps) {
  /** The text as typed, because "7." and "-" aren't numbers yet. */
  const [typed, setTyped] = useState<number | string>('');
  return (
    <NumberInput
      classNames={{ root: styles.field, label: styles.fieldLabel }}
      label={label}
      rightSection={<span className={styles.soft}>{unit}</span>}
      rightSectionPointerEvents="none"
      allowedDecimalSeparators={['.', ',']}
      clampBehavior="none"
      min={min}
      max={max}
      step={step}
      value={toNumber(typed) === value ? typed : (value ?? '')}
      onChange={(changed) => {
        setTyped(changed);
        onChange(toNumber(changed));
      }}
    />
  );
}
