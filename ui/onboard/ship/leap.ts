import { haversineNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatNumber } from '../../core/i18n/format';
import { inBothLanguages, type Values } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import type { InstrumentSnapshot, SignalKPosition } from '../signalk/instrumentSnapshot';
import { leap } from '../texts';

/**
 * Reports that the position has leapt. With a spoofed GPS signal this is the only sign, because the receiver reports a good
 * fix.
 */
export function reportLeap({
  positionBeforeLeap: from,
  positionSince: leaptAtMs,
  navigation,
}: InstrumentSnapshot): void {
  const to = navigation.position;
  if (!from || !to || leaptAtMs === null) return;
  const parts = { weekday: 'short', hour: '2-digit', minute: '2-digit' } as const;
  const time = inBothLanguages((language) => localTime(leaptAtMs, parts, language));
  reportProblem({ id: 'position-leapt', text: leap.message, ...bothPlaces(from, to, { time }) });
}

/** Reports that a receiver shows the boat elsewhere than those by which she is shown. Nothing tells which of them is right. */
export const reportDifference = (boats: SignalKPosition, others: SignalKPosition) =>
  reportProblem({ id: RECEIVERS_DIFFER, text: leap.receiversDiffer, ...bothPlaces(boats, others) });

export const RECEIVERS_DIFFER = 'receivers-differ';

/** The distance between two places for a message, and a button that shows them. */
function bothPlaces(from: SignalKPosition, to: SignalKPosition, values: Values = {}) {
  const nm = haversineNm(from.latitude, from.longitude, to.latitude, to.longitude);
  const miles = inBothLanguages((language) => formatNumber(nm, nm < 10 ? 1 : 0, language));
  const places = [from, to].map(({ latitude: lat, longitude: lng }) => ({ lat, lng }));
  return { values: { ...values, miles }, action: { label: leap.show, run: () => showWay(places) } };
}
