/*
 * Turns one warning into labelled rows above its full text. The warning arrives complete as a
 * prop, and the name lookup is shared with the rows of the list, so both show a source under the
 * same name.
 */
import { formatLatLng } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { service } from '../../core/net/services';
import { FactRows } from '../../harbours/card/FactRows';
import { WARNING_SOURCES } from '../sources/navWarningSources';
import styles from '../warnings.module.css';
import { nav } from '../warningsTexts';
import type { NavWarning, NavWarningSource } from './navWarning';

/** The name of a source's service, such as "UKHO". */
export function sourceName(id: NavWarningSource): string {
  const source = WARNING_SOURCES.find((candidate) => candidate.id === id);
  // An id without an entry in the table is shown as it is.
  return (source && service(source.service).name) ?? id;
}

/** A warning's details: source, number, dates, positions and text. Shown in the list and in the chart's popup. */
export function WarningFacts({ warning }: { warning: NavWarning }) {
  const t = useText();
  const { source, messageNumber, title, dateIssued, dateExpires, description, places, areas } = warning;
  // Corners count as positions too: an area with four corners and a single place give a count of
  // 5, while a lone place is written as coordinates.
  const positions = [...areas.flat(), ...places];
  // Undefined without positions, so the position row then gets no value instead of a count of 0.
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
