import { RefreshCw } from 'lucide-react';
import { useMemo, useState } from 'react';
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
import { gribMadeAtMs } from '../grib/decode/gribFile';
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
  isEnsembleGrib,
} from './ensembleForecast';
import { ensemble as texts } from './texts';

/** How sure the forecast is at each waypoint of the route. */
export function EnsemblePanel() {
  const waypoints = useUserRoutes((s) => activeRoute(s)?.waypoints);
  return waypoints?.length ? <EnsembleAt waypoints={waypoints} /> : null;
}

function EnsembleAt({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const usage = useApiUsage();
  const gribFile = useGribStack((s) => s.gribFile);
  const [chosen, setChosen] = useState(0);
  const [model, setModel] = useState<EnsembleModel>(ENSEMBLE_MODELS[0]);
  const index = Math.min(chosen, waypoints.length - 1);
  const { lat, lng, name } = waypoints[index] as (typeof waypoints)[number];
  const isFile = isEnsembleGrib(gribFile);
  const fromFile = useMemo(
    () => (isFile ? ensembleFromGrib(gribFile, { lat, lng }) : null),
    [isFile, gribFile, lat, lng],
  );
  const fileAge = useAge(
    isFile ? Math.min(...gribFile.timeSteps.map((s) => gribMadeAtMs(gribFile, s))) : null,
  );
  const { answer, refresh, isRefreshing } = useRefreshable(
    'openMeteoEnsemble',
    fromFile ? null : ensemblePath({ lat, lng }, model.id),
    EnsembleAnswer,
  );
  const nameOf = (i: number) => waypoints[i]?.name || `WP${i + 1}`;
  const place = { lat, lng, name: name || nameOf(index) };
  return (
    <Section
      title={t(texts.title)}
      note={
        <span className={styles.usage}>
          <Tooltip content={t(api.usage, usage)}>
            <span>
              {usage.count} / {usage.limit}
            </span>
          </Tooltip>
          {!fromFile && (
            <IconButton icon={RefreshCw} label={t(texts.refresh)} disabled={isRefreshing} onClick={refresh} />
          )}
        </span>
      }
    >
      <div className={styles.stack}>
        <span className={styles.soft}>{t(texts.intro)}</span>
        <ChoiceRow label={t(texts.waypoint)}>
          {waypoints.map((waypoint, i) => (
            <ChoiceChip
              key={waypoint.id}
              chosen={i === index}
              onChoose={() => {
                setChosen(i);
                flyTo(waypoint.lat, waypoint.lng);
              }}
            >
              {nameOf(i)}
            </ChoiceChip>
          ))}
        </ChoiceRow>
        {!fromFile && (
          <ChoiceRow label={t(texts.model)}>
            {ENSEMBLE_MODELS.map((one) => (
              <Tooltip key={one.id} content={`${one.name} (${one.provider})`}>
                <ChoiceChip chosen={one === model} onChoose={() => setModel(one)}>
                  <span className={styles.dot} style={{ background: one.color }} /> {one.name}
                </ChoiceChip>
              </Tooltip>
            ))}
          </ChoiceRow>
        )}
        {isFile && !fromFile && <span className={styles.soft}>{t(texts.notCovered)}</span>}
        {fromFile && fileAge?.isOld && <Age>{t(texts.old, { age: fileAge.text })}</Age>}
        {fromFile && <Shown forecast={fromFile} place={place} modelId="grib_ensemble" name="GRIB" />}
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
            <Shown forecast={answer.value} place={place} modelId={model.id} name={model.name} />
          </>
        )}
      </div>
    </Section>
  );
}

interface ShownProps {
  forecast: EnsembleForecast;
  place: { lat: number; lng: number; name: string };
  modelId: string;
  name: string;
}

function Shown({ forecast, place, modelId, name }: ShownProps) {
  const t = useText();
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
