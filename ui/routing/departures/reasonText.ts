import type { TextLookup } from '../../core/i18n/texts';
import type { IsochroneDepartureWindow, WindowReason } from '../isochroneResult';
import { departures as texts } from '../texts';
import { waitsOf } from '../waits';
import { waitText } from '../waitText';
import { raceOf } from './race';
import { unscoredRisks } from './rankedDepartures';

type JudgedDeparture = Pick<
  IsochroneDepartureWindow,
  'verdict' | 'reason' | 'route' | 'coveredShare' | 'race'
>;

/** Explains a verdict and rank: the reasons against a GO, and the share of the way that was judged. Empty for a GO. */
export function reasonText(window: JudgedDeparture, t: TextLookup): string {
  const { reason, route, coveredShare } = window;
  const reasons = new Set([...(reason ? [reason] : []), ...unscoredRisks(window)]);
  const race = raceOf(window);
  // Plans stored by earlier versions lack the rate and wave height of a tidal race.
  const textOf = (key: Exclude<WindowReason, 'waits'>) => texts[key === 'race' && !race ? 'someRace' : key];
  if (coveredShare !== undefined) reasons.delete('weatherEnds'); // `partOnly` says the same
  return [
    ...(coveredShare === undefined ? [] : [t(texts.partOnly, { percent: Math.floor(100 * coveredShare) })]),
    ...[...reasons].flatMap((key) => (key === 'waits' ? [] : t(textOf(key), { ...race }))),
    // Waits are listed one by one, with place and time.
    ...(route ? waitsOf(route) : []).map((wait) => waitText(wait, t)),
  ].join(' · ');
}
