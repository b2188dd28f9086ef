/*
 * Describes the wind climate at a port's position for the month chosen in the session. The
 * climatology comes from a shared store that the effect asks to fill; until it is there, the
 * section is left out. A position without climate data still gets the section, with a text that
 * says so.
 */
import { useEffect } from 'react';
import { useContentLanguage } from '../core/i18n/language';
import { MONTHS } from '../core/i18n/months';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { useMonth } from '../core/session/useMonth';
import { climateAt } from '../geo/climate/climatology';
import { ensureClimatologyLoaded, useClimatology } from '../geo/climate/useClimatology';
import { describeWindRegime } from '../geo/climate/windRegime';
import { page as texts } from './countryTexts';
import { type CountryGuide, type PortOfEntry, portName } from './destinations';

/** Climate off the chosen port, in the month that the top bar shows. */
export function ClimateOffPort({ country, port }: { country: CountryGuide; port: PortOfEntry }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const climatology = useClimatology((s) => s.climatology);
  useEffect(() => void ensureClimatologyLoaded(), []);
  if (!climatology) return null;
  const climate = climateAt(climatology, port.lat, port.lng, month);
  // `month` counts from 1 and `MONTHS` from 0, so month 7 reads index 6.
  const title = t(texts.climate, {
    month: t(MONTHS[month - 1] ?? ['', '']),
    port: portName(country, port, language),
  });
  return (
    <Section title={title}>{climate ? describeWindRegime(climate, language) : t(texts.noClimate)}</Section>
  );
}
