import { Button } from '@mantine/core';
import { type ReactNode, useState } from 'react';
import { useText } from '../i18n/texts';
import { folded } from './kitTexts';

/** A longer list would push what stands below it out of reach. */
const MOST_ROWS = 10;

/** The rows of a list to draw, and the button below them. A long list begins folded, with its worst row alone in sight. */
export function useFolded<Row>(
  rows: readonly Row[],
  /** Negative when the first of two rows is worse. By default they stand in that order already. */
  compare: (a: Row, b: Row) => number = () => 0,
  mostRows = MOST_ROWS,
): { rows: readonly Row[]; button: ReactNode } {
  const t = useText();
  const [isOpen, setIsOpen] = useState(false);
  if (rows.length <= mostRows) return { rows, button: null };
  const button = (
    <Button size="xs" my={8} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
      {t(isOpen ? folded.fold : folded.showAll, { count: rows.length })}
    </Button>
  );
  return { rows: isOpen ? rows : rows.toSorted(compare).slice(0, 1), button };
}
