import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Row } from '../core/kit/lists';
import { boxText } from './boxText';
import { useForecastView } from './chart/useForecastView';
import { gribStepValidTimeMs } from './grib/decode/gribFile';
import { useGribFolderWatch } from './grib/files/useGribFolderWatch';
import { useGribJob } from './grib/files/useGribJob';
import { useGribStack } from './grib/files/useGribStack';
import { GribFileImportButton, GribFolderWatch } from './grib/GribImportSection';
import { GribJobStatus } from './grib/GribJobStatus';
import { GribProblems } from './grib/GribProblems';
import { GribSources } from './grib/GribSources';
import { GribStackList } from './grib/GribStackList';
import { OtherGribFiles } from './grib/OtherGribFiles';
import { weather } from './texts';
import { useRouteArea } from './useRouteArea';
import styles from './weather.module.css';

/** Scrolls to the progress of a download or import: the button that started it can lie far below. */
const bringIntoSight = (job: HTMLElement | null) => job?.scrollIntoView({ block: 'nearest' });

/** Section of the forecast panel: the GRIB file in use, or the ways to get one. */
export function GribSection() {
  const hasFile = useGribStack((s) => s.gribFile !== null);
  const phase = useGribJob((s) => s.job.phase);
  return (
    <div className={styles.rows}>
      {phase !== 'idle' && (
        <div key={phase} ref={bringIntoSight}>
          <GribJobStatus />
        </div>
      )}
      {hasFile && <FileInUse />}
      <OtherGribFiles />
      {!hasFile && <NoFile />}
    </div>
  );
}

/**
 * Ways to get a file: for the chosen area or, if there is none, for the sea around the active route. An area along the route is
 * that of the route as it is now, not as it was when its forecast was fetched.
 */
function NoFile() {
  const routeArea = useRouteArea();
  const chosenArea = useForecastView((s) => (s.areaSource === 'route' ? null : s.area));
  const bounds = chosenArea ?? routeArea;
  return (
    <>
      {bounds && <span className={kit.soft}>{boxText(bounds)}</span>}
      <GribSources bounds={bounds} />
    </>
  );
}

function FileInUse() {
  const t = useText();
  const { gribFile, stack, removeGribs } = useGribStack();
  const isWatching = useGribFolderWatch((s) => s.folderName !== null);
  if (!gribFile) return null;
  const times = new Set(gribFile.timeSteps.map(gribStepValidTimeMs)); // an ensemble has a step for each member
  const parameterNames = gribFile.parameters.filter((name) => name !== 'unknown');
  return (
    <>
      <Row actions={<IconButton icon={X} label={t(weather.gribClear)} onClick={() => removeGribs(stack)} />}>
        {gribFile.filename}
      </Row>
      <GribProblems gribFile={gribFile} />
      <span className={kit.soft}>
        {t(weather.gribSteps, { count: times.size })} · {parameterNames.join(', ')}
      </span>
      <span className={kit.soft}>{t(weather.sourceGrib)}</span>
      <div className={styles.choices}>
        <GribFileImportButton />
        <GribFileImportButton isMerged />
      </div>
      {isWatching && <GribFolderWatch />}
      <GribStackList />
    </>
  );
}
