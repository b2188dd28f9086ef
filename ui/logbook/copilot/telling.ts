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

interface Standing {
  severity: Severity;
  since: number;
  seenAt: number;
  /** As bad as it was told; null when it wasn't. */
  told: Severity | null;
}

/** Remembers what was told, so that each thing is told once, and again only when it has become worse. */
export class Telling {
  private readonly standing = new Map<string, Standing>();

  /** After a restart: what was told before it. */
  remember({ about, severity }: Finding, at: number): void {
    const before = this.standing.get(about);
    if (before && !isWorse(severity, before.severity)) return;
    this.standing.set(about, { severity, since: at, seenAt: at, told: severity });
  }

  /** What has to be told now. */
  news(findings: readonly Finding[], now: number): Finding[] {
    return findings.filter(({ about, severity }) => {
      const before = this.standing.get(about);
      const goneMs = before ? Math.abs(now - before.seenAt) : Number.POSITIVE_INFINITY;
      const goesOn = before && goneMs <= GAP_MS && !isWorse(severity, before.severity);
      const since = goesOn ? before.since : now;
      const told = before?.told && goneMs <= SAME_MS[before.told] ? before.told : null;
      const isSure = about === AT_ONCE || now - since >= STANDS_MS;
      const isNews = isSure && (told === null || isWorse(severity, told));
      this.standing.set(about, { severity, since, seenAt: now, told: isNews ? severity : told });
      return isNews;
    });
  }
}
