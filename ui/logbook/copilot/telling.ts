import { HOUR_MS } from '../../../common/utcTime';
import { type Finding, isWorse, type Severity } from './judge';

/** It stands for so long before it is told: a gust doesn't. */
const STANDS_MS = 2 * 60_000;
/** Told at once: there is little time, and single false soundings are already left out. */
const AT_ONCE = 'depth_sounder';
/** Looks are ten seconds apart; a sleeping window has fewer. */
const GAP_MS = 2 * 60_000;
/** What comes back within this time is still the same: the trade wind crosses 20 knots several times a day. */
const SAME_MS: Record<Severity, number> = { info: 12 * HOUR_MS, caution: 12 * HOUR_MS, warning: 3 * HOUR_MS };
/** After it the boat comes to another shoal. */
const SAME_SHOAL_MS = 20 * 60_000;

const SEVERITIES: readonly Severity[] = ['info', 'caution', 'warning'];

interface Standing {
  severity: Severity;
  since: number;
  seenAt: number;
  /**
   * When it was last as bad as this, or worse, of what was told. For each severity apart: a gale that has become a fresh
   * breeze for a day is over, and the next one is news.
   */
  toldAt: Readonly<Partial<Record<Severity, number>>>;
}

function isKnown(about: string, severity: Severity, { toldAt }: Standing, now: number): boolean {
  const sameMs = about === AT_ONCE ? SAME_SHOAL_MS : SAME_MS[severity];
  return Math.abs(now - (toldAt[severity] ?? Number.NEGATIVE_INFINITY)) <= sameMs;
}

/** Remembers what was told, so that each thing is told once, and again only when it has become worse. */
export class Telling {
  private readonly standing = new Map<string, Standing>();

  /** After a restart: what was told before it. */
  remember({ about, severity }: Finding, at: number): void {
    const before = this.standing.get(about)?.toldAt;
    const told = SEVERITIES.filter((level) => !isWorse(level, severity)).map((level) => [
      level,
      Math.max(at, before?.[level] ?? at),
    ]);
    const toldAt = { ...before, ...Object.fromEntries(told) };
    this.standing.set(about, { severity, since: at, seenAt: at, toldAt });
  }

  /** What has to be told now. */
  news(findings: readonly Finding[], now: number): Finding[] {
    return findings.filter(({ about, severity }) => {
      const before = this.standing.get(about);
      const goesOn = before && Math.abs(now - before.seenAt) <= GAP_MS && !isWorse(severity, before.severity);
      const since = goesOn ? before.since : now;
      const isSure = about === AT_ONCE || now - since >= STANDS_MS;
      const isNews = isSure && !(before && isKnown(about, severity, before, now));
      const present = SEVERITIES.filter(
        (level) => !isWorse(level, severity) && (isNews || (before && isKnown(about, level, before, now))),
      );
      const toldAt = { ...before?.toldAt, ...Object.fromEntries(present.map((level) => [level, now])) };
      this.standing.set(about, { severity, since, seenAt: now, toldAt });
      return isNews;
    });
  }
}
