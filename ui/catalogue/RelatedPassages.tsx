import { Button } from '@mantine/core';
import { useState } from 'react';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import type { CountryGuide } from '../countries/destinations';
import styles from './catalogue.module.css';
import { passagePage as texts } from './catalogueTexts';
import { selectCatalogRoute } from './choose';
import { routeName } from './names';
import { relatedRoutes } from './relatedRoutes';

const FIRST_SHOWN = 10;

/** A country's passages, on its page. */
export function RelatedPassages({ country }: { country: CountryGuide }) {
  const t = useText();
  const [isAllShown, setAllShown] = useState(false);
  const routes = relatedRoutes(country);
  const shown = isAllShown ? routes : routes.slice(0, FIRST_SHOWN);
  if (routes.length === 0) return null;
  return (
    <Section title={t(texts.related)} note={routes.length}>
      <div className={styles.chips}>
        {shown.map((route) => (
          <Button key={route.id} size="compact-md" onClick={() => selectCatalogRoute(route.id)}>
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
