import { haversineNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatNumber, formatPosition } from '../../core/i18n/format';
import { inBothLanguages } from '../../core/i18n/texts';
import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import type { InstrumentSnapshot } from '../signalk/instrumentSnapshot';
import { leap } from '../texts';

/**
 * Reports that the position has leapt, or that another receiver shows the boat elsewhere. With a spoofed GPS signal this is the only
 * sign, because the receiver reports a good fix.
 */
export function reportLeap({ positionBeforeLeap: from, navigation }: InstrumentSnapshot): void {
  const to = navigation.position;
  if (!from || !to) return;
  const miles = haversineNm(from.latitude, from.longitude, to.latitude, to.longitude);
  const parts = { weekday: 'short', hour: '2-digit', minute: '2-digit' } as const;
  const places = [from, to].map(({ latitude: lat, longitude: lng }) => ({ lat, lng }));
  reportProblem({
    id: 'position-leapt',
    text: leap.message,
    values: {
      miles: inBothLanguages((language) => formatNumber(miles, miles < 10 ? 1 : 0, language)),
      time: inBothLanguages((language) => localTime(from.timeMs, parts, language)),
      from: inBothLanguages((language) => formatPosition(from.latitude, from.longitude, language)),
      to: inBothLanguages((language) => formatPosition(to.latitude, to.longitude, language)),
    },
    action: { label: leap.show, run: () => showWay(places) },
  });
}
