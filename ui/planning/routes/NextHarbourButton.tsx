/*
 * A button without props or state of its own, so the hint for the next step and the waypoint list
 * can both show it unchanged.
 */
import { Button } from '@mantine/core';
import { Search } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { findNextHarbour } from './findNextHarbour';
import { nextStep as texts } from './nextStepTexts';

/** Asks for the active route's next harbour. */
export function NextHarbourButton() {
  const t = useText();
  return (
    <Button leftSection={<Search size={16} aria-hidden />} onClick={findNextHarbour}>
      {t(texts.findNextHarbour)}
    </Button>
  );
}
