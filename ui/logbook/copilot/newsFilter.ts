import { HOUR_MS } from '../../../common/utcTime';
import { type Finding, isWorse, type Severity } from './ruleBasedAdvice';

/** Minimum duration of a finding, such as a wind over 20 knots, before it is reported. Gusts are shorter. */
const MIN_DURATION_MS = 2 * 60_000;
/** The subject that is reported immediately. Shallow water leaves little time, and its rule already ignores false soundings. */
const IMMEDIATE = 'depth_sounder';
/**
 * A finding ends when no check has found it for this long. Checks come every ten seconds, but less often in a window in the
 * background.
 */
const MAX_GAP_MS = 2 * 60_000;
/** A finding that returns within this time isn't news: the trade wind crosses 20 knots several times a day. */
const REPEAT_MS: Record<Severity, number> = {
  info: 12 * HOUR_MS,
  caution: 12 * HOUR_MS,
  warning: 3 * HOUR_MS,
};
/** `REPEAT_MS` for the depth. It is shorter, because another shoal is news again. */
const REPEAT_SHOAL_MS = 20 * 60_000;

const SEVERITIES: readonly Severity[] = ['info', 'caution', 'warning'];

/** The present severity of a subject, and when it was reported. */
interface Subject {
  severity: Severity;
  /** Since when the subject has been at least this severe. */
  since: number;
  /** Time of the last check that found it. */
  seenAt: number;
  /**
   * For each severity that was reported, the time of the last check at which the subject was at least that severe. A
   * fresh breeze doesn't renew the time of a gale: so a gale that follows hours later is reported again.
   */
  reportedAt: Readonly<Partial<Record<Severity, number>>>;
}

/** Whether a subject was reported with this severity so recently that it isn't news. */
function wasReported(about: string, severity: Severity, { reportedAt }: Subject, now: number): boolean {
  const repeatMs = about === IMMEDIATE ? REPEAT_SHOAL_MS : REPEAT_MS[severity];
  return Math.abs(now - (reportedAt[severity] ?? Number.NEGATIVE_INFINITY)) <= repeatMs;
}

/**
 * Reports each finding of the copilot, which watches the instruments, once, and again only when it has become worse or returns
 * after a long time.
 */
export class NewsFilter {
  private readonly subjects = new Map<string, Subject>();

  /** Restores a finding that was reported before a restart. */
  remember({ about, severity }: Finding, timeMs: number): void {
    const previous = this.subjects.get(about)?.reportedAt;
    const levelTimes = SEVERITIES.filter((level) => !isWorse(level, severity)).map((level) => [
      level,
      Math.max(timeMs, previous?.[level] ?? timeMs),
    ]);
    const reportedAt = { ...previous, ...Object.fromEntries(levelTimes) };
    this.subjects.set(about, { severity, since: timeMs, seenAt: timeMs, reportedAt });
  }

  /** Returns the findings that are news. Call it with the findings of each check. */
  newFindings(findings: readonly Finding[], now: number): Finding[] {
    return findings.filter(({ about, severity }) => {
      const previous = this.subjects.get(about);
      const isContinuing =
        previous && Math.abs(now - previous.seenAt) <= MAX_GAP_MS && !isWorse(severity, previous.severity);
      const since = isContinuing ? previous.since : now;
      const isLasting = about === IMMEDIATE || now - since >= MIN_DURATION_MS;
      const isNews = isLasting && !(previous && wasReported(about, severity, previous, now));
      // The time is renewed for this severity and the milder ones, as far as they are reported now or were recently.
      const reportedLevels = SEVERITIES.filter(
        (level) =>
          !isWorse(level, severity) && (isNews || (previous && wasReported(about, level, previous, now))),
      );
      const reportedAt = {
        ...previous?.reportedAt,
        ...Object.fromEntries(reportedLevels.map((level) => [level, now])),
      };
      this.subjects.set(about, { severity, since, seenAt: now, reportedAt });
      return isNews;
    });
  }
}
