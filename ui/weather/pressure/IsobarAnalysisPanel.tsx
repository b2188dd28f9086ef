import { useDebouncedValue } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { isLand } from '../../../common/land/landTest';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { stopAiTexts } from '../../core/net/aiWriting';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../alertThresholds';
import { useJudgedWeatherAt } from '../at/useWeatherAt';
import { weather } from '../texts';
import { useAge } from '../useAge';
import { isobarAnalysis as texts } from './pressureTexts';
import { buildSynopticSnapshot, type SynopticSnapshot } from './synopticSnapshot';
import { offlineSynopticSummary, synopticRequest } from './synopticWords';
import { usePressureOnChart } from './usePressureOnChart';

/** While the forecast plays or the chart moves, there is nothing to read. */
const REST_MS = 1500;

/** The weather chart in words: its figures, and what a language model makes of them. */
export function IsobarAnalysisPanel() {
  const t = useText();
  const language = useContentLanguage();
  const isobars = usePressureOnChart((s) => s.isobars);
  const synoptic = usePressureOnChart((s) => s.synoptic);
  const [onChart] = useDebouncedValue(isobars ?? synoptic, REST_MS);
  const isRegional = isobars === null;
  const active = useUserRoutes(activeRoute);
  const route = active && active.waypoints.length > 1 ? active : null;
  const limits = useAlertThresholds((s) => s.thresholds);
  const weatherAt = useJudgedWeatherAt();
  const [found, setFound] = useState<{ of: typeof onChart; snapshot: SynopticSnapshot | null } | null>(null);
  useEffect(() => {
    let isOvertaken = false;
    const look = async () => {
      const { grid, moment, source } = onChart ?? {};
      if (!grid || !moment || !source) return null;
      await ensureLandLoaded();
      return buildSynopticSnapshot({
        weather: grid,
        moment,
        source,
        weatherAt,
        limits,
        route,
        isAtSea: (lat, lng) => !isLand(lat, lng),
      });
    };
    void look().then((snapshot) => !isOvertaken && setFound({ of: onChart, snapshot }));
    return () => {
      isOvertaken = true;
    };
  }, [onChart, weatherAt, limits, route]);

  const snapshot = found?.snapshot ?? null;
  const state = onChart?.state;
  const { fetchedAt = null, isOld = false } = state?.phase === 'ready' ? state : {};
  const age = useAge(fetchedAt);

  const id = `synoptic ${language} ${isRegional} ${JSON.stringify(snapshot)}`;
  useEffect(() => () => stopAiTexts(id), [id]);
  if (!snapshot) {
    if (state?.phase === 'failed')
      return (
        <Failed isOffline={state.isOffline} title={t(weather.failed)}>
          {t(state.reason)}
        </Failed>
      );
    return !state || state.phase === 'loading' || found?.of !== onChart ? (
      <Waiting>{t(texts.gathering)}</Waiting>
    ) : (
      <Empty>{t(texts.noData)}</Empty>
    );
  }
  // Of a route elsewhere this chart says nothing.
  const routeHere = snapshot.isAlongRoute ? route : null;
  return (
    <>
      {age && (isOld || age.isOld) && <Age>{t(texts.old, { age: age.text })}</Age>}
      <AiMarkdownText text={offlineSynopticSummary(snapshot, language, routeHere, age?.isOld)} />
      <AiAnalysis
        key={id}
        id={id}
        request={() => synopticRequest(snapshot, language, routeHere, isRegional)}
        isAutomatic
        without={<p>{t(texts.offline)}</p>}
      />
    </>
  );
}
