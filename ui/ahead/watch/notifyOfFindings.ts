import { mayNotify, notify } from '../../core/alarm/notify';
import { formatLetters } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { departureOf } from '../../planning/passage/usePassagePlan';
import { reasonText } from '../../routing/departures/reasonText';
import { verdicts } from '../../routing/texts';
import { notifiedDangers, type RouteFindings } from '../danger/useRouteWatch';
import { alertText, changeText, predictiveAlertText } from '../danger/watchTexts';
import { type NotifiableWeather, weatherToNotify } from '../danger/weatherToNotify';
import { hoursUntil, windRange } from './findWeatherWindows';
import { notifiedWindows, windowsToNotify } from './notifiedWindows';
import { subjectOf } from './predictiveAlerts';
import { predictive } from './predictiveTexts';
import { isPraiseworthy, type WindowsFound } from './windowsToLeave';

/** Maximum number of warnings in a notification, which shows only a few lines. */
const MAX_WARNINGS = 3;

/**
 * The `strain` for alerts that aren't about an exceeded limit. For all others `strain` is the weather's share of the danger
 * limit. These values are so low that weather beyond the danger limit counts as clearly worse, and is notified too if a
 * later check finds it.
 */
const PREDICTED_STRAIN = { danger: 0.66, warning: 0.33 };

type Line = NotifiableWeather & { text(t: TextLookup): string };

function linesOf({ alerts, gales, changes, predictiveAlerts }: RouteFindings): Line[] {
  const warnings = alerts.filter(({ severity }) => severity === 'warning');
  return [
    ...[...gales, ...warnings].map((alert) => ({ ...alert, text: (t: TextLookup) => alertText(alert, t) })),
    ...changes.map((change) => ({
      ...change,
      strain: PREDICTED_STRAIN[change.severity],
      text: (t: TextLookup) => changeText(change, t),
    })),
    ...predictiveAlerts
      .filter(({ isQuiet }) => !isQuiet)
      .map((alert) => ({
        ...alert,
        ...alert.gale,
        strain: alert.strain ?? PREDICTED_STRAIN[alert.severity],
        subject: subjectOf(alert),
        text: (t: TextLookup) => predictiveAlertText(alert, t),
      })),
  ];
}

/**
 * Notifies the sailor of new alerts and weather windows. Does nothing without permission: the findings then don't count
 * as notified.
 */
export function notifyOfFindings(findings: RouteFindings): void {
  if (!mayNotify()) return;
  notifyPredictiveAlerts(findings);
  notifyWeatherWindows(findings);
}

/** Unique for each check: a later notification with the same tag would replace this one. */
const tagOf = (kind: string, { checkedAt }: RouteFindings) => `${kind}-${checkedAt}`;

/** ", until Sat 26 Dec 10:00 UTC", for a gale whose end is known. */
const endOf = ({ timeMs, untilMs = timeMs }: Line, t: TextLookup) =>
  untilMs > timeMs ? t(predictive.until, { time: dayAndClockText(untilMs, contentLanguage()) }) : '';

function notifyPredictiveAlerts(findings: RouteFindings) {
  const { checkedAt, passage } = findings;
  const isWaiting =
    !passage.isUnderWay && passage.departureMs === departureOf({ departureMs: null }, checkedAt);
  const { news, notified } = weatherToNotify(linesOf(findings), notifiedDangers.read(), checkedAt, isWaiting);
  notifiedDangers.write(notified);
  if (news.length === 0) return;
  const t = textsIn(contentLanguage());
  const dangers = news.filter(({ severity }) => severity === 'danger');
  const warnings = news.filter(({ severity }) => severity === 'warning');
  const hiddenCount = warnings.length - MAX_WARNINGS;
  const lines = [
    ...dangers.map((line) => t(predictive.danger, { message: line.text(t) + endOf(line, t) })),
    ...warnings.slice(0, MAX_WARNINGS).map(({ text }) => t(predictive.warn, { message: text(t) })),
  ];
  if (hiddenCount > 0) lines.push(t(predictive.more, { count: hiddenCount }));
  notify({
    title: t(predictive.notification),
    body: lines.join('\n'),
    tag: tagOf('predictive-alert', findings),
    stays: dangers.length > 0,
  });
}

function notifyWeatherWindows(findings: RouteFindings) {
  const { windows, isSailing, checkedAt } = findings;
  const fairWindows = windows.weatherWindows.filter(isPraiseworthy);
  const { news, keys } = windowsToNotify(fairWindows, notifiedWindows.read());
  notifiedWindows.write(keys);
  if (news.length === 0) return;
  const t = textsIn(contentLanguage());
  const isExcellent = news.some(({ quality }) => quality === 'excellent');
  notify({
    title: t(isExcellent ? predictive.windowExcellentTitle : predictive.windowGoodTitle),
    body: news.map((window) => windowText(window, isSailing, checkedAt, t)).join('\n'),
    tag: tagOf('weather-opportunity', findings),
    stays: isExcellent,
  });
}

function windowText(
  window: WindowsFound['weatherWindows'][number],
  isSailing: boolean,
  nowMs: number,
  t: TextLookup,
): string {
  const { startMs, durationHours, dominantWindDir, maxWaveHeight, departure } = window;
  const hours = hoursUntil(window, nowMs);
  const time = dayAndClockText(startMs, contentLanguage());
  const when = hours === 0 ? t(predictive.windowNow) : t(predictive.favourableIn, { hours, time });
  const from = formatLetters(dominantWindDir, contentLanguage());
  const values = { when, wind: windRange(window), from, waves: maxWaveHeight, hours: durationHours };
  const leave = {
    time: dayAndClockText(departure.departureTime.getTime(), contentLanguage()),
    verdict: [t(verdicts[departure.verdict]), reasonText(departure, t)].filter(Boolean).join(' · '),
  };
  return t(predictive.windowSummary, values) + (isSailing ? '' : t(predictive.windowDeparture, leave));
}
