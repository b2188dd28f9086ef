import { create } from 'zustand';
import type { LatLng } from '../../../common/sphere';
import type { HeadFigure } from '../../core/feature';
import type { KnownHarbour } from '../../harbours/nearWay/harboursNearWay';
import { PROTECTION_ALERT_THRESHOLD } from '../protection/alertThreshold';

interface AtAnchor {
  /** Where the boat lies, to some 100 m; null while she is under way, or nobody knows where she is. */
  at: LatLng | null;
  /** The nearest known anchorage within a mile. */
  anchorage: KnownHarbour | null;
  /** She lies at an anchorage, or watches over her anchor. */
  isAtAnchor: boolean;
  /** From 0 to 100, now and in the least sheltered of the next 24 hours; null while unknown. */
  score: number | null;
  lowest: number | null;
  /** A sea will come in that spoils the place, whatever the score. */
  isRolling: boolean;
  /** The sailor has put it away, until she lies elsewhere. */
  isDismissed: boolean;
}

export const UNDER_WAY: AtAnchor = {
  at: null,
  anchorage: null,
  isAtAnchor: false,
  score: null,
  lowest: null,
  isRolling: false,
  isDismissed: false,
};

/** How the place where the boat lies is sheltered. `followAnchorage` keeps it. */
export const useAtAnchor = create<AtAnchor>()(() => UNDER_WAY);

export const useIsAtAnchor = () => useAtAnchor((s) => s.isAtAnchor && !s.isDismissed);

export const dismissAnchorage = () => useAtAnchor.setState({ isDismissed: true });

/** "80 → 30 %": now, and at worst until tomorrow; "80 → -- %" where not all of the night is known. */
export function useProtectionFigure(): HeadFigure {
  const { score, lowest, isRolling } = useAtAnchor();
  if (score === null) return { text: '-- %' };
  if (lowest === null) return { text: `${score} → -- %`, signal: 'warn' };
  const text = lowest < score ? `${score} → ${lowest} %` : `${score} %`;
  if (lowest >= PROTECTION_ALERT_THRESHOLD && !isRolling) return { text };
  return { text, signal: lowest < PROTECTION_ALERT_THRESHOLD / 2 ? 'danger' : 'warn' };
}
