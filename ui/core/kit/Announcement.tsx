import styles from './kit.module.css';

/**
 * A text for screen readers only, such as the result of an action. Render it empty from the start: only a change of its
 * text is read out.
 */
export const Announcement = ({ children, isUrgent }: { children: string; isUrgent?: boolean }) => (
  <span role="status" aria-live={isUrgent ? 'assertive' : undefined} className={styles.visuallyHidden}>
    {children}
  </span>
);
