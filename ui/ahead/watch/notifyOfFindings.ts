import { mayNotify, notify } from '../../core/alarm/notify';
import { formatLetters } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { verdicts } from '../../routing/texts';
import { type NotifiableWeather, weatherToNotify } from '../danger/routeWatch';
import { notifiedDangers, type RouteFindings } from '../danger/useRouteWatch';
import { alertText, changeText, predictiveAlertText } from '../danger/watchTexts';
import { notifiedWindows, windowsToNotify } from './notifiedWindows';
import { predictive } from './predictiveTexts';
import { hoursUntil, windRange } from './weatherWindows';
import type { WindowsFound } from './windowsToLeave';

/** More lines than these no notification shows. */
const MOST_WARNINGS = 3;

/** An announcement is less than the weather itself that passes a limit, which is told after it. */
const ANNOUNCED_STRAIN = { danger: 0.66, warning: 0.33 };

type Line = NotifiableWeather & { text(t: TextLookup): string };

function linesOf({ alerts, changes, predictiveAlerts: announced }: RouteFindings): Line[] {
  return [
    ...alerts.map((alert) => ({ ...alert, text: (t: TextLookup) => alertText(alert, t) })),
    ...changes.map((change) => ({
      ...change,
      strain: ANNOUNCED_STRAIN[change.severity],
      text: (t: TextLookup) => changeText(change, t),
    })),
    ...announced.map((alert) => ({
      ...alert,
      strain: ANNOUNCED_STRAIN[alert.severity],
      isAtAnchor: alert.type === 'anchorage_exposure',
      text: (t: TextLookup) => predictiveAlertText(alert, t),
    })),
  ];
}

/** Notifies of what the sailor doesn't know yet. Where that isn't allowed nothing counts as told. */
export function notifyOfFindings(findings: RouteFindings): void {
  if (!mayNotify()) return;
  notifyPredictiveAlerts(findings);
  notifyWeatherWindows(findings);
}

/** What is told only once must not be replaced by what is told after it. */
const tagOf = (kind: string, { checkedAt }: RouteFindings) => `${kind}-${checkedAt}`;

function notifyPredictiveAlerts(findings: RouteFindings) {
  const { news, notified } = weatherToNotify(linesOf(findings), notifiedDangers.read(), findings.checkedAt);
  notifiedDangers.write(notified);
  if (news.length === 0) return;
  const t = textsIn(contentLanguage());
  const dangers = news.filter(({ severity }) => severity === 'danger');
  const warnings = news.filter(({ severity }) => severity === 'warning');
  const unnamed = warnings.length - MOST_WARNINGS;
  const lines = [
    ...dangers.map(({ text }) => t(predictive.danger, { message: text(t) })),
    ...warnings.slice(0, MOST_WARNINGS).map(({ text }) => t(predictive.warn, { message: text(t) })),
    ...(unnamed > 0 ? [t(predictive.more, { count: unnamed })] : []),
  ];
  notify({
    title: t(predictive.notification),
    body: lines.join('\n'),
    tag: tagOf('predictive-alert', findings),
    stays: dangers.length > 0,
  });
}

function notifyWeatherWindows(findings: RouteFindings) {
  const { windows, isSailing, checkedAt } = findings;
  const { news, keys } = windowsToNotify(windows.weatherWindows, notifiedWindows.read());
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
    verdict: t(verdicts[departure.verdict]),
  };
  return t(predictive.windowTold, values) + (isSailing ? '' : t(predictive.windowToldLeave, leave));
}
