import { haversineNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatNumber, formatPosition } from '../../core/i18n/format';
import { inBothLanguages, type Text } from '../../core/i18n/texts';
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
  if (from && to && leaptAtMs !== null) reportPlaces('position-leapt', leap.message, from, to, leaptAtMs);
}

/** Reports two places of the boat, of which either can be the right one. */
export function reportPlaces(
  id: string,
  text: Text,
  from: SignalKPosition,
  to: SignalKPosition,
  timeMs: number,
) {
  const miles = haversineNm(from.latitude, from.longitude, to.latitude, to.longitude);
  const parts = { weekday: 'short', hour: '2-digit', minute: '2-digit' } as const;
  const places = [from, to].map(({ latitude: lat, longitude: lng }) => ({ lat, lng }));
  reportProblem({
    id,
    text,
    values: {
      miles: inBothLanguages((language) => formatNumber(miles, miles < 10 ? 1 : 0, language)),
      time: inBothLanguages((language) => localTime(timeMs, parts, language)),
      place: inBothLanguages((language) => formatPosition(to.latitude, to.longitude, language)),
    },
    action: { label: leap.show, run: () => showWay(places) },
  });
}
