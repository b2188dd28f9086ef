import type { LatLng } from '../../../common/sphere';
import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { type IsochroneResult, isOfClimate, isResultOf } from '../isochroneResult';
import { Doubts } from '../panel/Doubts';
import { useChanges } from '../panel/useChanges';
import styles from '../routing.module.css';
import { departures as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import { DeparturesTable } from './DeparturesTable';
import { sailedDepartures } from './judgedDeparture';
import { useDeparturesNow } from './useDeparturesNow';

interface DepartureWindowsProps {
  result: IsochroneResult;
  waypoints: readonly LatLng[];
}

/** The next departures beside that of the routed passage. */
export function DepartureWindows({ result, waypoints }: DepartureWindowsProps) {
  const t = useText();
  const isSearching = useIsochroneRouting((s) => s.status === 'computing');
  const { windowsParetoIndex, windowsTotal, selectedParetoIndex, notices = [] } = result;
  const changes = useChanges({ made: result.made, isOfRoute: isResultOf(result, waypoints) });
  const isOfRoute = changes.length === 0;
  const windows = useDeparturesNow({ ...result, windows: sailedDepartures(result), isChanged: !isOfRoute });
  const ofWeather = notices.filter(({ text }) => ['oldForecast', 'oldFile', 'noGusts'].includes(text));
  return (
    <div className={styles.stack}>
      <Doubts computedAt={result.computedAt} changes={changes} notices={ofWeather} />
      {windowsParetoIndex !== selectedParetoIndex && <Notice signal="warn">{t(texts.formerRoute)}</Notice>}
      <DeparturesTable
        windows={windows}
        isSearching={isSearching}
        total={windowsTotal}
        isOfRoute={isOfRoute}
        objective={result.config.objective}
        isClimate={isOfClimate(result)}
      />
      {isOfRoute && <Explanation part="windows" result={result} />}
    </div>
  );
}
