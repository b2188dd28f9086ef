import { Button } from '@mantine/core';
import { Clock, type LucideIcon, WifiOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { useText } from '../i18n/texts';
import styles from './kit.module.css';
import { Chip, Notice } from './signals';
import { common } from './texts';

/** Skeleton lines for content that is still loading. */
export const WaitingLines = ({ lines = 3 }: { lines?: number }) =>
  Array.from({ length: lines }, (_, i) => (
    <div key={i} className={styles.waitingLine} style={{ width: `${92 - 14 * i}%` }} />
  ));

/** Skeleton lines that appear after a delay: for content that usually needs no time to load. */
export const WaitingSoon = () => (
  <div className={styles.late}>
    <WaitingLines />
  </div>
);

/** Shows what is being loaded, above skeleton lines. */
export function Waiting({ children, lines = 3 }: { children: ReactNode; lines?: number }) {
  return (
    <div role="status">
      <div className={styles.soft}>{children}</div>
      <WaitingLines lines={lines} />
    </div>
  );
}

/** A notice that there is nothing to show, with a button for the next step if there is one. */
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

/** A notice of what failed and why, with a button that retries. */
export function Failed({
  title,
  isOffline,
  onRetry,
  children,
}: {
  title: ReactNode;
  /** The only reason is that there is no network: shown as information, not as a danger. */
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

/** The age of stale data, for a panel's title line. */
export function Age({ children }: { children: ReactNode }) {
  return (
    <Chip signal="warn">
      <Clock size={12} aria-hidden /> {children}
    </Chip>
  );
}
