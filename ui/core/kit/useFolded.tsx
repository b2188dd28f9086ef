import { Button } from '@mantine/core';
import { type ReactNode, useState } from 'react';
import { useText } from '../i18n/texts';
import { folded } from './kitTexts';

/** Longer lists start folded: they would push the views below them out of sight. */
const MAX_ROWS = 10;

/** Shortens a long list to its most serious rows. Returns the rows to draw and the button that shows all of them. */
export function useFolded<Row>(
  rows: readonly Row[],
  /** Sorts the most serious row first. By default the rows are in that order already. */
  compare: (a: Row, b: Row) => number = () => 0,
  maxRows = MAX_ROWS,
  foldedRows = 1,
): { rows: readonly Row[]; button: ReactNode } {
  const t = useText();
  const [isOpen, setIsOpen] = useState(false);
  if (rows.length <= maxRows) return { rows, button: null };
  const button = (
    <Button size="xs" my={8} aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
      {t(isOpen ? folded.fold : folded.showAll, { count: rows.length })}
    </Button>
  );
  return { rows: isOpen ? rows : rows.toSorted(compare).slice(0, foldedRows), button };
}
