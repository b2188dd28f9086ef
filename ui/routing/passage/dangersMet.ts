import { maxBy } from '../../../common/maxBy';
import type { IsochroneDepartureWindow, RouteDangers } from '../isochroneResult';
import type { WindowReason } from '../reasons';
import { dangersOf } from '../reasonsAgainst';
import type { Passage, PassageMoment } from './simulatePassage';

/** A danger that the verdict on a passage tells, with the place and hour where the boat meets it. */
export interface DangerMet {
  danger: WindowReason;
  met: PassageMoment;
}

/**
 * The dangers of a passage that neither its wind nor the height of its waves shows. One without a place of its own, as a cyclone whose
 * later position is unknown, begins with the passage.
 */
export function dangersMet(
  { moments }: Pick<Passage, 'moments'>,
  judged: Pick<IsochroneDepartureWindow, 'route' | 'cyclone'>,
): DangerMet[] {
  return dangersOf(judged).flatMap((danger): DangerMet[] => {
    const values = judged.route?.dangers?.[danger as keyof RouteDangers];
    const atMs = danger === judged.cyclone?.reason ? judged.cyclone.atMs : values?.atMs;
    const met = maxBy(moments, ({ timeMs }) => -Math.abs(timeMs - (atMs ?? 0)));
    return met ? [{ danger, met }] : [];
  });
}
