import type { ReactNode } from 'react';
import styles from './browser.module.css';
import { Card } from './lists';

interface BrowsedCardProps {
  /** The `rowPx` of the `Browser`. */
  heightPx: number;
  onOpen: () => void;
  /** The title, then each further line in an element of its own. */
  children: ReactNode;
}

/** A row of a `Browser`: a card that opens a page. Lines that are too long are cut off. */
export const BrowsedCard = ({ heightPx, onOpen, children }: BrowsedCardProps) => (
  <div className={styles.browsedCard} style={{ height: heightPx }}>
    <Card onChoose={onOpen}>{children}</Card>
  </div>
);
