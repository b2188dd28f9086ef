import type { TextLookup } from '../../core/i18n/texts';
import { type RoutedRoute, withUnknownSea } from '../isochroneResult';
import { isochrone as texts } from '../texts';

/** A score that doesn't know the sea or the gusts for part of the way says so, and must not look like a good one. */
export function scoreText(
  route: RoutedRoute,
  of: 'safetyScore' | 'comfortScore',
  t: TextLookup,
): string | null {
  const atMost = withUnknownSea(route, String(route[of]), '≤');
  if (atMost === null) return null;
  if (route.seaUnknownHours) return t(texts.scoreAtMost, { score: atMost });
  return of === 'safetyScore' && route.gustUnknownHours
    ? t(texts.scoreWithoutGusts, { score: atMost })
    : atMost;
}
