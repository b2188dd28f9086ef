import { formatNumber } from '../../core/i18n/format';
import { inBothLanguages, type Text, type TextLookup, textsIn } from '../../core/i18n/texts';
import { clockText, dayAndClockText } from '../../core/i18n/times';
import { crossedText, openingText } from '../../planning/passage/dangerTexts';
import type { IsochroneDepartureWindow, RouteDangers, RoutedRoute } from '../isochroneResult';
import { factsOf, type WindowReason } from '../reasons';
import { dangersOf, reasonsAgainst } from '../reasonsAgainst';
import { departures as texts } from '../texts';
import { departureVerdict } from '../verdicts';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';
import { breakingBarOn } from './barState';
import { fixedBridgesOn } from './fixedBridges';

type JudgedDeparture = Omit<IsochroneDepartureWindow, 'departureTime' | 'label' | 'score' | 'rank'>;

/** "55 kts of wind, gusts of 70 kts, 6.6 m of sea" */
export function weatherText({ maxWind, maxGust, maxWave }: RoutedRoute, t: TextLookup): string {
  const metres = inBothLanguages((language) => formatNumber(maxWave, 1, language));
  const weather = [
    maxWind > 0 && t(texts.ofWind, { knots: Math.round(maxWind) }),
    maxGust > 0 && t(texts.ofGusts, { knots: Math.round(maxGust) }),
    maxWave > 0 && t(texts.ofSea, { metres }),
  ];
  return weather.filter(Boolean).join(', ');
}

const REASON_TEXTS: Record<Exclude<WindowReason, 'waits' | 'fixedBridge'>, Text> = texts;

/** The text of a reason, with the figures of the weather, danger or cyclone that it tells of. */
function textOf(
  key: WindowReason,
  { route, cyclone, zone = 0, closedLegs = [] }: Partial<JudgedDeparture>,
  t: TextLookup,
): string {
  if (key === 'waits') return ''; // they are listed one by one, with place and time
  if (key === 'fixedBridge')
    return route
      ? fixedBridgesOn(route)
          .map((bridge) => openingText(bridge, t))
          .join(' · ')
      : '';
  const dangerValues = route?.dangers?.[key as keyof RouteDangers];
  const name = cyclone?.name || t(texts.unnamed);
  if (key === 'cyclone' && cyclone?.nm !== undefined) {
    const time = inBothLanguages((language) => dayAndClockText(cyclone.atMs ?? 0, language));
    return t(texts.cycloneNear, { name, nm: Math.round(cyclone.nm), time });
  }
  const what = route ? weatherText(route, t) : '';
  const bar = (key === 'breakingBar' && route && breakingBarOn(route)?.name) || t(texts.someBar);
  return t(REASON_TEXTS[key], {
    what,
    name,
    bar,
    zone,
    crossed: crossedText(closedLegs, t),
    ...dangerValues,
  });
}

/** Until when a GO holds, if a tidal stream on the way becomes dangerous soon. */
export const leaveByText = (
  { verdict, leaveByMs }: Pick<JudgedDeparture, 'verdict' | 'leaveByMs'>,
  t: TextLookup,
): string[] =>
  verdict === 'GO' && leaveByMs !== undefined ? [t(texts.leaveBy, { time: clockText(leaveByMs) })] : [];

/**
 * Explains a verdict and rank: the reasons against a GO, and the share of the way that was judged. For a GO it says if the weather
 * reaches the sailor's warning limits, and until when to leave; otherwise it is empty.
 */
export function reasonText(window: JudgedDeparture, t: TextLookup): string {
  const { reason, route, coveredShare, verdict, isBeyondLimits } = window;
  if (verdict === 'CHECKING') return '';
  // A gale on the way is told first, whatever else speaks against the departure.
  const isGale =
    verdict === 'WAIT' &&
    reason !== 'climateRough' &&
    route !== null &&
    departureVerdict(route.safetyScore, route.maxWind, route.maxWave) === 'WAIT';
  const reasons = new Set<WindowReason>([
    ...(isGale ? (['rough'] as const) : []),
    ...(reason ? [reason] : []),
    // What hardly lowers the rank is told only as the main reason.
    ...(verdict === 'WAIT'
      ? [...(window.reasons ?? []).filter((key) => factsOf(key).alert === 'own'), ...dangersOf(window)]
      : reasonsAgainst(window).filter((key) => factsOf(key).tier > 1)),
    ...(window.zone ? (['zone'] as const) : []),
    ...(window.closedLegs ? (['closedLegs'] as const) : []),
    ...(route && fixedBridgesOn(route).length > 0 ? (['fixedBridge'] as const) : []),
  ]);
  if (coveredShare !== undefined) reasons.delete('weatherEnds'); // `partOnly` says the same
  return [
    ...(isBeyondLimits ? [t(texts.beyondLimits)] : []),
    ...(verdict === 'GO' && window.reachesWarnings ? [t(texts.reachesWarnings)] : []),
    ...leaveByText(window, t),
    ...[...reasons].map((key) => textOf(key, window, t)),
    ...(coveredShare === undefined
      ? []
      : [t(texts.partOnly, { percent: Math.min(99, Math.floor(100 * coveredShare)) })]),
    ...(route ? waitsOf(route) : []).map((wait) => waitText(wait, t)),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** One of the dangers of a way as a text, in both languages. */
export const dangerMessage = (key: WindowReason, way: Pick<JudgedDeparture, 'route' | 'cyclone'>): Text => [
  textOf(key, way, textsIn('en')),
  textOf(key, way, textsIn('fr')),
];

/**
 * Whether the verdict speaks against a passage, so that no view may say that all is well. Unknown gusts alone don't count: these
 * views tell them in their own words.
 */
export const isAdvisedAgainst = ({ verdict, reason }: Pick<JudgedDeparture, 'verdict' | 'reason'>): boolean =>
  verdict !== 'GO' && reason !== 'gustUnknown';
