import { compass8 } from '../../common/compass';
import { maxBy } from '../../common/maxBy';
import { haversineNm, type LatLng } from '../../common/sphere';
import { HOUR_MS, utcMs } from '../../common/utcTime';
import { cycloneDayLines } from '../ahead/danger/cycloneDays';
import type { RouteAlertCheck, RouteForecastAlert } from '../ahead/danger/routeDanger';
import { weather } from '../ahead/danger/texts';
import { reasonsText } from '../ahead/danger/watchTexts';
import type { MhwAlert } from '../climate/heatwaves/heatwaves';
import { CATEGORY_TEXTS, heatwaves as heatwaveTexts } from '../climate/heatwaves/heatwaveTexts';
import { formatDaysHoursMinutes } from '../core/i18n/durations';
import { formatDate, formatLatLng, formatLatLng2, formatLetters, formatNumber } from '../core/i18n/format';
import type { ContentLanguage } from '../core/i18n/language';
import { type Text, textsIn } from '../core/i18n/texts';
import { dayAndClockText, dayText } from '../core/i18n/times';
import { beaufort } from '../core/i18n/weatherNames';
import { type Climatology, climateAt } from '../geo/climate/climatology';
import { cycloneBasinsOn, cycloneSeason } from '../geo/climate/stormSeasons';
import { place } from '../harbours/harbourTexts';
import type { HarbourNearWay } from '../harbours/nearWay/harboursNearWay';
import { barsOn } from '../harbours/pilot/isBehindBar';
import { openingText } from '../planning/passage/dangerTexts';
import type { RoutePoint } from '../planning/routes/alongRoute';
import { breakingBarOn } from '../routing/departures/barState';
import { leaveByText, reasonText } from '../routing/departures/reasonText';
import type { IsochroneDepartureWindow } from '../routing/isochroneResult';
import { gapsText } from '../routing/passage/gapsText';
import { arrivalText, durationText } from '../routing/passage/passageTimes';
import { nameOfBerth } from '../routing/passage/pointsOfPassage';
import type { Passage } from '../routing/passage/simulatePassage';
import { isTypicalBoat } from '../routing/polar/builtinPolars';
import { type Polar, speedsKey } from '../routing/polar/polar';
import { isOfKind } from '../routing/reasons';
import { reasonsAgainst } from '../routing/reasonsAgainst';
import { departures, polars, verdicts } from '../routing/texts';
import { reached, withoutGusts } from '../weather/assessmentTexts';
import { bySource } from '../weather/at/weatherAt';
import { synopticSummary } from '../weather/pressure/pressureTexts';
import type { SynopticSnapshot } from '../weather/pressure/synopticSnapshot';
import { briefing, plainTexts as texts } from './briefingTexts';
import { quietDays } from './quietDays';

/** The facts about a passage before it begins, from which every form of the briefing is made. */
export interface BriefingFacts {
  passage: Passage;
  /** The verdict on the planned departure. */
  judged: IsochroneDepartureWindow;
  /** Where the weather of the coming days exceeds the sailor's limits; null until that is computed. */
  check: RouteAlertCheck | null;
  speedKn: number;
  /** Null if the passage is calculated with the planned speed. */
  polar: Polar | null;
  /** Usual weather, for the part of the passage beyond the forecast. */
  climatology: Climatology | null;
  refuges: readonly HarbourNearWay[];
  /** The planned departure has passed. */
  isPast: boolean;
  /** Highs and lows at the departure; null without a forecast for the area. */
  synopsis: SynopticSnapshot | null;
  /** Waypoints in a marine heatwave; null without a current observation. */
  heatwaves: readonly MhwAlert[] | null;
}

/** Minimum distance of a harbour of refuge from the start and the end of the passage. */
const AT_END_NM = 5;
/** Maximum number of highs and lows that are named. */
const MAX_CENTRES = 3;
const MAX_HOT_WAYPOINTS = 3;
/** Maximum number of alerts that are named, each with its place and hour. */
const MAX_ALERTS = 4;
/** Maximum change of the pressure on the way that counts as steady. */
const STEADY_HPA = 5;

/** When the passage begins, and on the way also where. */
export function startText(
  passage: Passage,
  waypoints: readonly RoutePoint[],
  language: ContentLanguage,
): string {
  const { departureMs, isFromBoat, isUnderWay, moments } = passage;
  const t = textsIn(language);
  const time = dayAndClockText(departureMs, language);
  const [boat] = moments;
  if (!isFromBoat || !boat) return t(briefing.leaving, { time });
  const place = nameOfBerth(passage, waypoints) ?? formatLatLng2(boat.lat, boat.lng);
  return t(isUnderWay ? briefing.underWay : briefing.leavingBerth, { time, place });
}

/** The reasons for the verdict, and the bars on the way, in one sentence. */
export function verdictText(facts: BriefingFacts, language: ContentLanguage): string {
  const { passage, judged, check, isPast } = facts;
  const t = textsIn(language);
  if (isPast) return t(briefing.passed);
  const toldBar = judged.route && breakingBarOn(judged.route)?.name; // the reasons say so already
  const bars = barsOn(passage.moments).flatMap((bar) => (bar.name === toldBar ? [] : openingText(bar, t)));
  if (judged.verdict === 'GO') {
    const reachesWarnings = judged.reachesWarnings || (check !== null && metAlertsOf(check).length > 0);
    const favourable = passage.isUnderWay ? briefing.favourableAhead : briefing.favourable;
    return [
      t(reachesWarnings ? departures.reachesWarnings : favourable),
      ...leaveByText(judged, t),
      ...bars,
    ].join(' · ');
  }
  const isTooEarly = judged.reason === 'noWeather' && check?.isTooEarly;
  const reasons = isTooEarly
    ? [t(weather.tooEarly), reasonText({ ...judged, reason: undefined }, t)]
    : [reasonText(judged, t)];
  return [...reasons, ...bars].filter(Boolean).join(' · ');
}

const section = (title: string, lines: readonly string[]) =>
  lines.length > 0 ? [`**${title}**`, ...lines, ''] : [];

/** The passage and the weather of the coming days. */
function passageSections(facts: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  return [
    ...section(t(texts.synopsis), synopsisLines(facts, language)),
    ...section(t(texts.windAndSea), windAndSeaLines(facts, language)),
    ...section(t(texts.bestWindow), quietDaysLines(facts, language)),
    ...section(t(texts.heatwaves), heatwaveLines(facts, language)),
  ];
}

/** The briefing in sentences, as markdown, without a language model. It names whatever is unknown. */
export function plainBriefing(facts: BriefingFacts, language: ContentLanguage): string {
  const t = textsIn(language);
  const { judged, isPast } = facts;
  const recommendation = isPast
    ? t(briefing.passed)
    : `**${t(verdicts[judged.verdict])}** · ${verdictText(facts, language)}`;
  return [
    ...passageSections(facts, language),
    ...section(t(texts.refuges), refugeLines(facts, language)),
    ...section(t(texts.recommendation), [recommendation]),
  ]
    .join('\n')
    .trim();
}

/** The same for paper, where the harbours of refuge and the verdict have a place of their own. */
export const plainBriefingOnPaper = (facts: BriefingFacts, language: ContentLanguage): string =>
  passageSections(facts, language).join('\n').trim();

/** Names up to three harbours of refuge, spread along the way. */
function refugeLines({ refuges, passage }: BriefingFacts, language: ContentLanguage): string[] {
  const ends = [passage.moments[0], passage.moments.at(-1)];
  const isOnTheWay = ({ lat, lng }: LatLng) =>
    ends.every((end) => end && haversineNm(lat, lng, end.lat, end.lng) > AT_END_NM);
  const harbours = refuges.filter(isOnTheWay);
  const t = textsIn(language);
  const names = [1 / 6, 1 / 2, 5 / 6].flatMap((part) => {
    const harbour = harbours[Math.floor(part * harbours.length)];
    if (!harbour) return [];
    return harbour.hasBar ? `${harbour.name} (${t(place.breaks)})` : harbour.name;
  });
  if (names.length === 0) return [];
  return [t(texts.refugeNames, { names: [...new Set(names)].join(' · ') })];
}

/** Distance, duration and arrival, the pressure trend, highs and lows. */
function synopsisLines(
  { passage, speedKn, polar, synopsis }: BriefingFacts,
  language: ContentLanguage,
): string[] {
  const t = textsIn(language);
  const { departureMs, arrivalMs, distanceNm, plannedHours } = passage;
  const hours = (arrivalMs - departureMs) / HOUR_MS;
  const { motoringHours } = passage.outcome.optimizedRoute;
  // The polar is named only if more than a minute of the passage is computed with it.
  const isByPolar = polar !== null && hours - plannedHours > 1 / 60;
  const polarName =
    polar && (isTypicalBoat(speedsKey(polar)) ? `${polar.name}, ${t(polars.typical)}` : polar.name);
  const by = isByPolar ? t(texts.byPolar, { polar: polarName ?? '' }) : t(texts.bySpeed, { speed: speedKn });
  return [
    t(texts.passage, {
      nm: distanceNm.toFixed(0),
      hours: durationText(passage),
      by,
      arrival: arrivalText(passage, language),
    }),
    ...(motoringHours > 0 ? [t(texts.underEngine, { hours: formatDaysHoursMinutes(motoringHours) })] : []),
    ...cycloneBasinsOn(passage.legs.flatMap(({ sailed }) => sailed)).map(
      (basin) => `${t(cycloneSeason(basin))}.`,
    ),
    ...pressureLines(passage, language),
    ...(synopsis?.centers ?? []).slice(0, MAX_CENTRES).map(({ type, lat, lng, pressure }) =>
      t(type === 'H' ? synopticSummary.high : synopticSummary.low, {
        hPa: pressure,
        place: formatLatLng(lat, lng, 0),
      }),
    ),
  ];
}

/** The largest fall in a series of pressures. */
function largestFall(pressures: readonly number[]) {
  let highest = pressures[0] ?? 0;
  let fall = { from: highest, to: highest };
  for (const hPa of pressures) {
    highest = Math.max(highest, hPa);
    if (highest - hPa > fall.from - fall.to) fall = { from: highest, to: hPa };
  }
  return fall;
}

/** The largest fall of the pressure on the way that one source has; without one its rise, or that it is steady. */
function pressureLines({ moments }: Passage, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const hours = moments.map(({ weather }) => bySource(weather.pressure));
  const sources = [...new Set(hours.flatMap((said) => Object.keys(said)))];
  const series = sources.map((source) => hours.flatMap((said) => said[source] ?? []));
  const falls = series.map(largestFall);
  const fall = maxBy(falls, ({ from, to }) => from - to);
  const longest = maxBy(series, ({ length }) => length) ?? [];
  const [first = 0, last = first] = [longest[0], longest.at(-1)];
  const line = (text: Text, from: number, to: number) =>
    t(text, { from: Math.round(from), to: Math.round(to) });
  const trend = () => {
    if (fall && fall.from - fall.to > STEADY_HPA) return line(texts.pressureFalls, fall.from, fall.to);
    return line(last - first > STEADY_HPA ? texts.pressureRises : texts.pressureSteady, first, last);
  };
  return [
    ...(longest.length > 0 ? [trend()] : []),
    ...(moments.some(({ weather }) => !weather.pressure) ? [t(texts.pressureUnknown)] : []),
  ];
}

/** Category from which a heatwave strengthens storms. */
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
      .slice(0, MAX_HOT_WAYPOINTS)
      .map(({ waypointName, category }) => `${waypointName} (${t(CATEGORY_TEXTS[category])})`)
      .join(', ');
  return [
    `${t(heatwaveTexts.observed, { day })}.`,
    ...(severe.length > 0 ? [t(texts.severeHeat, { count: severe.length, names: names(severe) })] : []),
    ...(mild.length > 0 ? [t(texts.mildHeat, { count: mild.length, names: names(mild) })] : []),
  ];
}

function windAndSeaLines(facts: BriefingFacts, language: ContentLanguage): string[] {
  const gaps = gapLines(facts, language);
  return [
    ...windLines(facts.passage, language),
    ...seaLines(facts.passage, language),
    ...limitLines(facts, gaps.length === 0, language),
    ...gaps,
  ];
}

function windLines({ moments, outcome }: Passage, language: ContentLanguage): string[] {
  const t = textsIn(language);
  const strongest = maxBy(moments, ({ weather }) => weather.wind?.value.speed);
  const wind = strongest?.weather.wind?.value;
  if (!strongest || !wind) return [];
  const knots = Math.round(wind.speed);
  const isKnownThroughout = moments.every(({ weather }) => weather.wind);
  const lines = [
    t(isKnownThroughout ? texts.strongestWind : texts.strongestKnown, {
      wind: knots,
      from: formatLetters(compass8(wind.direction), language),
      force: beaufort(knots).force,
      time: dayAndClockText(strongest.timeMs, language),
    }),
  ];
  const { windiest, maxWind } = outcome.optimizedRoute;
  if (windiest && maxWind > wind.speed + 1 && windiest.time > strongest.timeMs) {
    const place = formatLatLng2(windiest.lat, windiest.lng);
    lines.unshift(t(texts.blowsAtEnd, { wind: Math.round(maxWind), place }));
  }
  const gust = maxBy(moments, ({ weather }) => weather.wind?.value.gust)?.weather.wind?.value.gust;
  if (gust != null) lines.push(t(texts.gusts, { gust: Math.round(gust) }));
  if (moments.some(({ weather }) => weather.wind && weather.wind.value.gust === null))
    lines.push(t(texts.gustsUnknown));
  return lines;
}

function seaLines({ moments }: Passage, language: ContentLanguage): string[] {
  const roughest = maxBy(moments, ({ weather }) => weather.sea?.value.height);
  if (!roughest?.weather.sea) return [];
  const isKnownThroughout = moments.every(({ weather }) => weather.sea);
  const height = formatNumber(roughest.weather.sea.value.height, 1, language);
  const time = dayAndClockText(roughest.timeMs, language);
  return [textsIn(language)(isKnownThroughout ? texts.highestSea : texts.highestKnown, { height, time })];
}

/** The alerts that the boat meets, also on days with worse weather elsewhere on her leg. */
const metAlertsOf = ({ alerts }: RouteAlertCheck): RouteForecastAlert[] =>
  alerts.flatMap((alert) => (alert.isMetByBoat ? alert : (alert.alertMetByBoat ?? [])));

/**
 * Whether the verdict tells a danger that reaches none of the sailor's limits: a cyclone, a falling pressure, a gale that no
 * forecast has, or one if his limits are high. Weather within the limits then isn't "nothing".
 */
const hasOtherDangers = (judged: IsochroneDepartureWindow, check: RouteAlertCheck): boolean =>
  metAlertsOf(check).length === 0 && reasonsAgainst(judged).some(isOfKind('badWeather', 'danger', 'cyclone'));

/** Lines on weather beyond the sailor's limits: what the boat meets, then the days when it occurs elsewhere on the route. */
function limitLines(
  { check, judged }: BriefingFacts,
  hasNoGaps: boolean,
  language: ContentLanguage,
): string[] {
  if (!check) return [];
  const t = textsIn(language);
  const lines: string[] = [];
  // The alerts are sorted with the worst first: this keeps the worst of each day.
  const metAlerts = metAlertsOf(check);
  const worstOfDays = metAlerts.filter(
    ({ day }, i) => metAlerts.findIndex((alert) => alert.day === day) === i,
  );
  if (worstOfDays.length > 0) {
    const alertText = (alert: RouteForecastAlert) =>
      `${alert.waypointName}, ${dayAndClockText(alert.timeMs, language)} (${reasonsText(alert, t)})`;
    const told = worstOfDays.slice(0, MAX_ALERTS).sort((a, b) => a.timeMs - b.timeMs);
    const reasons = told.map(alertText).join(' · ');
    const isDanger = told.some(({ severity }) => severity === 'danger');
    lines.push(t(isDanger ? reached.danger : reached.warning, { reasons }));
  } else if (
    hasNoGaps &&
    check.unknown.length === 0 &&
    check.knownUntilMs !== null &&
    !check.isTooEarly &&
    !hasOtherDangers(judged, check)
  ) {
    lines.push(check.lacksGusts ? `${t(withoutGusts.withinLimits)}.` : t(texts.withinLimits));
  }
  const dangersElsewhere = check.alerts.filter(
    ({ isMetByBoat, severity }) => !isMetByBoat && severity === 'danger',
  );
  const elsewhere = new Set(dangersElsewhere.map(({ day }) => day));
  if (elsewhere.size > 0) {
    const days = [...elsewhere].sort().map((day) => dayText(utcMs(`${day}T00:00`), language));
    lines.push(t(texts.elsewhere, { days: days.join(', ') }));
  }
  return lines;
}

/** Names the gaps in the forecast, and the climate's usual weather in the middle of them. */
function gapLines({ passage, climatology }: BriefingFacts, language: ContentLanguage): string[] {
  const lines = gapsText(passage, language);
  const unknownMoments = passage.moments.filter(({ weather }) => !weather.wind);
  const middle = unknownMoments[Math.floor(unknownMoments.length / 2)];
  if (!middle || !climatology) return lines;
  const month = new Date(middle.timeMs).getUTCMonth() + 1;
  const usual = climateAt(climatology, middle.lat, middle.lng, month);
  if (!usual) return lines;
  const usualText = textsIn(language)(texts.usual, {
    month: formatDate(middle.timeMs, { month: 'long', timeZone: 'UTC' }, language),
    wind: Math.round(usual.windSpeed),
    from: formatLetters(compass8(usual.windDirection), language),
    gales: Math.round(usual.galesPercent),
  });
  return [...lines, usualText];
}

function quietDaysLines({ passage, check, judged }: BriefingFacts, language: ContentLanguage): string[] {
  const t = textsIn(language);
  if (judged.cyclone || !check || hasOtherDangers(judged, check)) return [];
  const cyclones = cycloneDayLines(check.cycloneDays, language);
  const days = quietDays(passage, check);
  if (days === 'unknown') return cyclones;
  // Weather that only reaches the warning limits is neither quiet nor beyond limits.
  if (!days)
    return check.alerts.some(({ severity }) => severity === 'danger')
      ? [t(texts.noQuietDays), ...cyclones]
      : cyclones;
  const [from, to] = [dayText(days.fromMs, language), dayText(days.toMs, language)];
  const quiet = check.lacksGusts
    ? `${t(withoutGusts.withinLimits)} (${from} – ${to})`
    : t(texts.quietDays, { from, to });
  return [quiet, ...cyclones];
}
