import { Button } from '@mantine/core';
import { useText } from '../../../core/i18n/texts';
import { aiPolars as texts } from '../polarTexts';
import { usePolarSelection } from '../usePolarSelection';

/** Button that selects the polar learned from the boat's logbook; nothing if it is selected or doesn't exist. */
export function SelectLearnedPolar() {
  const t = useText();
  const { learnedIndex, selectedIndex, selectPolar } = usePolarSelection();
  if (learnedIndex < 0 || learnedIndex === selectedIndex) return null;
  return (
    <Button size="xs" onClick={() => selectPolar(learnedIndex)}>
      {t(texts.use)}
    </Button>
  );
}
