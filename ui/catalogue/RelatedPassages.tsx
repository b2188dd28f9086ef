/*
 * Lists, as buttons, the passages related to the country whose page is open. The outer component
 * turns the id from the store into a country guide, and the inner one asks relatedRoutes for that
 * guide's passages and holds whether the list is expanded. A click only passes the passage's id to
 * selectCatalogRoute.
 */
import { Button } from '@mantine/core';
import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { isInSeason } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { useMonth } from '../core/session/useMonth';
import { type CountryGuide, DESTINATIONS } from '../countries/destinations';
import { useOpenCountry } from '../countries/useOpenCountry';
import styles from './catalogue.module.css';
import { catalogue, passagePage as texts } from './catalogueTexts';
import { routeName } from './names';
import { relatedRoutes } from './relatedRoutes';
import { selectCatalogRoute } from './selectCatalogRoute';

const SHOWN_AT_FIRST = 10;

/** On a country's page: buttons for the passages that begin or end there. */
export function RelatedPassages() {
  const id = useOpenCountry((s) => s.id);
  const country = DESTINATIONS.find((destination) => destination.id === id);
  // If no guide matches the id, find gives undefined and nothing is drawn. The key makes React
  // build a new component for another country, so an expanded list does not stay expanded there.
  return country && <CountryPassages key={id} country={country} />;
}

/** The buttons. A warning sign marks the passages with tropical storms in the month whose climate is shown. */
function CountryPassages({ country }: { country: CountryGuide }) {
  const t = useText();
  const month = useMonth((s) => s.month);
  const [isAllShown, setAllShown] = useState(false);
  const routes = relatedRoutes(country);
  // With 14 related passages, 10 are shown and the last button offers 14 - 10 = 4 more. With 10 or
  // fewer, slice returns them all and that button is left out.
  const shownRoutes = isAllShown ? routes : routes.slice(0, SHOWN_AT_FIRST);
  if (routes.length === 0) return null;
  return (
    <Section title={t(texts.related)} note={routes.length}>
      <div className={styles.chips}>
        {shownRoutes.map((route) => (
          <Button
            key={route.id}
            size="compact-md"
            leftSection={
              isInSeason(route.tropicalStorms ?? [], month) && (
                <TriangleAlert size={14} color="var(--danger)" aria-label={t(catalogue.stormSeason)} />
              )
            }
            onClick={() => selectCatalogRoute(route.id)}
          >
            {routeName(route, t)}
          </Button>
        ))}
        {shownRoutes.length < routes.length && (
          <Button size="compact-md" variant="subtle" onClick={() => setAllShown(true)}>
            {t(texts.more, { count: routes.length - shownRoutes.length })}
          </Button>
        )}
      </div>
    </Section>
  );
}
