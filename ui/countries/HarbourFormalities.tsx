/*
 * Links a harbour's card to the page of its country. `guideFor` matches the place to a country and
 * port; the button stores both as the open country and brings its tab to the front. Without a
 * match nothing is rendered.
 */
import { Button } from '@mantine/core';
import { Stamp } from 'lucide-react';
import type { CardPlace } from '../core/feature';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { showTab } from '../core/session/useSidebar';
import { inCards as texts } from './countryTexts';
import { countryName, guideFor } from './destinations';
import { COUNTRIES_TAB, openCountry } from './useOpenCountry';

/** In a harbour's card: the button to its country's formalities, and whether yachts clear in at this harbour. */
export function HarbourFormalities({ place }: { place: CardPlace }) {
  const t = useText();
  const language = useContentLanguage();
  // A place without a country code skips the lookup and ends in the same `null` as a country
  // without a guide.
  const guide = place.country ? guideFor(place.country, place) : null;
  if (!guide) return null;
  const { country, port, isPortOfEntry } = guide;
  const open = () => {
    openCountry(country.id, port);
    showTab(COUNTRIES_TAB);
  };
  // An anchorage keeps the button but not the port-of-entry note, even if `isPortOfEntry` is true.
  return (
    <>
      <Button leftSection={<Stamp size={16} aria-hidden />} onClick={open}>
        {t(texts.formalities, { country: countryName(country, language) })}
      </Button>
      {isPortOfEntry && place.kind !== 'anchorage' && <div className={kit.note}>{t(texts.portOfEntry)}</div>}
    </>
  );
}
