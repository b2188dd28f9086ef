/*
 * Draws diagrams of the wind, gusts and pressure of an ensemble at one waypoint of the active
 * route, followed by an analysis from the language model. The loaded GRIB file is tried first;
 * only if it gives no ensemble for the waypoint does the panel ask the service and offer the
 * choice of model and the refresh button. The chosen index and model are state of `EnsembleAt`,
 * and the rows of chips report changes back to it. Both sources deliver the same kind of forecast,
 * so they share `Meteograms`.
 */
import { RefreshCw } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import { formatAge } from '../../core/i18n/durations';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { IconButton } from '../../core/kit/IconButton';
import { Section } from '../../core/kit/Panel';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { ChoiceChip } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useApiUsage } from '../../core/net/ApiUsageMeter';
import { api } from '../../core/net/texts';
import { useRefreshable } from '../../core/net/useAnswer';
import { flyTo } from '../../core/session/useFlyTo';
import type { UserWaypoint } from '../../planning/routes/userRoute';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { ChoiceRow } from '../ChoiceRow';
import { type GribFile, gribMadeAtMs } from '../grib/decode/gribFile';
import { useGribStack } from '../grib/files/useGribStack';
import { useAge } from '../useAge';
import { EnsembleMeteogram } from './EnsembleMeteogram';
import styles from './ensemble.module.css';
import { ensembleBriefing } from './ensembleBriefing';
import {
  ENSEMBLE_MODELS,
  EnsembleAnswer,
  type EnsembleForecast,
  type EnsembleModel,
  ensembleFromGrib,
  ensemblePath,
  ensemblesIn,
} from './ensembleForecast';
import { ensemble as texts } from './texts';

/** Panel that shows how certain the forecast is at each waypoint, from the spread of an ensemble. */
export function EnsemblePanel() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  // `EnsembleAt` needs at least one waypoint: with an empty list its index would be -1 and reading
  // `lat` would throw. The check sits in this outer component so that the hooks of the inner one
  // can run unconditionally.
  return waypoints?.length ? <EnsembleAt waypoints={waypoints} /> : null;
}

/**
 * An empty name counts as missing too, so the first waypoint without a name is shown as "WP1".
 */
const nameOf = (waypoint: UserWaypoint, index: number) => waypoint.name || `WP${index + 1}`;

/** The ensemble at a place from the first file that covers it, with the time of that file's run. */
function newestEnsembleAt(files: readonly GribFile[], place: LatLng) {
  // The first file with a forecast for the place wins, so the order of `files` decides which run
  // is shown.
  for (const file of files) {
    const forecast = ensembleFromGrib(file, place);
    // If the steps come from several runs, the oldest counts, so the age on the panel doesn't make
    // the data look fresher than its oldest part. The list of steps can't be empty here, as
    // `ensemblesIn` only lets through files with at least two members.
    const madeAtMs = Math.min(...file.timeSteps.map((step) => gribMadeAtMs(file, step)));
    if (forecast) return { forecast, madeAtMs };
  }
  return null;
}

/** The ensemble of a GRIB file if it covers the waypoint, else that of the forecast service. */
function EnsembleAt({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const gribFile = useGribStack((s) => s.gribFile);
  // An index, not an id, so it may point past the end once waypoints are removed. Use `index`
  // below for reading.
  const [chosen, setChosen] = useState(0);
  const [model, setModel] = useState<EnsembleModel>(ENSEMBLE_MODELS[0]);
  // With `chosen` at 4 and a route cut to three waypoints, this gives 2, the last one. The state
  // itself stays at 4.
  const index = Math.min(chosen, waypoints.length - 1);
  const waypoint = waypoints[index] as UserWaypoint;
  const { lat, lng } = waypoint;
  const files = useMemo(() => ensemblesIn(gribFile), [gribFile]);
  // Depends on the two numbers instead of the waypoint object, so a new object at the same
  // position doesn't search the files again. The memo of `files` above serves the same end, as a
  // fresh array would defeat this one.
  const fromFile = useMemo(() => newestEnsembleAt(files, { lat, lng }), [files, lat, lng]);
  const fileAge = useAge(fromFile?.madeAtMs ?? null);
  // The path is null while a file supplies the ensemble. The branches below that test `answer`
  // don't test `fromFile` as well, so they count on a null path yielding no phase to show.
  // Otherwise a change of position or model changes the path.
  const { answer, refresh, isRefreshing } = useRefreshable(
    'openMeteoEnsemble',
    fromFile ? null : ensemblePath({ lat, lng }, model.id),
    EnsembleAnswer,
  );
  const place = { lat, lng, name: nameOf(waypoint, index) };
  return (
    <Section
      title={t(texts.title)}
      note={
        <span className={styles.usage}>
          <Usage />
          {!fromFile && (
            <IconButton icon={RefreshCw} label={t(texts.refresh)} disabled={isRefreshing} onClick={refresh} />
          )}
        </span>
      }
    >
      <div className={styles.stack}>
        <span className={styles.soft}>{t(texts.intro)}</span>
        <WaypointChoice waypoints={waypoints} chosen={index} onChoose={setChosen} />
        {!fromFile && <ModelChoice chosen={model} onChoose={setModel} />}
        {files.length > 0 && !fromFile && <span className={styles.soft}>{t(texts.notCovered)}</span>}
        {fromFile && fileAge?.isOld && <Age>{t(texts.old, { age: fileAge.text })}</Age>}
        {fromFile && (
          <Meteograms forecast={fromFile.forecast} place={place} modelId="grib_ensemble" name="GRIB" />
        )}
        {answer?.phase === 'loading' && <Waiting lines={5}>{t(texts.loading)}</Waiting>}
        {answer?.phase === 'failed' && (
          <Failed isOffline={answer.isOffline} title={t(texts.error)}>
            {t(answer.reason)}
          </Failed>
        )}
        {answer?.phase === 'nothing' && <Empty>{t(texts.nothing)}</Empty>}
        {answer?.phase === 'ready' && answer.value && (
          <>
            {answer.isOld && <Age>{t(texts.old, { age: formatAge(Date.now() - answer.fetchedAt) })}</Age>}
            <Meteograms forecast={answer.value} place={place} modelId={model.id} name={model.name} />
          </>
        )}
      </div>
    </Section>
  );
}

/** Today's calls to the weather service, and the daily limit. */
function Usage() {
  const t = useText();
  // The whole object is handed to the tooltip's text as its parameters, while the label shows just
  // the count and the limit.
  const usage = useApiUsage();
  return (
    <Tooltip content={t(api.usage, usage)}>
      <span>
        {usage.count} / {usage.limit}
      </span>
    </Tooltip>
  );
}

interface WaypointChoiceProps {
  waypoints: readonly UserWaypoint[];
  /** Index of the chosen one. */
  chosen: number;
  onChoose: (index: number) => void;
}

function WaypointChoice({ waypoints, chosen, onChoose }: WaypointChoiceProps) {
  const t = useText();
  // Choosing a waypoint also moves the map there, so that the map and the diagrams show the same
  // place.
  const choose = ({ lat, lng }: UserWaypoint, index: number) => {
    onChoose(index);
    flyTo(lat, lng);
  };
  return (
    <ChoiceRow label={t(texts.waypoint)}>
      {waypoints.map((waypoint, i) => (
        <ChoiceChip key={waypoint.id} chosen={i === chosen} onChoose={() => choose(waypoint, i)}>
          {nameOf(waypoint, i)}
        </ChoiceChip>
      ))}
    </ChoiceRow>
  );
}

interface ModelChoiceProps {
  chosen: EnsembleModel;
  onChoose: (model: EnsembleModel) => void;
}

/**
 * The chosen chip is found by object identity, which works because the state holds an entry of
 * `ENSEMBLE_MODELS` itself. A copy with the same id would leave every chip unmarked.
 */
function ModelChoice({ chosen, onChoose }: ModelChoiceProps) {
  const t = useText();
  return (
    <ChoiceRow label={t(texts.model)}>
      {ENSEMBLE_MODELS.map((model) => (
        <ChoiceChip
          key={model.id}
          chosen={model === chosen}
          tooltip={`${model.name} (${model.provider})`}
          onChoose={() => onChoose(model)}
        >
          <span className={styles.dot} style={{ background: model.color }} /> {model.name}
        </ChoiceChip>
      ))}
    </ChoiceRow>
  );
}

interface MeteogramsProps {
  forecast: EnsembleForecast;
  place: { lat: number; lng: number; name: string };
  /**
   * Goes into the id of the analysis and into the prompt, while `name` is what the user reads. For
   * a file it is the fixed text "grib_ensemble".
   */
  modelId: string;
  name: string;
}

/** The diagrams of an ensemble, with an explanation by the language model. */
function Meteograms({ forecast, place, modelId, name }: MeteogramsProps) {
  const t = useText();
  // Part of the id of the analysis, next to the position and the model, so each language has an id
  // of its own. The prompt is built inside the `request` callback, not on each render.
  const language = useContentLanguage();
  return (
    <>
      <span className={styles.soft}>{t(texts.source, { name, count: forecast.members.length })}</span>
      <EnsembleMeteogram forecast={forecast} field="windSpeed" />
      <EnsembleMeteogram forecast={forecast} field="windGust" />
      <EnsembleMeteogram forecast={forecast} field="pressure" />
      <span className={styles.soft}>
        {t(texts.median)} · P25–P75 · P10–P90 · {t(texts.members)}
      </span>
      <AiAnalysis
        id={`ensemble ${place.lat} ${place.lng} ${modelId} ${language}`}
        request={() => ensembleBriefing(forecast, modelId, place, language)}
      />
    </>
  );
}
