import { Button, Progress } from '@mantine/core';
import { Clock, type LucideIcon, WifiOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { useText } from '../i18n/texts';
import styles from './kit.module.css';
import { Chip, Notice } from './signals';
import { common } from './texts';

/** Where something will stand that is still on its way. */
export const WaitingLines = ({ lines = 3 }: { lines?: number }) =>
  Array.from({ length: lines }, (_, i) => (
    <div key={i} className={styles.waitingLine} style={{ width: `${92 - 14 * i}%` }} />
  ));

/** The same for what mostly comes at once. */
export const WaitingSoon = () => (
  <div className={styles.late}>
    <WaitingLines />
  </div>
);

/** No answer yet: says what is being fetched, and where it will stand. */
export function Waiting({ children, lines = 3 }: { children: ReactNode; lines?: number }) {
  return (
    <div role="status">
      <div className={styles.soft}>{children}</div>
      <WaitingLines lines={lines} />
    </div>
  );
}

/** A new answer is on its way; the old one stays below. */
export function Busy({
  percent,
  onCancel,
  label,
}: {
  percent: number;
  onCancel?: () => void;
  label: string;
}) {
  const t = useText();
  return (
    <div className={styles.row} style={{ padding: 0 }}>
      <Progress style={{ flex: 1 }} value={percent} color="blue" size={6} aria-label={label} />
      <span>{Math.round(percent)}%</span>
      {onCancel && (
        <Button size="xs" onClick={onCancel}>
          {t(common.cancel)}
        </Button>
      )}
    </div>
  );
}

/** Nothing there, or not set up: the fact, and the next step. */
export function Empty({
  icon: Icon,
  action,
  children,
}: {
  icon?: LucideIcon;
  action?: ReactNode;
  children: ReactNode;
}) {
  return (
    <div className={styles.empty}>
      {Icon && <Icon size={20} aria-hidden />}
      <div>{children}</div>
      {action}
    </div>
  );
}

/** It went wrong: what, why, and how old the last answer is. That there is no network is no alarm at sea. */
export function Failed({
  title,
  isOffline,
  onRetry,
  children,
}: {
  title: ReactNode;
  /** Only because nothing outside can be reached. */
  isOffline?: boolean;
  onRetry?: () => void;
  children?: ReactNode;
}) {
  const t = useText();
  return (
    <Notice signal={isOffline ? 'info' : 'danger'} icon={isOffline ? WifiOff : undefined} title={title}>
      {children}
      {onRetry && (
        <div style={{ marginTop: 8 }}>
          <Button size="xs" onClick={onRetry}>
            {t(common.tryAgain)}
          </Button>
        </div>
      )}
    </Notice>
  );
}

/** Stands beside the title of data that is no longer new. */
export function Age({ children }: { children: ReactNode }) {
  return (
    <Chip signal="warn">
      <Clock size={12} aria-hidden /> {children}
    </Chip>
  );
}
