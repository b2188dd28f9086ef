/*
 * Turns routing results into requests for the language model. explanationOf and planExplanation
 * are the entry points: they pick the tables and lines for a part, join them into one user message
 * in English, and let request add the system prompt, which sets the language of the answer. Small
 * formatters shared by the tables write a figure as unknown, or with a bound sign, where weather
 * data is missing, so that the model doesn't reason from gaps. Both entry points return null when
 * there is nothing to explain, and some helpers rely on that check.
 */
import { formatEtaHours } from '../../core/i18n/durations';
import { formatShortDay } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { arrivalOf } from '../departures/departureTimes';
import type { Advice } from '../departures/rankedDepartures';
import { reasonText } from '../departures/reasonText';
import type { EnsembleBundle, MemberRoute } from '../ensemble/ensembleBundle';
import {
  dependsOnUnknownStreams,
  type IsochroneDepartureWindow,
  type IsochroneResult,
  isOfClimate,
  type ParetoEntry,
  type RoutedRoute,
  type RoutePoint,
  trackOf,
  withUnknownSea,
} from '../isochroneResult';
import type { DeparturePlan } from '../planner/departurePlan';
import { shownComfort } from '../scores';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';
import { type Condition, type Explained, systemPrompt } from './instructions';

/** "Sun 06:00 UTC" */
const utcWeekdayHourLabel = (time: number) => {
  // The weekday must be taken in UTC like the hour, which is cut from the ISO string. In local
  // time the two could belong to different days near midnight.
  const date = new Date(time);
  const weekday = date.toLocaleDateString('en-US', { weekday: 'short', timeZone: 'UTC' });
  return `${weekday} ${date.toISOString().slice(11, 16)} UTC`;
};

/** Written for unknown figures, so that the language model doesn't take them for a calm. */
const UNKNOWN = 'unknown';

const row = (cells: readonly string[]) => `| ${cells.join(' | ')} |`;
/** The safety score, with a remark if some gusts are unknown. */
const safety = (route: RoutedRoute) =>
  score(route, route.safetyScore) + (route.gustUnknownHours ? ' (gusts unknown)' : '');

/**
 * toFixed writes a minus itself, so only the plus has to be added: 60 - 55 becomes "+5".
 */
const signed = (value: number) => `${value > 0 ? '+' : ''}${value.toFixed(0)}`;

/**
 * A single hour of unknown wind hides the maximum, since the strongest wind may have blown in that
 * hour.
 */
const wind = (route: RoutedRoute) => (route.windUnknownHours ? UNKNOWN : `${route.maxWind.toFixed(0)} kts`);
/**
 * Hours with unknown waves can only raise the maximum, so the known one is a lower bound, hence
 * "≥".
 */
const wave = (route: RoutedRoute) => withUnknownSea(route, `${route.maxWave.toFixed(1)} m`, '≥') ?? UNKNOWN;
/**
 * The reverse of the waves: rough water in the unknown hours could only lower a score, so the
 * known score is an upper bound, hence "≤".
 */
const score = (route: RoutedRoute, value: number) =>
  withUnknownSea(route, `${Math.round(value)}/100`, '≤') ?? UNKNOWN;
const comfort = (route: RoutedRoute) => score(route, shownComfort(route));

/** Table that compares the direct and the optimised route, for the language model. */
export function directVsOptimizedTable(result: IsochroneResult): string {
  const { directRoute: d, optimizedRoute: o, isPartialRoute } = result;
  // Positive if the optimised route is faster. The table shows the change in duration instead, so
  // the sign is turned round there: 12 h direct and 10 h optimised give 2 here and "-2h" in the
  // table.
  const saved = d.totalTimeHours - o.totalTimeHours;
  // A difference in time means something only if the optimised route arrives, the direct route's
  // duration rests on known wind, and no unknown stream affects the optimised one. The difference
  // in distance needs just the first of these.
  const isComparable = !isPartialRoute && !d.windUnknownHours && !dependsOnUnknownStreams(o);
  const rowWithoutDelta = (name: string, figure: (route: RoutedRoute) => string) =>
    row([name, figure(d), figure(o), '—']);
  return [
    '| Metric | Direct Route | Optimized Route | Delta |',
    '|--------|-------------|-----------------|-------|',
    row([
      'Distance',
      `${d.totalDistanceNm.toFixed(0)} NM`,
      `${o.totalDistanceNm.toFixed(0)} NM`,
      isPartialRoute ? UNKNOWN : `${signed(o.totalDistanceNm - d.totalDistanceNm)} NM`,
    ]),
    row([
      'Duration',
      d.windUnknownHours ? UNKNOWN : formatEtaHours(d.totalTimeHours),
      formatEtaHours(o.totalTimeHours),
      isComparable ? `${saved > 0 ? '-' : '+'}${formatEtaHours(Math.abs(saved))}` : UNKNOWN,
    ]),
    rowWithoutDelta('Avg Speed', (r) => (r.windUnknownHours ? UNKNOWN : `${r.avgSpeed.toFixed(1)} kts`)),
    rowWithoutDelta('Max Wind', wind),
    rowWithoutDelta('Max Wave', wave),
    rowWithoutDelta('Safety', safety),
    rowWithoutDelta('Comfort', comfort),
  ].join('\n');
}

/** Line that tells the model that a route ends at sea, so that it doesn't describe the route as short and fast. */
function partialLine({ isPartialRoute, isBarred, weatherTruncated, partialShortfallNm }: IsochroneResult) {
  if (!isPartialRoute) return '';
  // The order matters if both flags are set: a way barred by bad weather is named rather than the
  // end of the forecast.
  const reason = isBarred
    ? 'bad weather bars the way'
    : weatherTruncated
      ? 'the forecast ends there'
      : 'no way on was found';
  return (
    `\nThe optimized route is INCOMPLETE: it ends at sea, ${partialShortfallNm?.toFixed(0) ?? UNKNOWN} NM short of the ` +
    `destination (${reason}). Its figures tell of that part only. It saves no time, and no arrival is known.`
  );
}

/** Lines that tell the model to name the waits: a crew that doesn't wait meets bad weather or a foul tide. */
function waitLines({ optimizedRoute }: IsochroneResult): string {
  const lines = waitsOf(optimizedRoute).map((wait) => `- ${waitText(wait, textsIn('en'))}`);
  if (lines.length === 0) return '';
  return `\n\nOn the optimized route the boat HAS TO WAIT. Say where, for how long and until when:\n${lines.join('\n')}`;
}

const CHUNKS = 5;

/** The weather along the optimised route, divided into five parts. */
export function routeConditionsSummary({ optimizedRoute }: IsochroneResult): string {
  const points = trackOf(optimizedRoute);
  // Without this return the size would be 0 for an empty track, and the number of parts 0 / 0,
  // which is NaN.
  if (points.length === 0) return 'No route points.';
  // Rounded up, so there are at most five parts, but there can be fewer: 11 points give a size of
  // 3 and the four parts 3, 3, 3 and 2.
  const size = Math.ceil(points.length / CHUNKS);
  const mean = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
  // The value is computed before this check. For a part without known values it is NaN (mean) or
  // -Infinity (Math.max of nothing), and this keeps such numbers out of the prompt.
  const figure = (knownValues: readonly number[], value: number, decimals: number, unit: string) =>
    knownValues.length > 0 ? value.toFixed(decimals) + unit : UNKNOWN;
  const lineOf = (chunk: readonly RoutePoint[]) => {
    // flatMap drops the points whose value is null or undefined but keeps a 0, so a real calm
    // counts and a gap doesn't.
    const valuesOf = (field: 'tws' | 'waveHeight' | 'comfortScore') =>
      chunk.flatMap((point) => point[field] ?? []);
    const [winds, waves, comforts] = [valuesOf('tws'), valuesOf('waveHeight'), valuesOf('comfortScore')];
    // Points with hardly any current are left out, so the mean is that of the points with a
    // current, not of the whole part: speeds of 0, 1 and 2 give 1.5. If none remains, the line
    // doesn't mention a current.
    const currents = chunk.flatMap(({ currentVelocity = 0 }) =>
      currentVelocity > 0.05 ? currentVelocity : [],
    );
    const [first, last] = [chunk[0]?.time ?? 0, chunk.at(-1)?.time ?? 0];
    return (
      `- ${utcWeekdayHourLabel(first)} → ${utcWeekdayHourLabel(last)}: wind ${figure(winds, mean(winds), 0, ' kts')}, ` +
      `waves ${figure(waves, Math.max(...waves), 1, 'm')}, comfort ${figure(comforts, mean(comforts), 0, '/100')}` +
      (currents.length > 0 ? `, current ${mean(currents).toFixed(1)}kts` : '')
    );
  };
  return Array.from({ length: Math.ceil(points.length / size) }, (_, i) =>
    lineOf(points.slice(i * size, (i + 1) * size)),
  ).join('\n');
}

/** Lists the first five departures for the language model; empty if there are none. */
export function departureWindowsPromptLines(windows: readonly IsochroneDepartureWindow[]): string {
  if (windows.length === 0) return '';
  // The windows are taken in the order given; nothing is sorted here, so the caller decides which
  // five the model sees.
  const lines = windows.slice(0, 5).map((window) => {
    // Renamed because score is the name of the formatter in this module.
    const { rank, label, route, score: points } = window;
    // A window with a covered share gets its verdict and reason but no figures, even if it has a
    // route.
    if (window.coveredShare !== undefined) return `- #${rank} ${label}: ${judgement(window)}`;
    // A score of 0 counts as no route, even if the window carries one.
    const figures =
      route && points > 0
        ? `${formatEtaHours(route.totalTimeHours)}, safety ${safety(route)}`
        : 'no route found';
    return `- #${rank} ${label}: ${judgement(window)} — ${figures}`;
  });
  // The leading newline ends the last weather line, as explanationOf appends this text to the
  // summary without a separator.
  return ['\nDeparture windows (top 5):', ...lines].join('\n');
}

/** Tells the model which departure the program recommends, or that it recommends none, so that it doesn't recommend another. */
function recommendation({ best, mildest }: Advice<IsochroneDepartureWindow>): string {
  // A best departure takes precedence over the mildest one. With neither, as with the default
  // empty advice, the text is empty.
  if (best) return `Recommended departure, of all that were searched: ${best.label}, ${judgement(best)}`;
  if (!mildest) return '';
  return `NONE of these departures is a GO, and none is recommended. The mildest: ${mildest.label}, ${judgement(mildest)}`;
}

/** The verdict with its reason, so that the model doesn't invent one. */
function judgement(window: IsochroneDepartureWindow): string {
  // The reason is in English, like the rest of the message, whatever language the answer is to be
  // in.
  const reason = reasonText(window, textsIn('en'));
  return reason ? `${window.verdict} (${reason})` : window.verdict;
}

const countOf = (windows: readonly IsochroneDepartureWindow[], verdict: string) =>
  `${windows.filter((window) => window.verdict === verdict).length} ${verdict}`;
/**
 * A window with another verdict is in none of the three counts, so their sum can be lower than the
 * total given next to them.
 */
const countsOf = (windows: readonly IsochroneDepartureWindow[]) =>
  ['GO', 'CAUTION', 'WAIT'].map((verdict) => countOf(windows, verdict)).join(', ');

/** Table of the departures in a routing result, for the language model. */
export function departureWindowsTable(windows: readonly IsochroneDepartureWindow[]): string {
  const arrivalText = (arrival: number) => {
    const date = new Date(arrival);
    return `${formatShortDay(date.getTime(), 'en')} ${date.toISOString().slice(11, 16)}`;
  };
  return [
    '| # | Departure | ETA | Duration | Avg Wind | Max Wind | Comfort | Safety | Score | Verdict |',
    '|---|-----------|-----|----------|----------|----------|---------|--------|-------|---------|',
    ...windows.map((window) => {
      const { rank, label, route, score: points } = window;
      const arrival = arrivalOf(window);
      // The six dashes stand for the columns from ETA to Safety. Whoever adds or removes a figure
      // must also change this number, the heading and the separator row, or the cells shift under
      // the wrong headings.
      const figures =
        route && arrival !== null
          ? [
              arrivalText(arrival),
              formatEtaHours(route.totalTimeHours),
              `${route.meanWind?.toFixed(0) ?? '?'} kts`,
              wind(route),
              comfort(route),
              safety(route),
            ]
          : Array(6).fill('—');
      return row([String(rank), label, ...figures, points.toFixed(0), judgement(window)]);
    }),
  ].join('\n');
}

/** Table of the route variants, for the language model. */
export function paretoTable(front: readonly ParetoEntry[]): string {
  return [
    '| # | Duration | Distance | Safety | Comfort | Avg Speed | Note |',
    '|---|----------|----------|--------|---------|-----------|------|',
    ...front.map(({ route, timeHours, safetyScore, isKneePoint }, i) =>
      row([
        String(i + 1),
        formatEtaHours(timeHours),
        `${route.totalDistanceNm.toFixed(0)} NM`,
        score(route, safetyScore),
        comfort(route),
        `${route.avgSpeed.toFixed(1)} kts`,
        [
          ...(isKneePoint ? ['KNEE POINT'] : []),
          ...waitsOf(route).map((wait) => waitText(wait, textsIn('en'))),
        ].join('; '),
      ]),
    ),
  ].join('\n');
}

function paretoQuestion({ directRoute: direct, paretoFront: front }: IsochroneResult): string {
  const points = (entry: ParetoEntry) => entry.safetyScore + entry.comfortScore;
  // reduce has no initial value and would throw for an empty front; explanationOf checks for that
  // first. With equal sums of safety and comfort the later entry wins.
  const best = front.reduce((best, entry) => (points(entry) >= points(best) ? entry : best));
  // The time between the first variant and the one with the highest sum, not between the fastest
  // and the slowest of all: with 40 h for the first and 46 h for the best, the spread is 6 h. The
  // absolute value allows the best one to be quicker than the first.
  const hours = Math.abs(best.timeHours - (front[0]?.timeHours ?? 0));
  const duration = direct.windUnknownHours ? UNKNOWN : formatEtaHours(direct.totalTimeHours);
  return [
    `Direct route: ${duration}, ${direct.totalDistanceNm.toFixed(0)} NM, safety ${score(direct, direct.safetyScore)}, comfort ${comfort(direct)}`,
    '',
    `Pareto front (${front.length} variants, time spread: ${formatEtaHours(hours)}):`,
    paretoTable(front),
  ].join('\n');
}

function ensembleQuestion({ modelId, routes, partialCount, spread, riskMetrics }: EnsembleBundle): string {
  // toSorted returns a new array, so the routes in the bundle keep their order.
  const inOrder = routes.toSorted((a, b) => a.totalTimeHours - b.totalTimeHours);
  // Without a route this is undefined, and the filter at the end removes the line. If there is a
  // single member, it is named both as the fastest and as the slowest.
  const member = (name: string, route: MemberRoute | undefined) =>
    route &&
    `${name} member: ${formatEtaHours(route.totalTimeHours)}, max wind ${route.maxWind.toFixed(0)} kts, max wave ${route.maxWave.toFixed(1)} m`;
  // The leading 0 makes the result 0 instead of -Infinity when there are no samples, and then none
  // of the three risk lines appears.
  const highest = (field: 'pWind25' | 'pWind35' | 'windSpread') =>
    Math.max(0, ...riskMetrics.map((sample) => sample[field]));
  const hours = (value: number) => `${value.toFixed(1)}h`;
  // A condition that isn't met leaves false or undefined in the list, which filter(Boolean) drops.
  // A highest pWind25 of 0.12 is thus written as "12%", while one of 0.08 is not mentioned at all.
  return [
    `Model: ${modelId}`,
    `Members: ${routes.length}`,
    partialCount > 0 && `Members in which the boat is not known to arrive: ${partialCount}`,
    `ETA range: ${hours(spread.minTimeHours)} – ${hours(spread.maxTimeHours)} (mean ${hours(spread.meanTimeHours)})`,
    `Geographic spread at midpoint: ${spread.midpointSpreadNm.toFixed(1)} NM`,
    `Confidence: ${spread.confidence}`,
    member('Fastest', inOrder[0]),
    member('Slowest', inOrder.at(-1)),
    highest('pWind25') > 0.1 && `P(wind > 25kts): ${(100 * highest('pWind25')).toFixed(0)}%`,
    highest('pWind35') > 0.05 && `P(wind > 35kts): ${(100 * highest('pWind35')).toFixed(0)}%`,
    highest('windSpread') > 5 && `Max wind spread (p90-p10): ${highest('windSpread').toFixed(0)} kts`,
  ]
    .filter(Boolean)
    .join('\n');
}

/** Table of the departures in the planner. */
export function departurePlanTable({ entries }: DeparturePlan): string {
  return [
    '| # | Departure | Duration | Distance | Max Wind | Max Wave | Comfort | Safety | Fuel | Ensemble | Score | Verdict |',
    '|---|-----------|----------|----------|----------|----------|---------|--------|------|----------|-------|---------|',
    ...entries.map((entry) => {
      const { rank, label, route, score: points, ensemble } = entry;
      // Here eight dashes fill the columns from Duration to Ensemble, so this number too must
      // follow the headings. A route without a known arrival gets dashes like a missing one.
      const figures =
        route && arrivalOf(entry) !== null
          ? [
              formatEtaHours(route.totalTimeHours),
              `${route.totalDistanceNm.toFixed(0)} NM`,
              wind(route),
              wave(route),
              comfort(route),
              safety(route),
              route.fuelLiters === undefined ? '—' : `${Math.round(route.fuelLiters)}L`,
              ensemble?.spread.confidence ?? '—',
            ]
          : Array(8).fill('—');
      return row([String(rank), label, ...figures, points.toFixed(0), judgement(entry)]);
    }),
  ].join('\n');
}

/**
 * Upper limits for the length of an answer. The instructions ask for a number of words, so when
 * that number is raised, the limit here has to leave room for it.
 */
const TOKENS: Record<Explained, number> = { route: 500, pareto: 600, windows: 500, ensemble: 600, plan: 600 };

function request(
  part: Explained,
  content: string,
  language: ContentLanguage,
  holds: Partial<Record<Condition, boolean>> = {},
): LlmChatRequest {
  // Conditions that the caller doesn't mention count as not met, so their lines are missing from
  // the system prompt.
  return {
    systemPrompt: systemPrompt(part, language, holds),
    messages: [{ role: 'user', content }],
    temperature: 0.4,
    maxTokens: TOKENS[part],
  };
}

/**
 * The request for an explanation of one part of a routing result, such as its departures; null if there is nothing to explain.
 */
export function explanationOf(
  part: Exclude<Explained, 'plan'>,
  result: IsochroneResult,
  language: ContentLanguage,
  advice: Advice<IsochroneDepartureWindow> = {},
): LlmChatRequest | null {
  const { departureWindows: windows = [], paretoFront, ensemble } = result;
  const climate = isOfClimate(result);
  // Exactly one of the two holds, so the instructions for a forecast and those for climate data
  // never meet in one prompt.
  const source = { climate, forecast: !climate };
  if (part === 'route') {
    // The partial line and the waits are joined to the table without a separator because they
    // bring their own newlines and are empty when they don't apply. The recommendation is added
    // only if there are departures.
    const content = [
      'Route comparison:',
      directVsOptimizedTable(result) + partialLine(result) + waitLines(result),
      '',
      'Weather conditions along optimized route:',
      routeConditionsSummary(result) + departureWindowsPromptLines(windows),
      ...(windows.length > 0 ? [recommendation(advice)] : []),
    ].join('\n');
    const routeRequest = request(part, content, language, source);
    // The route's instructions are the only ones with this placeholder, so the other parts need no
    // replacement.
    return {
      ...routeRequest,
      systemPrompt: routeRequest.systemPrompt.replace('{objective}', result.config.objective),
    };
  }
  if (part === 'pareto') {
    // One variant with such a route is enough for the instructions to bring up the option.
    const matchEta = paretoFront.some((entry) => entry.matchEtaRoute !== null);
    return paretoFront.length === 0
      ? null
      : request(part, paretoQuestion(result), language, { ...source, matchEta });
  }
  if (part === 'windows') {
    const head = `Departure windows analysis (${windows.length} total: ${countsOf(windows)}):`;
    return windows.length === 0
      ? null
      : request(
          part,
          `${head}\n\n${departureWindowsTable(windows)}\n\n${recommendation(advice)}`,
          language,
          source,
        );
  }
  // Only the ensemble is left here. Its instructions have no conditional lines, so no conditions
  // are passed.
  return ensemble ? request(part, ensembleQuestion(ensemble), language) : null;
}

/** The request for an explanation of the departure planner's result; null if there are no departures. */
export function planExplanation(
  plan: DeparturePlan,
  language: ContentLanguage,
  advice: Advice<IsochroneDepartureWindow> = {},
): LlmChatRequest | null {
  const { entries, isClimate } = plan;
  if (entries.length === 0) return null;
  // The ensemble field has three states: undefined for a departure that isn't distant, null for a
  // distant one without ensemble data, and a bundle. One entry of each kind gives "2 distant
  // departures, 1 with ensemble data."
  const distant = entries.filter(({ ensemble }) => ensemble !== undefined);
  const withEnsemble = distant.filter(({ ensemble }) => ensemble !== null);
  const content = [
    `Departure planner comparison (${entries.length} dates: ${countsOf(entries)}):`,
    ...(distant.length > 0
      ? [`${distant.length} distant departures, ${withEnsemble.length} with ensemble data.`]
      : []),
    departurePlanTable(plan),
    recommendation(advice),
  ].join('\n');
  return request('plan', content, language, { climate: isClimate, forecast: !isClimate });
}
