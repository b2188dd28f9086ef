import styles from './distress.module.css';
import { useVhfDsc } from './useVhfDsc';

/** The bar that fills the distress button while it is held. */
export function HoldBar() {
  const hold = useVhfDsc((s) => s.hold);
  return hold !== null && <span className={styles.bar} style={{ width: `${100 * hold}%` }} />;
}
