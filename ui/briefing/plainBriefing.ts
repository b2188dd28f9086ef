import { compass8 } from '../../common/compass';
import { haversineNm, type LatLng } from '../../common/sphere';
import { HOUR_MS, utcMs } from '../../common/utcTime';
import type { RouteAlertCheck } from '../ahead/danger/routeDanger';
import { weather } from '../ahead/danger/texts';
import { reasonsText } from '../ahead/danger/watchTexts';
import type { MhwAlert } from '../climate/heatwaves/heatwaves';
import { CATEGORY_TEXTS, heatwaves as heatwaveTexts } from '../climate/heatwaves/heatwaveTexts';
import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatDate, formatLatLng, formatLetters, formatNumber } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { dayAndClockText, dayText } from '../core/i18n/times';
import { type Climatology, climateAt } from '../geo/climate/climatology';
import type { HarbourNearWay } from '../harbours/nearWay/harboursNearWay';
import { landCheck } from '../planning/routes/routeTexts';
import { reasonText } from '../routing/departures/judgedDeparture';
import type { IsochroneDepartureWindow } from '../routing/isochroneResult';
import { gapsText } from '../routing/passage/gapsText';
import type { Passage, PassageMoment } from '../routing/passage/reckonPassage';
import { isTypicalBoat } from '../routing/polar/builtinPolars';
import { type Polar, speedsKey } from '../routing/polar/polar';
import { polars, verdicts } from '../routing/texts';
import { synopticSummary } from '../weather/pressure/pressureTexts';
import type { SynopticSnapshot } from '../weather/pressure/synopticSnapshot';
import { beaufort } from '../weather/wind';
import { briefing, words as texts } from './briefingTexts';
import { quietDays } from './quietDays';

/** What is known of a passage before it begins. */
export interface BriefingFacts {
  passage: Passage;
  judged: IsochroneDepartureWindow;
  /** Null until the coming days are judged. */
  check: RouteAlertCheck | null;
  speedKn: number;
  /** Its name; null where the planned speed counts. */
  polar: Polar | null;
  /** For what lies beyond the forecast. */
  climatology: Climatology | null;
  refuges: readonly HarbourNearWay[];
  /** The planned departure has passed. */
  isPast: boolean;
  /** Highs and lows as the passage begins; null where no forecast of the area is on board. */
  synopsis: SynopticSnapshot | null;
  /** How many legs lead over land, and aren't led round it. */
  legsOverLand: number;
  /** Waypoints in a marine heatwave; null where none are known of the sea. */
  heatwaves: readonly MhwAlert[] | null;
}

/** Where she leaves from and goes to needs no word. */
const AT_END_NM = 5;
const MOST_CENTRES = 3;
const MOST_HOT_WAYPOINTS = 3;
/** Days of bad weather that are told with place and hour. */
const MOST_DAYS = 4;
/** Hectopascals on the way that are worth a word. */
const STEADY_HPA = 5;

const highest = (
  moments: readonly PassageMoment[],
  amount: (moment: PassageMoment) => number | null | undefined,
) =>
  moments.reduce<PassageMoment | null>((most, moment) => {
    const value = amount(moment);
    return value != null && value > ((most && amount(most)) ?? Number.NEGATIVE_INFINITY) ? moment : most;
  }, null);

/** The sentence beside the verdict. */
export function verdictText(facts: BriefingFacts, language: ContentLanguage): string {
  const { judged, check, isPast, legsOverLand } = facts;
  const t = textsIn(language);
  if (isPast) return t(briefing.passed);
  if (judged.verdict === 'GO')
    return t(check?.alerts.some(({ isMet }) => isMet) ? briefing.reachesWarnings : briefing.favourable);
  const isTooEarly = judged.reason === 'noWeather' && check?.isTooEarly;
  const reasons = [isTooEarly ? t(weather.tooEarly) : reasonText(judged, t)];
  if (legsOverLand > 0 && judged.reason !== 'overLand')
    reasons.push(t(landCheck.overLand, { count: legsOverLand }));
  return reasons.filter(Boolean).join(' · ');
}

/** The briefing in plain sentences, as markdown. What isn't known is said to be unknown. */
export function plainBriefing(facts: BriefingFacts, language: ContentLanguage): string {
  const t = textsIn(language);
  const { judged, isPast, refuges, passage } = facts;
  const section = (title: string, lines: readonly string[]) =>
    lines.length > 0 ? [`**${title}**`, ...lines, ''] : [];
  const ends = [passage.moments[0], passage.moments.at(-1)];
  const isOnTheWay = ({ lat, lng }: LatLng) =>
    ends.every((end) => end && haversineNm(lat, lng, end.lat, end.lng) > AT_END_NM);
  const harbours = refuges.filter(isOnTheWay);
  // One from each third of the way.
  const names = [0.5, 1.5, 2.5].flatMap((third) => harbours[Math.floor((third / 3) * harbours.length)] ?? []);
  return [
    ...section(t(texts.synopsis), synopsisLines(facts, language)),
    ...section(t(texts.windAndSea), windAndSea(facts, language)),
    ...section(t(texts.bestWindow), bestWindow(facts, language)),
    ...section(t(texts.heatwaves), heatwaveLines(facts, language)),
    ...section(
      t(texts.refuges),
      names.length > 0
        ? [t(texts.refugeNames, { names: [...new Set(names.map(({ name }) => name))].join(' · ') })]
        : [],
    ),
    ...section(t(texts.recommendation), [
      isPast ? t(briefing.passed) : `**${t(verdicts[judged.verdict])}** · ${verdictText(facts, language)}`,
    ]),
  ]
    .join('\n')
    .trim();
}

function synopsisLines(
  { passage, speedKn, polar, synopsis }: BriefingFacts,
  language: ContentLanguage,
): string[] {
  const t = textsIn(language);
  const { departureMs, arrivalMs, distanceNm, plannedHours, moments } = passage;
  const hours = (arrivalMs - departureMs) / HOUR_MS;
  const { motoringHours } = passage.outcome.optimizedRoute;
  const isByPolar = polar !== null && hours - plannedHours > 1 / 60;
  const boat =
    polar && (isTypicalBoat(speedsKey(polar)) ? `${polar.name}, ${t(polars.typical)}` : polar.name);
  const by = isByPolar ? t(texts.byPolar, { polar: boat ?? '' }) : t(texts.bySpeed, { speed: speedKn });
  const [from, to] = [moments[0], moments.at(-1)].map((moment) => moment?.weather.pressure?.value);
  const values = { from: Math.round(from ?? 0), to: Math.round(to ?? 0) };
  const trend = () => {
    if (from === undefined || to === undefined) return texts.pressureUnknown;
    if (Math.abs(to - from) <= STEADY_HPA) return texts.pressureSteady;
    return to < from ? texts.pressureFalls : texts.pressureRises;
  };
  return [
    t(texts.passage, {
      nm: distanceNm.toFixed(0),
      hours: formatDaysHoursMinutes(hours),
      by,
      arrival: dayAndClockText(arrivalMs, language),
    }),
    ...(motoringHours > 0 ? [t(texts.underEngine, { hours: formatDaysHoursMinutes(motoringHours) })] : []),
    t(trend(), values),
    ...(synopsis?.centers ?? []).slice(0, MOST_CENTRES).map(({ type, lat, lng, pressure }) =>
      t(type === 'H' ? synopticSummary.high : synopticSummary.low, {
        hPa: pressure,
        place: formatLatLng(lat, lng, 0),
      }),
    ),
  ];
}

/** From "severe" on, storms find more to feed on. */
const SEVERE = 3;

function heatwaveLines({ heatwaves }: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  if (!heatwaves?.[0]) return [];
  const parts = { day: 'numeric', month: 'long', year: 'numeric', timeZone: 'UTC' } as const;
  const day = formatDate(Date.parse(heatwaves[0].date), parts, language);
  const severe = heatwaves.filter(({ category }) => category >= SEVERE);
  const mild = heatwaves.filter(({ category }) => category < SEVERE);
  const names = (alerts: readonly MhwAlert[]) =>
    alerts
      .slice(0, MOST_HOT_WAYPOINTS)
      .map(({ waypointName, category }) => `${waypointName} (${t(CATEGORY_TEXTS[category])})`)
      .join(', ');
  return [
    `${t(heatwaveTexts.observed, { day })}.`,
    ...(severe.length > 0 ? [t(texts.severeHeat, { count: severe.length, names: names(severe) })] : []),
    ...(mild.length > 0 ? [t(texts.mildHeat, { count: mild.length, names: names(mild) })] : []),
  ];
}

function windAndSea(facts: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const { passage, check } = facts;
  const { moments } = passage;
  const lines: string[] = [];
  const time = (moment: PassageMoment) => dayAndClockText(moment.timeMs, language);
  const windy = highest(moments, ({ weather }) => weather.wind?.value.speed);
  const wind = windy?.weather.wind?.value;
  if (windy && wind) {
    const knots = Math.round(wind.speed);
    const from = formatLetters(compass8(wind.direction), language);
    const isWhole = moments.every(({ weather }) => weather.wind);
    lines.push(
      t(isWhole ? texts.strongestWind : texts.strongestKnown, {
        wind: knots,
        from,
        force: beaufort(knots).force,
        time: time(windy),
      }),
    );
    const gust = highest(moments, ({ weather }) => weather.wind?.value.gust)?.weather.wind?.value.gust;
    if (gust != null) lines.push(t(texts.gusts, { gust: Math.round(gust) }));
    if (moments.some(({ weather }) => weather.wind && weather.wind.value.gust === null))
      lines.push(t(texts.gustsUnknown));
  }
  const rough = highest(moments, ({ weather }) => weather.sea?.value.height);
  if (rough?.weather.sea) {
    const height = formatNumber(rough.weather.sea.value.height, 1, language);
    const isWhole = moments.every(({ weather }) => weather.sea);
    lines.push(t(isWhole ? texts.highestSea : texts.highestKnown, { height, time: time(rough) }));
  }
  const unknown = unknownLines(facts, language);
  // They stand with the worst first.
  const met = (check?.alerts ?? []).filter(
    ({ isMet, day }, i, all) => isMet && all.findIndex((alert) => alert.isMet && alert.day === day) === i,
  );
  if (met.length > 0) {
    const what = met
      .slice(0, MOST_DAYS)
      .map(
        (alert) =>
          `${alert.waypointName}, ${dayAndClockText(alert.timeMs, language)} (${reasonsText(alert, t)})`,
      );
    lines.push(t(texts.beyondLimits, { what: what.join(' · ') }));
  } else if (check && unknown.length === 0 && check.unknown.length === 0 && !check.isTooEarly)
    lines.push(t(texts.withinLimits));
  const elsewhere = new Set(check?.alerts.flatMap(({ isMet, day }) => (isMet ? [] : [day])));
  if (elsewhere.size > 0) {
    const days = [...elsewhere].sort().map((day) => dayText(utcMs(`${day}T00:00`), language));
    lines.push(t(texts.elsewhere, { days: days.join(', ') }));
  }
  return [...lines, ...unknown];
}

/** What no forecast tells, and what the months usually bring there. */
function unknownLines({ passage, climatology }: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const gaps = gapsText(passage, language);
  const blind = passage.moments.filter(({ weather }) => !weather.wind);
  const there = blind[Math.floor(blind.length / 2)];
  const month = there && new Date(there.timeMs).getUTCMonth() + 1;
  const usual = there && month && climatology && climateAt(climatology, there.lat, there.lng, month);
  if (!there || !usual) return gaps;
  return [
    ...gaps,
    t(texts.usual, {
      month: formatDate(there.timeMs, { month: 'long', timeZone: 'UTC' }, language),
      wind: Math.round(usual.windSpeed),
      from: formatLetters(compass8(usual.windDirection), language),
      gales: Math.round(usual.galesPercent),
    }),
  ];
}

function bestWindow({ passage, check }: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const found = check ? quietDays(passage, check) : 'unknown';
  if (found === 'unknown') return [];
  if (!found) return [t(texts.noQuietDays)];
  return [t(texts.quietDays, { from: dayText(found.fromMs, language), to: dayText(found.toMs, language) })];
}
