import type { LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { type IsochroneResult, isResultOf } from '../isochroneResult';
import styles from '../routing.module.css';
import { isochrone, departures as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import { DeparturesTable } from './DeparturesTable';

interface DepartureWindowsProps {
  result: IsochroneResult;
  waypoints: readonly LatLng[];
}

/** The next departures beside that of the routed passage. */
export function DepartureWindows({ result, waypoints }: DepartureWindowsProps) {
  const t = useText();
  const isSearching = useIsochroneRouting((s) => s.status === 'computing');
  const { departureWindows = [], windowsParetoIndex, selectedParetoIndex, notices = [] } = result;
  return (
    <div className={styles.stack}>
      {!isResultOf(result, waypoints) && <Notice signal="warn">{t(isochrone.otherEnds)}</Notice>}
      {windowsParetoIndex !== selectedParetoIndex && <Notice signal="warn">{t(texts.formerRoute)}</Notice>}
      <DeparturesTable
        windows={departureWindows}
        isSearching={isSearching}
        isClimate={notices.some(({ text }) => text === 'climate' || text === 'gribLeftOutClim')}
      />
      <Explanation part="windows" result={result} />
    </div>
  );
}
