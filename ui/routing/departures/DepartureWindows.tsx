import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import type { IsochroneResult } from '../isochroneResult';
import styles from '../routing.module.css';
import { departures as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import { DeparturesTable } from './DeparturesTable';

/** The next departures beside that of the routed passage. */
export function DepartureWindows({ result }: { result: IsochroneResult }) {
  const t = useText();
  const isSearching = useIsochroneRouting((s) => s.status === 'computing');
  const { departureWindows = [], windowsParetoIndex, selectedParetoIndex, notices = [] } = result;
  return (
    <div className={styles.stack}>
      {windowsParetoIndex !== selectedParetoIndex && <Notice signal="warn">{t(texts.formerRoute)}</Notice>}
      <DeparturesTable
        windows={departureWindows}
        isSearching={isSearching}
        isClimate={notices.some(({ text }) => text === 'climate')}
      />
      <Explanation part="windows" result={result} />
    </div>
  );
}
