/*
 * Builds the timeline tab of a route from the current passage and its forecast.
 * PassageTimelinePanel shows the figures, plan fields and forecast state, and hands the passage to
 * Timeline. There, points, names, the judged passage and its dangers are combined into one
 * timeline that the chart, leg cards, language model and event list all read. Timeline also owns
 * the hovered leg, which links the chart and the cards to the highlighted waypoint.
 */
import { useDebouncedValue } from '@mantine/hooks';
import { useEffect, useMemo, useState } from 'react';
import { HOUR_MS, utcText } from '../../../common/utcTime';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { AiAnalysis } from '../../core/kit/AiAnalysis';
import kit from '../../core/kit/kit.module.css';
import { useNow } from '../../core/kit/useNow';
import { tides as tideTexts } from '../../ocean/oceanTexts';
import { routeStats } from '../../planning/routes/routeTexts';
import type { CalculatedRoute } from '../../planning/routes/userRoute';
import { highlightWaypoint } from '../../planning/waypoint/useHighlightedWaypoint';
import { useAlertThresholds } from '../../weather/alertThresholds';
import { WeatherOrigins } from '../../weather/at/WeatherOrigins';
import { oldestOf } from '../../weather/at/weatherAt';
import { dangerMessage } from '../departures/reasonText';
import type { IsochroneDepartureWindow } from '../isochroneResult';
import { dangersMet } from '../passage/dangersMet';
import { ForecastCoverage } from '../passage/ForecastCoverage';
import { PassageFigures } from '../passage/PassageFigures';
import { PlanFields } from '../passage/PlanFields';
import { pointsOfPassage, waypointIndexOf } from '../passage/pointsOfPassage';
import type { Passage } from '../passage/simulatePassage';
import { useJudgedPassage } from '../passage/useJudgedPassage';
import { useForecastOnTheWay, usePassage } from '../passage/usePassage';
import { deniesDangers, tellsToLeave } from '../words/verdictInWords';
import { annotationRequest } from './annotations';
import { LegCards } from './LegCards';
import { PassageTimelineChart } from './PassageTimelineChart';
import { buildPassageTimeline } from './passageTimeline';
import { sunBands } from './sunEvents';
import { TimelineEvents } from './TimelineEvents';
import { passageTimeline, timeline as texts } from './timelineTexts';
import { useTidesOnPassage } from './useTidesOnPassage';
import type { DangerEvent } from './weatherEvents';

/** Debounce time for the language model, because a route changes continuously while it is dragged. */
const DEBOUNCE_MS = 2000;

/** The tab with the timeline of the active route. */
export function PassageTimelinePanel({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const passage = usePassage();
  // Called before the check for a missing passage, since hooks must run on each render; it
  // therefore has to accept an absent passage.
  const { isLoading, hasFailed } = useForecastOnTheWay(passage);
  if (!passage) return null;
  return (
    <div className={kit.stack}>
      <PassageFigures passage={passage} />
      <PlanFields isUnderWay={passage.isUnderWay} />
      {isLoading ? (
        <p className={kit.note}>{t(routeStats.fetchingForecast)}</p>
      ) : (
        <ForecastCoverage passage={passage} hasFailed={hasFailed} />
      )}
      <WeatherOrigins values={passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea])} />
      <Timeline passage={passage} route={route} isLoading={isLoading} />
    </div>
  );
}

/** The dangers of the verdict as events. Cross seas are events already. */
const dangerEvents = (passage: Passage, judged: IsochroneDepartureWindow): DangerEvent[] =>
  dangersMet(passage, judged)
    .filter(({ danger }) => danger !== 'crossSea')
    .map(({ danger, met: { timeMs } }) => ({
      type: 'danger',
      danger,
      timeMs,
      text: dangerMessage(danger, judged),
      signal: 'warn',
    }));

interface TimelineProps {
  passage: Passage;
  route: CalculatedRoute;
  /**
   * Holds back the language model's remarks while the forecast is being fetched; the chart and
   * cards are drawn regardless.
   */
  isLoading: boolean;
}

/** The chart, the cards of the legs, the language model's remarks and the list of events. */
function Timeline({ passage, route: { waypoints }, isLoading }: TimelineProps) {
  const t = useText();
  const language = useContentLanguage();
  const limits = useAlertThresholds((s) => s.thresholds);
  const now = useNow(HOUR_MS);
  // Memoised because names depend on it, and the chart reuses its shapes only while names stays
  // the same array.
  const points = useMemo(() => pointsOfPassage(passage, waypoints, t), [passage, waypoints, t]);
  // May be missing. The timeline is then built without danger events, and built again with them
  // once a judgement is there.
  const judged = useJudgedPassage();
  const timeline = useMemo(
    () => buildPassageTimeline(passage, limits, now, judged ? dangerEvents(passage, judged) : []),
    [passage, limits, now, judged],
  );
  const names = useMemo(() => points.map(({ name }) => name), [points]);
  const sun = useMemo(() => sunBands(passage.moments), [passage]);
  const tides = useTidesOnPassage(passage, points);
  // Index of the leg under the pointer or with focus, or null. Kept here so that the chart and the
  // cards mark the same leg.
  const [hoveredLeg, setHoveredLeg] = useState<number | null>(null);
  // Sets both the local state and the shared waypoint highlight, so they change together. A leg is
  // represented by its starting waypoint, converted from the passage's count by waypointIndexOf.
  const hover = (leg: number | null) => {
    setHoveredLeg(leg);
    highlightWaypoint(leg === null ? null : waypointIndexOf(passage, leg));
  };
  // The highlight lives outside this component. If the tab closes with the pointer on a leg, no
  // leave event clears it, so the cleanup on unmounting does.
  useEffect(() => () => highlightWaypoint(null), []);
  // Two decimals keep tiny shifts of a waypoint from changing the id: 54.321 and 54.324 both give
  // 54.32. The departure is likewise cut to the hour, so 06:20 and 06:50 on the same day count as
  // the same.
  const way = waypoints.map(({ lat, lng }) => `${lat.toFixed(2)},${lng.toFixed(2)}`).join(' ');
  // Under way only a new forecast is a reason for new remarks, not that the boat has moved.
  const departure = passage.isUnderWay ? 'under way' : utcText(passage.departureMs).slice(0, 13);
  // Part of the id, so that remarks on an older forecast aren't shown.
  const forecastAtMs = oldestOf(passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea]));
  // Route, departure and language settle for two seconds before the id changes, so dragging a
  // waypoint doesn't produce a new id at each step. The forecast's time is added later, outside
  // the debounce, so a newer forecast changes the id at once.
  const [analysisId] = useDebouncedValue(`timeline ${way} ${departure} ${language}`, DEBOUNCE_MS);
  return (
    <>
      <PassageTimelineChart
        {...{ timeline, names, sun, hoveredLeg }}
        tides={tides.turns}
        onHoverLeg={hover}
      />
      {tides.state === 'off' && <p className={kit.note}>{t(tideTexts.offline)}</p>}
      {tides.state === 'none' && <p className={kit.note}>{t(passageTimeline.noTides)}</p>}
      <LegCards {...{ timeline, names, hoveredLeg }} onHoverLeg={hover} />
      {passage.knownUntilMs !== null && !isLoading && (
        <AiAnalysis
          id={`${analysisId} ${forecastAtMs}`}
          title={t(texts.aiInsights)}
          request={() => annotationRequest(timeline, names, language)}
          isAutomatic
          // Other views compare the text with the program's verdict (GO, CAUTION, WAIT). Here is none, so it must not say GO.
          accepts={(text) => !tellsToLeave(text) && !deniesDangers(text)}
        />
      )}
      <TimelineEvents timeline={timeline} names={names} tides={tides.turns} />
    </>
  );
}
