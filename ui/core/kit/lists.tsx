import type { ComponentProps, ReactNode } from 'react';
import styles from './kit.module.css';

/** One thing in a list; its actions stand at the right. */
export function Row({
  chosen,
  actions,
  children,
}: {
  chosen?: boolean;
  actions?: ReactNode;
  children: ReactNode;
}) {
  return (
    <div className={styles.row} data-chosen={chosen || undefined}>
      <div className={styles.rowMain}>{children}</div>
      {actions}
    </div>
  );
}

/** The part of a row that can be pressed, with all the room that its actions leave. */
export const RowButton = (props: ComponentProps<'button'>) => (
  <button type="button" className={styles.rowButton} {...props} />
);

/** Something to compare or choose. */
export function Card({
  name,
  chosen,
  onChoose,
  children,
}: {
  /** Tells its buttons from those of the other cards. */
  name?: string;
  chosen?: boolean;
  onChoose?: () => void;
  children: ReactNode;
}) {
  const marks = { className: styles.card, 'data-chosen': chosen || undefined };
  if (name)
    return (
      <section {...marks} aria-label={name}>
        {children}
      </section>
    );
  if (!onChoose) return <div {...marks}>{children}</div>;
  return (
    <button type="button" {...marks} aria-pressed={chosen} onClick={onChoose}>
      {children}
    </button>
  );
}
