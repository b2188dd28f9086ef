import { formatNumber } from '../../core/i18n/format';
import { type Race, type RoutedRoute, trackOf } from '../isochroneResult';

/** Knots of stream and metres of sea with which a tidal race breaks. */
const [STRONG_KN, ROUGH_M] = [3, 1.5];

/** The strongest stream that a passage meets with a sea running, for a text; null when it meets none. */
export function raceOn(route: RoutedRoute | null): Race | null {
  const [worst] = (route ? trackOf(route) : [])
    .map(({ currentVelocity = 0, waveHeight }) => ({ rate: currentVelocity, wave: waveHeight ?? 0 }))
    .filter(({ rate, wave }) => rate >= STRONG_KN && wave >= ROUGH_M)
    .sort((a, b) => b.rate - a.rate);
  return worst ? { rate: formatNumber(worst.rate, 1), wave: formatNumber(worst.wave, 1) } : null;
}
