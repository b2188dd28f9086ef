/*
 * Shows a route's briefing in brief, built from the single result of useBriefing. The outer
 * component waits for the facts and hands them on, so the inner one can rely on them being there.
 * Parts that need more than the facts appear on their own conditions.
 */
import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Waiting } from '../core/kit/phases';
import { ClosedLegsNotice } from '../planning/passage/ClosedLegsNotice';
import type { CalculatedRoute } from '../planning/routes/userRoute';
import { PassageFigures } from '../routing/passage/PassageFigures';
import { uncheckedDangers } from '../routing/passage/uncheckedDangers';
import { WeatherOrigins } from '../weather/at/WeatherOrigins';
import { BriefingHead } from './BriefingHead';
import { briefing as texts } from './briefingTexts';
import { ComingDays } from './ComingDays';
import { Narrative } from './Narrative';
import type { BriefingFacts } from './plainBriefing';
import { type Briefing, useBriefing } from './useBriefing';
import { Verdict } from './Verdict';

/** The short form of the passage briefing, in the weather tab. */
export function DepartureBriefingPanel({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const briefing = useBriefing(route);
  const { facts } = briefing;
  if (!facts) return <Waiting>{t(texts.fetching)}</Waiting>;
  return <ShortBriefing briefing={briefing} facts={facts} />;
}

/**
 * Narrative is held back while briefing.isChecking, because its short form asks for the model's
 * text by itself and would otherwise do so before the check is done.
 */
function ShortBriefing({ briefing, facts }: { briefing: Briefing; facts: BriefingFacts }) {
  const language = useContentLanguage();
  // Without a check, or with one that is too early, the chips for the coming days are left out.
  const { passage, check } = facts;
  return (
    <div className={kit.stack}>
      <BriefingHead title={texts.shortTitle} briefing={briefing} />
      <Verdict {...briefing} facts={facts} />
      {briefing.route && <ClosedLegsNotice route={briefing.route} />}
      <PassageFigures passage={passage} />
      <WeatherOrigins values={passage.moments.flatMap(({ weather }) => [weather.wind, weather.sea])} />
      {check && !check.isTooEarly && <ComingDays check={check} routeNm={passage.distanceNm} />}
      {!briefing.isChecking && <Narrative form="short" briefing={briefing} facts={facts} />}
      <p className={kit.note}>{uncheckedDangers(passage, language)}</p>
    </div>
  );
}
