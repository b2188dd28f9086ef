/*
 * Lists a country's ports of entry with their positions, shortened at first if there are many. The
 * chosen port comes from the `useOpenCountry` store, so a port opened on the chart is marked here
 * too. A press on a row calls `flyToPort`, while the plus button adds the port to the route.
 */
import { Button } from '@mantine/core';
import { Anchor, Plus } from 'lucide-react';
import { useState } from 'react';
import { formatDegMin } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Row, RowButton } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { addPortToRoute } from './addPortToRoute';
import styles from './countries.module.css';
import { lists, page as texts } from './countryTexts';
import { type CountryGuide, portName } from './destinations';
import { flyToPort, useOpenCountry } from './useOpenCountry';

/** Number of ports that a long list shows at first, so that the formalities below it stay in sight. */
const FIRST_SHOWN = 6;

/** The list of a country's ports of entry. A press on one shows it on the chart. */
export function PortsOfEntry({ country }: { country: CountryGuide }) {
  const t = useText();
  const language = useContentLanguage();
  const chosenPort = useOpenCountry((s) => s.port);
  const [isAllShown, setAllShown] = useState(false);
  const { portsOfEntry } = country;
  // The margin of 2 avoids a button that would reveal just one or two ports: eight ports are shown
  // in full, nine are cut to six.
  const isLong = portsOfEntry.length > FIRST_SHOWN + 2 && !isAllShown;
  // The chosen port stays in the shortened list wherever it stands. If the tenth of twelve is
  // chosen, the rows are the first six and the tenth. Until a port is chosen, the comparison is
  // with `undefined` and matches none.
  const shownPorts = isLong
    ? portsOfEntry.filter(({ name }, i) => i < FIRST_SHOWN || name === chosenPort?.name)
    : portsOfEntry;
  // `||` rather than `??`, so that a count of 0 is replaced by the text for no ports.
  return (
    <Section title={t(texts.portsOfEntry)} note={portsOfEntry.length || t(lists.noPorts)}>
      {portsOfEntry.length > 0 && (
        <div className={styles.text}>
          <p className={kit.note}>
            {t(texts.asFarAsKnown)} {t(texts.positions)}
          </p>
        </div>
      )}
      {shownPorts.map((port) => {
        const { lat, lng } = port;
        // For display alone. The row's key and the comparison with the chosen port use
        // `port.name`, which doesn't change with the language and must be unique within the
        // country.
        const name = portName(country, port, language);
        return (
          <Row
            key={port.name}
            chosen={port.name === chosenPort?.name}
            actions={
              <IconButton
                icon={Plus}
                label={t(texts.addToRoute, { name })}
                onClick={() => addPortToRoute(country, port)}
              />
            }
          >
            <RowButton onClick={() => flyToPort(port)}>
              <Anchor size={16} aria-hidden />
              {name}
              <span className={kit.note}>
                {formatDegMin(lat, true, language, 0)} {formatDegMin(lng, false, language, 0)}
              </span>
            </RowButton>
          </Row>
        );
      })}
      {isLong && (
        <Button variant="subtle" onClick={() => setAllShown(true)}>
          {t(texts.allPorts, { count: portsOfEntry.length })}
        </Button>
      )}
    </Section>
  );
}
