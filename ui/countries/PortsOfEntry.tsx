import { Anchor, Plus } from 'lucide-react';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { Row, RowButton } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { formatDegMin } from '../harbours/pilot/seaSeekPoi';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import styles from './countries.module.css';
import { lists, page as texts } from './countryTexts';
import type { CountryGuide, PortOfEntry } from './destinations';
import { flyToPort, useDestination } from './useDestination';

export const addPortToRoute = (country: CountryGuide, { name, lat, lng }: PortOfEntry) =>
  useUserRoutes
    .getState()
    .addSeaSeekWaypoint({ id: `${country.id}-${name}`, name, lat, lng, isApproximate: true });

export function PortsOfEntry({ country }: { country: CountryGuide }) {
  const t = useText();
  const language = useContentLanguage();
  const chosen = useDestination((s) => s.port);
  const { portsOfEntry } = country;
  return (
    <Section title={t(texts.portsOfEntry)} note={portsOfEntry.length || t(lists.noPorts)}>
      {portsOfEntry.length > 0 && (
        <p className={styles.soft}>
          {t(texts.asFarAsKnown)} {t(texts.positions)}
        </p>
      )}
      {portsOfEntry.map((port) => {
        const { name, lat, lng } = port;
        return (
          <Row
            key={name}
            chosen={name === chosen?.name}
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
              <span className={styles.soft}>
                {formatDegMin(lat, true, language, 0)} {formatDegMin(lng, false, language, 0)}
              </span>
            </RowButton>
          </Row>
        );
      })}
    </Section>
  );
}
