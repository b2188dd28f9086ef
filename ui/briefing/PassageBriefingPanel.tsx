/*
 * Puts together the long briefing and shares its values with the printed form. The facts from
 * useBriefing are first joined with the harbours of refuge, and the verdict, the narrative and the
 * paper all get this joined object. Leg summaries, tides, checklist and doubts are likewise worked
 * out once here, so screen and paper agree. Pressing print mounts the printed form, and its onDone
 * removes it again.
 */
import { Printer } from 'lucide-react';
import { useCallback, useMemo, useState } from 'react';
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Waiting } from '../core/kit/phases';
import { useDraught } from '../core/settings/draught';
import { ClosedLegsNotice } from '../planning/passage/ClosedLegsNotice';
import { doubtLines } from '../planning/routes/positionDoubt';
import { type CalculatedRoute, routeName, type UserRoute } from '../planning/routes/userRoute';
import { PassageFigures } from '../routing/passage/PassageFigures';
import { PlanFields } from '../routing/passage/PlanFields';
import { uncheckedDangers } from '../routing/passage/uncheckedDangers';
import { WeatherOrigins } from '../weather/at/WeatherOrigins';
import { BriefingHead } from './BriefingHead';
import { briefing as texts } from './briefingTexts';
import { ComingDays } from './ComingDays';
import { buildPassageChecklist, hoursOf } from './checklist';
import { buildLegWeatherSummary } from './legWeather';
import { Narrative, useNarrative } from './Narrative';
import { PassageChecklist } from './PassageChecklist';
import { PrintablePassageBriefing } from './PrintablePassageBriefing';
import type { BriefingFacts } from './plainBriefing';
import { RefugePointsSection } from './Refuges';
import { TidalWindowsSection } from './Tides';
import { endName, tideLines } from './tideLines';
import { type Briefing, useBriefing, useFuelLph, useRefuges } from './useBriefing';
import { useTideAtEnd } from './useTideAtEnd';
import { Verdict } from './Verdict';
import { WeatherByLegSection } from './WeatherByLegSection';

/** The whole passage briefing: verdict, weather by leg, tides, refuges and checklist. */
export function PassageBriefingPanel({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const briefing = useBriefing(route);
  const { facts } = briefing;
  // Waits for the facts and the route together, so the inner component needs no null checks for
  // them. It gets briefing.route, not the route of the props.
  if (!facts || !briefing.route) return <Waiting>{t(texts.fetching)}</Waiting>;
  return <WholeBriefing briefing={briefing} passageFacts={facts} route={briefing.route} />;
}

interface WholeBriefingProps {
  briefing: Briefing;
  /** The facts without harbours of refuge: these are only searched for here, in the long briefing. */
  passageFacts: BriefingFacts;
  route: UserRoute;
}

/**
 * Its hooks all run in each render, since the waiting state is dealt with by the caller.
 */
function WholeBriefing({ briefing, passageFacts, route }: WholeBriefingProps) {
  const t = useText();
  const language = useContentLanguage();
  const { points, waypoints } = briefing;
  const { passage, check } = passageFacts;
  const refuges = useRefuges(passage);
  const { harbours } = refuges;
  // While there is no list of harbours, the facts carry an empty one. Code that must tell "not
  // known" from "none" has to use refuges itself, as the printed form does. The memo keeps the
  // same object until one of its two sources changes.
  const facts = useMemo(() => ({ ...passageFacts, refuges: harbours ?? [] }), [passageFacts, harbours]);
  // Narrative calls the same hook with the same form and facts, so the paper gets the text that
  // passed the same tests. A null text makes the paper use plain sentences.
  const { text, hasNewerForecast } = useNarrative('long', briefing, facts);
  // Both hooks are called unconditionally, departure first, because React needs the same hooks in
  // the same order in each render. The choice is made on the results below.
  const ends = [useTideAtEnd(points, passage, false), useTideAtEnd(points, passage, true)];
  // Under way the departure lies behind, so only the arrival is kept. Before departure both ends
  // stay, in sailing order.
  const tides = ends.filter(({ end }) => end.isArrival || !passage.isUnderWay);
  // Without a check there are no days from it, but the legs are still built: the printed form
  // takes them even when the section on screen is hidden.
  const legs = useMemo(
    () => buildLegWeatherSummary(points, waypoints, passage, check?.legDays ?? []),
    [points, waypoints, passage, check],
  );
  const draught = useDraught();
  const fuelLph = useFuelLph();
  const hours = hoursOf(passage);
  const { motoringHours } = passage.outcome.optimizedRoute;
  // Hours and motoring hours are plain numbers, so a new passage object with the same durations
  // doesn't by itself rebuild the list.
  const checklist = useMemo(
    () => buildPassageChecklist(hours, motoringHours, fuelLph, draught),
    [hours, motoringHours, fuelLph, draught],
  );
  // Each line also serves as its React key, here and on paper.
  const doubts = doubtLines(route.waypoints, t);
  const [isPrinting, setPrinting] = useState(false);
  // Keeps one identity across renders, so the printed form doesn't see a new onDone each time.
  const endPrinting = useCallback(() => setPrinting(false), []);
  // One line for each end with known tides, for the model's prompt. An end named A with a source
  // S, no remark and heights H1 and H2 becomes "A: S. H1. H2".
  const tidesForModel = tides.flatMap((endTide) => {
    const lines = tideLines(endTide, t, language);
    // An empty array makes flatMap drop this end, so the prompt has no line for it.
    if (!lines) return [];
    const { source, remark, heights } = lines;
    // The filter removes an empty remark or source, which would otherwise leave a stray full stop
    // between the parts.
    return `${endName(endTide, t, language)}: ${[source, remark, ...heights].filter(Boolean).join('. ')}`;
  });
  return (
    <div className={kit.stack}>
      <BriefingHead title={texts.title} briefing={briefing}>
        <IconButton
          size={36}
          icon={Printer}
          label={t(texts.print)}
          disabled={briefing.isChecking}
          onClick={() => setPrinting(true)}
        />
      </BriefingHead>
      <PlanFields isUnderWay={passage.isUnderWay} />
      <Verdict {...briefing} facts={facts} />
      <ClosedLegsNotice route={route} />
      {doubts.map((line) => (
        <p key={line} className={kit.note}>
          {line}
        </p>
      ))}
      <PassageFigures passage={passage} />
      <WeatherOrigins values={passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea])} />
      {!briefing.isChecking && (
        <Narrative form="long" briefing={briefing} facts={facts} tides={tidesForModel} />
      )}
      <p className={kit.note}>{uncheckedDangers(passage, language)}</p>
      {check && !check.isTooEarly && <ComingDays check={check} routeNm={passage.distanceNm} />}
      {check && <WeatherByLegSection legs={legs} />}
      <TidalWindowsSection endTides={tides} />
      <RefugePointsSection refuges={refuges} />
      <PassageChecklist routeId={route.id} items={checklist} hours={hours} />
      {isPrinting && (
        <PrintablePassageBriefing
          facts={facts}
          waypoints={waypoints}
          narrative={text}
          hasNewerForecast={hasNewerForecast}
          legs={legs}
          tides={tides}
          refuges={refuges}
          checklist={checklist}
          forecastAtMs={briefing.forecastAtMs}
          routeName={routeName(route)}
          doubts={doubts}
          onDone={endPrinting}
        />
      )}
    </div>
  );
}
