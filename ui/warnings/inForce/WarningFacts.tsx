import { formatLatLng } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { service } from '../../core/net/services';
import { FactRows } from '../../harbours/card/FactRows';
import { WARNING_SOURCES } from '../sources/navWarningSources';
import styles from '../warnings.module.css';
import { nav } from '../warningsTexts';
import type { NavWarning, NavWarningSource } from './navWarning';

/** "UKHO" */
export function sourceName(id: NavWarningSource): string {
  const source = WARNING_SOURCES.find((one) => one.id === id);
  return (source && service(source.service).name) ?? id;
}

/** All that is known of a warning, below its title. */
export function WarningFacts({ warning }: { warning: NavWarning }) {
  const t = useText();
  const { source, messageNumber, title, dateIssued, dateExpires, description, places, areas } = warning;
  const positions = [...areas.flat(), ...places];
  const [only] = positions;
  return (
    <>
      <FactRows
        rows={[
          [nav.source, sourceName(source)],
          [nav.number, messageNumber !== title && messageNumber],
          [nav.issued, dateIssued],
          [nav.expires, dateExpires],
          [
            nav.position,
            only &&
              (positions.length === 1
                ? formatLatLng(only.lat, only.lng, 3)
                : t(nav.positions, { count: positions.length })),
          ],
        ]}
      />
      <pre className={styles.text}>{description || t(nav.noText)}</pre>
    </>
  );
}
