/*
 * Turns the pressure chart into text. What the chart shows passes through a debounce into an
 * effect, which reduces the grid to a snapshot of figures and stores it with the input it was
 * built from. Rendering then makes a summary directly from the snapshot and hands the same
 * snapshot to the language model. Without a snapshot, the chart's state and the stored input
 * decide between failure, waiting and no data.
 */
import { useDebouncedValue } from '@mantine/hooks';
import { useEffect, useState } from 'react';
import { isLand } from '../../../common/land/landTest';
import { asyncEffect } from '../../core/asyncEffect';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Age, Empty, Failed, Waiting } from '../../core/kit/phases';
import { stopAiTexts } from '../../core/net/aiWriting';
import { ensureLandLoaded } from '../../geo/land/loadLand';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useAlertThresholds } from '../alertThresholds';
import { useWeatherAtForWarnings } from '../at/useWeatherAt';
import { weather } from '../texts';
import { useAge } from '../useAge';
import { isobarAnalysis as texts } from './pressureTexts';
import { buildSynopticSnapshot, type SynopticSnapshot } from './synopticSnapshot';
import { offlineSynopticSummary, synopticRequest } from './synopticWords';
import { usePressureOnChart } from './usePressureOnChart';

/** Debounce: the text isn't written anew while the forecast plays or the chart moves. */
const REST_MS = 1500;

/** Panel that describes the pressure chart: a summary from its figures, and an explanation by the language model. */
export function IsobarAnalysisPanel() {
  const t = useText();
  const language = useContentLanguage();
  const isobars = usePressureOnChart((s) => s.isobars);
  const synoptic = usePressureOnChart((s) => s.synoptic);
  // Isobars take precedence; the synoptic chart is used only where there are none.
  const [onChart] = useDebouncedValue(isobars ?? synoptic, REST_MS);
  const isRegional = isobars === null;
  const active = useUserRoutes(activeRoute);
  const route = active && active.waypoints.length > 1 ? active : null;
  const limits = useAlertThresholds((s) => s.thresholds);
  const weatherAt = useWeatherAtForWarnings();
  // The input is kept beside its result, so that rendering can tell whether the present chart has
  // been worked through yet.
  const [analysis, setAnalysis] = useState<{
    input: typeof onChart;
    snapshot: SynopticSnapshot | null;
  } | null>(null);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const { grid, moment, source } = onChart ?? {};
        let snapshot: SynopticSnapshot | null = null;
        if (grid && moment && source) {
          // Land has to be loaded before the snapshot is built, as isAtSea asks the land test.
          await ensureLandLoaded();
          const isAtSea = (lat: number, lng: number) => !isLand(lat, lng);
          const sources = { weather: grid, moment, source, weatherAt, limits, route, isAtSea };
          snapshot = await buildSynopticSnapshot(sources);
        }
        // A build that was overtaken is dropped here. A null snapshot is stored too, since that is
        // what ends the waiting for a chart without usable data.
        if (!signal.aborted) setAnalysis({ input: onChart, snapshot });
      }),
    [onChart, weatherAt, limits, route],
  );

  const snapshot = analysis?.snapshot ?? null;
  const state = onChart?.state;
  const { fetchedAt = null, isOld = false } = state?.phase === 'ready' ? state : {};
  const age = useAge(fetchedAt);

  // Made from the content, not from the objects: a new grid with equal figures keeps the id, and
  // with it the text already written. Other figures or another language give a new id, which
  // remounts the analysis.
  const id = `synoptic ${language} ${isRegional} ${JSON.stringify(snapshot)}`;
  // Runs when the id changes or the panel closes, and stops the text of the id that is left
  // behind.
  useEffect(() => () => stopAiTexts(id), [id]);
  if (!snapshot) {
    if (state?.phase === 'failed')
      return (
        <Failed isOffline={state.isOffline} title={t(weather.failed)}>
          {t(state.reason)}
        </Failed>
      );
    // Still waiting if the stored input isn't the present chart, even when its weather is ready:
    // the effect hasn't finished. Only a finished build without a snapshot means that there is no
    // data.
    return !state || state.phase === 'loading' || analysis?.input !== onChart ? (
      <Waiting>{t(texts.gathering)}</Waiting>
    ) : (
      <Empty>{t(texts.noData)}</Empty>
    );
  }
  // A route outside of the chart isn't mentioned.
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
        withoutModel={<p>{t(texts.offline)}</p>}
      />
    </>
  );
}
