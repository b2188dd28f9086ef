import styles from './kit.module.css';

/**
 * Tells a screen reader how something ended, whatever is shown. It must stand there, empty, before there is anything to
 * say: only a change of its text is read out.
 */
export const Announcement = ({ children, isUrgent }: { children: string; isUrgent?: boolean }) => (
  <span role="status" aria-live={isUrgent ? 'assertive' : undefined} className={styles.heardOnly}>
    {children}
  </span>
);
