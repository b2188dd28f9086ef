import { useText } from '../../core/i18n/texts';
import { Notice } from '../../core/kit/signals';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useGribStack } from '../../weather/grib/files/useGribStack';
import { type IsochroneResult, isOfClimate } from '../isochroneResult';
import { ResultWarnings } from '../panel/ResultWarnings';
import { leaveThen } from '../panel/takeOverPassage';
import { useIsUnderWay } from '../passage/useWayAhead';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import styles from '../routing.module.css';
import { isochrone, departures as texts } from '../texts';
import { useIsochroneRouting } from '../useIsochroneRouting';
import { Explanation } from '../words/Explanation';
import { DeparturesTable } from './DeparturesTable';
import { useDeparturesNow } from './useDeparturesNow';

/** The tab with the departures that the last routing run has computed. */
export function DepartureWindows({ result }: { result: IsochroneResult }) {
  const t = useText();
  const { windowsParetoIndex, windowsTotal, selectedParetoIndex, notices = [] } = result;
  const departures = useDeparturesNow();
  const isUpToDate = departures.runChanges.length === 0;
  const isUnderWay = useIsUnderWay();
  const polar = usePolarSelection(activePolar);
  const gribFile = useGribStack((s) => s.gribFile);
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  if (isUnderWay) return <Notice signal="info">{t(isochrone.underWay)}</Notice>;
  const weatherNotices = notices.filter(({ text }) => ['oldForecast', 'oldFile', 'noGusts'].includes(text));
  return (
    <div className={styles.stack}>
      <ResultWarnings
        computedAt={result.computedAt}
        changes={departures.runChanges}
        notices={weatherNotices}
      />
      {windowsParetoIndex !== selectedParetoIndex && <Notice signal="warn">{t(texts.formerRoute)}</Notice>}
      <DeparturesTable
        windows={departures.ofRun}
        departures={departures}
        computedCount={result.departureWindows?.length ?? 0}
        requestedCount={windowsTotal}
        changes={departures.runChanges}
        isClimate={isOfClimate(result)}
        onLeave={(window) => void leaveThen(window, result, t)}
        onAgain={
          polar && waypoints
            ? (departureMs) => {
                useUserRoutes.getState().planPassage({ departureMs });
                void useIsochroneRouting.getState().compute(waypoints, polar, gribFile);
              }
            : undefined
        }
      />
      {isUpToDate && <Explanation part="windows" result={result} />}
    </div>
  );
}
