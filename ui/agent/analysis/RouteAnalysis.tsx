/*
 * Shows the verdict for a route with the language model's explanation, and saves each explanation
 * that is written. RouteAnalysis first waits for the briefing's facts and for the history.
 * Analysis then looks for a saved entry that still holds and hands its text to AiAnalysis,
 * together with a function that builds a new request. A finished text goes to addAnalysisHistory,
 * and the changed store brings it back as the saved entry.
 */
import { useEffect } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { isCareful } from '../../briefing/Narrative';
import type { BriefingFacts } from '../../briefing/plainBriefing';
import { type Briefing, useBriefing } from '../../briefing/useBriefing';
import { invalidReasonOf } from '../../briefing/useWrittenBriefing';
import { Verdict } from '../../briefing/Verdict';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import kit from '../../core/kit/kit.module.css';
import { conversation } from '../../core/kit/kitTexts';
import { Section } from '../../core/kit/Panel';
import { Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { getLlmContextSize } from '../../core/net/languageModel';
import { useInstruments } from '../../onboard/signalk/useInstruments';
import { formatVesselContext } from '../../onboard/signalk/vesselContext';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { analysis as texts } from '../agentTexts';
import { ProposedRoutes } from '../plan/ProposedRoutes';
import { stripRouteLines } from '../plan/proposals';
import { AnalysisHistory } from './AnalysisHistory';
import { analysisRequest } from './analysisRequest';
import { addAnalysisHistory, loadAnalysisHistory, useAnalysisHistory } from './useAnalysisHistory';

/** The panel "AI Route Analysis": the verdict for the active route, and the language model's explanation of its weather. */
export function RouteAnalysis({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const briefing = useBriefing(route);
  // Read without a fallback, since null (not loaded yet) must differ from an empty history, which
  // is truthy and passes the check below.
  const entries = useAnalysisHistory((s) => s.entries);
  // The void keeps the promise from being returned, as React would take it for a cleanup function.
  // Mounting again does no harm: loading returns early once there are entries.
  useEffect(() => void loadAnalysisHistory(), []);
  const { facts } = briefing;
  // Without waiting for the history, an automatic analysis could begin although a saved one still
  // holds.
  if (!facts || !entries) return <Waiting>{t(texts.fetching)}</Waiting>;
  return <Analysis briefing={briefing} facts={facts} />;
}

/**
 * Ids of the routes that were analysed automatically since the start. Each is analysed only once, because dragging a
 * waypoint must not start another analysis.
 */
const autoAnalysedRoutes = new Set<string>();

function Analysis({ briefing, facts }: { briefing: Briefing; facts: BriefingFacts }) {
  const t = useText();
  const language = useContentLanguage();
  const { waypoints, points, departureId, route, isChecking, forecastAtMs } = briefing;
  const { passage, judged } = facts;
  // Three decimals make 43.29512 and 43.29534 both "43.295", so a tiny shift of a waypoint keeps
  // the key.
  const positions = waypoints.map(({ lat, lng }) => `${lat.toFixed(3)},${lng.toFixed(3)}`).join(' ');
  // Stored with each entry and compared as a whole, so entries saved under another format of this
  // key would no longer match.
  const madeFor = `${positions} ${departureId}`;
  const now = useNow(60_000);
  const entries = useAnalysisHistory((s) => s.entries) ?? [];
  const routeId = route?.id ?? '';
  // An exact match wins. Otherwise the newest entry of the same route is taken, as the list is
  // newest first. After a waypoint is moved, that one is found and gives the notice its time and
  // reason.
  const lastEntry =
    entries.find((entry) => entry.madeFor === madeFor) ??
    entries.find((entry) => entry.routeId === routeId) ??
    null;
  const outdatedReason = lastEntry && invalidReasonOf({ ...lastEntry, id: lastEntry.madeFor }, madeFor, now);
  const validEntry = lastEntry && !outdatedReason ? lastEntry : null;
  // Part of the analysis' id, so that a text about an earlier departure isn't shown for a later one.
  const hourMs = passage.isUnderWay ? 0 : Math.floor(passage.departureMs / HOUR_MS) * HOUR_MS;
  // A saved text keeps its own departure in the id, so the id stays the same when the planned hour
  // moves on. Without one, 14:40 counts as 14:00.
  const departureHourMs = validEntry?.departureMs ?? hourMs;
  // Judged again with the present facts, which may have changed since the text was saved. Its
  // proposed routes are shown only if it passes.
  const isAccepted = validEntry !== null && isCareful(validEntry.text, facts);

  // Runs when called, so the instruments and the clock are read at that time and not at render.
  // getState reads them without subscribing.
  const request = async () =>
    analysisRequest({
      facts,
      waypoints: points,
      language,
      nowMs: Date.now(),
      vessel: formatVesselContext(useInstruments.getState().data, Date.now()),
      windowTokens: await getLlmContextSize(),
    });
  // Checks and claims in one step: the first call for a route returns true, later ones false, even
  // if that analysis failed. Calling it during render would use up the claim.
  const claimAutoAnalysis = () => {
    const isNew = !autoAnalysedRoutes.has(routeId);
    autoAnalysedRoutes.add(routeId);
    return isNew;
  };
  // onWritten needs the text with its ROUTE lines, because addAnalysisHistory parses the proposed
  // routes from it.
  return (
    <Section title={t(texts.title)}>
      <div className={kit.stack}>
        <Verdict {...briefing} facts={facts} />
        {!isChecking && (
          <AiAnalysis
            id={`route analysis ${language} ${madeFor} ${departureHourMs}`}
            title={t(texts.explained)}
            request={request}
            savedText={validEntry?.text}
            onWritten={(text) =>
              void addAnalysisHistory({
                text,
                madeFor,
                routeId,
                forecastAtMs,
                departureMs: passage.departureMs,
                routeName: route?.name || 'Route',
                waypointCount: waypoints.length,
              })
            }
            isAutomatic
            mayBegin={claimAutoAnalysis}
            accepts={(text, isWhole) => isCareful(text, facts, isWhole)}
            warning={t(conversation.checkIt)}
            highlightsVerdicts={judged.verdict === 'GO'}
            textOf={stripRouteLines}
          />
        )}
        {lastEntry && outdatedReason && (
          <Notice signal="warn">
            {t(texts.outdated, {
              time: dayAndClockText(Date.parse(lastEntry.timestamp), language),
              why: t(outdatedReason),
            })}
          </Notice>
        )}
        {isAccepted && validEntry.proposedRoutes.length > 0 && (
          <ProposedRoutes routes={validEntry.proposedRoutes} />
        )}
        <AnalysisHistory madeFor={madeFor} />
      </div>
    </Section>
  );
}
