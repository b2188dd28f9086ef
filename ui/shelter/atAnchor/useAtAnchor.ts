import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { HeadFigure } from '../../core/feature';
import type { KnownHarbour } from '../../harbours/nearWay/knownHarbours';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';

export interface AtAnchor {
  /** Where the boat lies, rounded to some 100 m. Null while she is under way, and before her first position. */
  position: LatLng | null;
  /** The nearest known anchorage within a mile. */
  anchorage: KnownHarbour | null;
  /** Whether a port or marina lies within half a mile, nearer than any anchorage. Null until it is known. */
  isInHarbour: boolean | null;
  /** The anchor alarm is on, or the boat lies at a known anchorage and the chart shows harbours. */
  isAtAnchor: boolean;
  /** Protection from 0 to 100, now and in the least sheltered of the next 24 hours; null while unknown. */
  score: number | null;
  lowestScore: number | null;
  /** Waves will run into the anchorage within 24 hours, which makes it untenable whatever the score. */
  isRolling: boolean;
  /** The sailor has closed the panel. It opens again at the next stop. */
  isDismissed: boolean;
}

export const UNDER_WAY: AtAnchor = {
  position: null,
  anchorage: null,
  isInHarbour: null,
  isAtAnchor: false,
  score: null,
  lowestScore: null,
  isRolling: false,
  isDismissed: false,
};

/** Where the boat lies, and how well she is sheltered there. Kept up to date by `followAnchorage`. */
export const useAtAnchor = create<AtAnchor>()(() => UNDER_WAY);

export const useIsAnchoragePanelShown = () => useAtAnchor((s) => s.isAtAnchor && !s.isDismissed);

export const dismissAnchorage = () => useAtAnchor.setState({ isDismissed: true });

/** "80 → 30 %": the protection now, and at worst within 24 hours; "80 → -- %" if part of that time is unknown. */
export function useProtectionFigure(): HeadFigure {
  const { score, lowestScore, isRolling } = useAtAnchor();
  if (score === null) return { text: '-- %' };
  if (lowestScore === null) return { text: `${score} → -- %`, signal: 'warn' };
  const text = lowestScore < score ? `${score} → ${lowestScore} %` : `${score} %`;
  if (lowestScore >= PROTECTION_ALERT_THRESHOLD && !isRolling) return { text };
  return { text, signal: lowestScore < PROTECTION_ALERT_THRESHOLD / 2 ? 'danger' : 'warn' };
}
