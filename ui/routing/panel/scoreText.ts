import type { TextLookup } from '../../core/i18n/texts';
import { type RoutedRoute, withUnknownSea } from '../isochroneResult';
import { shownComfort } from '../scores';
import { isochrone as texts } from '../texts';

/** A score as the views show it. The safety score is that of `useShownSafety`. */
export const displayedScore = (route: RoutedRoute, score: 'safetyScore' | 'comfortScore'): number =>
  score === 'comfortScore' ? shownComfort(route) : route.safetyScore;

/** Text of a score. If waves or gusts are partly unknown, it says so, because the true score may be lower. */
export function scoreText(
  route: RoutedRoute,
  score: 'safetyScore' | 'comfortScore',
  t: TextLookup,
): string | null {
  const atMost = withUnknownSea(route, String(displayedScore(route, score)), '≤');
  if (atMost === null) return null;
  if (route.seaUnknownHours) return t(texts.scoreAtMost, { score: atMost });
  return score === 'safetyScore' && route.gustUnknownHours
    ? t(texts.scoreWithoutGusts, { score: atMost })
    : atMost;
}
