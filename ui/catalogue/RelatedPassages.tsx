import { Button } from '@mantine/core';
import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { isInSeason } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { useMonth } from '../core/session/useMonth';
import { type CountryGuide, DESTINATIONS } from '../countries/destinations';
import { useDestination } from '../countries/useDestination';
import styles from './catalogue.module.css';
import { catalogue, passagePage as texts } from './catalogueTexts';
import { selectCatalogRoute } from './choose';
import { routeName } from './names';
import { relatedRoutes } from './relatedRoutes';

const FIRST_SHOWN = 10;

/** The passages of the country whose page is open. */
export function RelatedPassages() {
  const id = useDestination((s) => s.id);
  const country = DESTINATIONS.find((destination) => destination.id === id);
  return country && <PassagesOf key={id} country={country} />;
}

/** Those with tropical storms in the month shown have a sign. */
function PassagesOf({ country }: { country: CountryGuide }) {
  const t = useText();
  const month = useMonth((s) => s.month);
  const [isAllShown, setAllShown] = useState(false);
  const routes = relatedRoutes(country);
  const shown = isAllShown ? routes : routes.slice(0, FIRST_SHOWN);
  if (routes.length === 0) return null;
  return (
    <Section title={t(texts.related)} note={routes.length}>
      <div className={styles.chips}>
        {shown.map((route) => (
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
        {shown.length < routes.length && (
          <Button size="compact-md" variant="subtle" onClick={() => setAllShown(true)}>
            {t(texts.more, { count: routes.length - shown.length })}
          </Button>
        )}
      </div>
    </Section>
  );
}
