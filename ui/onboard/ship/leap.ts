import { haversineNm } from '../../../common/sphere';
import { localTime } from '../../core/i18n/clock';
import { formatNumber } from '../../core/i18n/format';
import { inEach } from '../../core/i18n/texts';
import type { BoatPosition } from '../../core/session/useBoat';
import { showWay } from '../../core/session/useFlyTo';
import { reportProblem } from '../../core/store/problems';
import { FASTEST_KN } from '../signalk/receiverFix';
import { leap } from '../texts';

/** A receiver that has just found its satellites may be a mile off. */
const LEAP_NM = 2;

/** How many miles the position has leapt; null when a boat can have sailed there meanwhile. */
export function leapNm(from: BoatPosition, to: BoatPosition): number | null {
  const miles = haversineNm(from.lat, from.lng, to.lat, to.lng);
  return miles > LEAP_NM + (FASTEST_KN * Math.abs(to.at - from.at)) / 3_600_000 ? miles : null;
}

/** A deceived receiver says that its fix is good: only the leap betrays it. It is told until the sailor puts it away. */
export function tellLeap(from: BoatPosition, to: BoatPosition): void {
  const miles = leapNm(from, to);
  if (miles === null) return;
  const parts = { weekday: 'short', hour: '2-digit', minute: '2-digit' } as const;
  reportProblem({
    id: 'position-leapt',
    text: leap.told,
    values: {
      miles: inEach((language) => formatNumber(miles, miles < 10 ? 1 : 0, language)),
      time: inEach((language) => localTime(to.at, parts, language)),
    },
    action: { label: leap.show, run: () => showWay([from, to]) },
  });
}
