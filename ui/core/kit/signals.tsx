import {
  Circle,
  CircleCheck,
  Info,
  LoaderCircle,
  type LucideIcon,
  OctagonAlert,
  OctagonX,
  TriangleAlert,
} from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import styles from './kit.module.css';
import { Tooltip } from './Tooltip';

export type Signal = 'info' | 'good' | 'warn' | 'danger';

/** The colour token of each signal in theme.css. */
const token: Record<Signal, string> = {
  info: 'accent',
  good: 'good',
  warn: 'warn',
  danger: 'danger',
};
export const signalIcon: Record<Signal, LucideIcon> = {
  info: Info,
  good: CircleCheck,
  warn: TriangleAlert,
  danger: OctagonAlert,
};

interface NoticeProps {
  signal: Signal;
  title?: ReactNode;
  icon?: LucideIcon;
  /** At most one button. */
  action?: ReactNode;
  /** Fills the width of the panel or window, without rounded corners. */
  strip?: boolean;
  children?: ReactNode;
}

/** A coloured message in a panel or across the window. */
export function Notice({ signal, title, icon, action, strip, children }: NoticeProps) {
  const Icon = icon ?? signalIcon[signal];
  const colours = {
    '--notice': `var(--${token[signal]})`,
    '--notice-tint': `var(--${token[signal]}-tint)`,
  };
  return (
    <div
      className={`${styles.notice} ${strip ? styles.strip : ''}`}
      style={colours as CSSProperties}
      role={signal === 'danger' ? 'alert' : 'status'}
    >
      <Icon size={16} aria-hidden />
      <div className={styles.noticeText}>
        {title && <div className={styles.noticeTitle}>{title}</div>}
        {children}
      </div>
      {action}
    </div>
  );
}

export type Condition = 'connected' | 'starting' | 'warning' | 'failed' | 'off';

const marks: Record<Condition, { icon: LucideIcon; colour: string; filled?: boolean }> = {
  connected: { icon: Circle, colour: 'good', filled: true },
  starting: { icon: LoaderCircle, colour: 'accent' },
  warning: { icon: TriangleAlert, colour: 'warn', filled: true },
  failed: { icon: OctagonX, colour: 'danger', filled: true },
  off: { icon: Circle, colour: 'soft' },
};

/** Shows whether something works. Each condition has its own shape, so that it is recognised without colour. */
export function StateMark({ condition, children }: { condition: Condition; children?: ReactNode }) {
  const { icon: Icon, colour, filled } = marks[condition];
  const paint = `var(--${colour})`;
  return (
    <span className={styles.mark}>
      <Icon size={10} strokeWidth={3} color={paint} fill={filled ? paint : 'none'} aria-hidden />
      {children}
    </span>
  );
}

/** A short label, such as a count or an age. */
export function Chip({ signal, children }: { signal?: Signal; children: ReactNode }) {
  const Icon = signal && signalIcon[signal];
  const colours = signal
    ? { '--chip': `var(--${token[signal]})`, '--chip-tint': `var(--${token[signal]}-tint)` }
    : undefined;
  return (
    <span className={styles.chip} style={colours as CSSProperties}>
      {Icon && <Icon size={12} aria-hidden />}
      {children}
    </span>
  );
}

/** A small toggle button: one of several choices, or something that is on or off. */
export function ChoiceChip({
  chosen,
  onChoose,
  disabled,
  tooltip,
  children,
}: {
  chosen: boolean;
  onChoose: () => void;
  disabled?: boolean;
  tooltip?: string | undefined;
  children: ReactNode;
}) {
  return (
    <Tooltip content={tooltip}>
      <button
        type="button"
        className={styles.chip}
        aria-pressed={chosen}
        disabled={disabled}
        onClick={onChoose}
      >
        {children}
      </button>
    </Tooltip>
  );
}
