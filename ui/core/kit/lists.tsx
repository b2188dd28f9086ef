import type { ComponentProps, ReactNode } from 'react';
import styles from './kit.module.css';

/** One row of a list, with its buttons at the right. */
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

/** The part of a row that can be pressed. It fills the room beside the row's buttons. */
export const RowButton = (props: ComponentProps<'button'>) => (
  <button type="button" className={styles.rowButton} {...props} />
);

/** A box for one of several things to compare. With `onChoose` it is a button. */
export function Card({
  name,
  chosen,
  onChoose,
  children,
}: {
  /** Accessible name of a card that contains buttons. It distinguishes them from the buttons of other cards. */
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
