import type { TextLookup } from '../../core/i18n/texts';
import { type RoutedRoute, withUnknownSea } from '../isochroneResult';
import { isochrone as texts } from '../texts';

/** A score that knows the wind alone for part of the way says so, and must not look like a good one. */
export function scoreText(route: RoutedRoute, score: number, t: TextLookup): string | null {
  const atMost = withUnknownSea(route, String(score), '≤');
  return atMost && route.seaUnknownHours ? t(texts.scoreAtMost, { score: atMost }) : atMost;
}
