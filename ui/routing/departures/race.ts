import { formatNumber } from '../../core/i18n/format';
import { type IsochroneDepartureWindow, type Race, type RoutedRoute, trackOf } from '../isochroneResult';

/** A tidal race counts as dangerous if its stream and its waves reach these values. */
const MIN_STREAM_KN = 3;
const MIN_WAVE_M = 1.5;

/** The worst tidal race on a route: its strongest stream in a rough sea. Null if there is none. */
export function raceOn(route: RoutedRoute | null): Race | null {
  const [worst] = (route ? trackOf(route) : [])
    .map(({ currentVelocity = 0, waveHeight }) => ({ rate: currentVelocity, wave: waveHeight ?? 0 }))
    .filter(({ rate, wave }) => rate >= MIN_STREAM_KN && wave >= MIN_WAVE_M)
    .sort((a, b) => b.rate - a.rate);
  return worst ? { rate: formatNumber(worst.rate, 1), wave: formatNumber(worst.wave, 1) } : null;
}

/** The worst tidal race of a departure: the stored one, or else the one on its route. */
export const raceOf = ({ race, route }: Pick<IsochroneDepartureWindow, 'race' | 'route'>) =>
  race ?? raceOn(route);
