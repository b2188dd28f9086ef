import type { InstrumentSnapshot } from './instrumentSnapshot';
import { isNew } from './readingAge';

/** Whether the instruments report a running engine. Many boats have no sensor for it, so false doesn't mean "under sail". */
export const isUnderEngine = ({ connected, engines, seenAt }: InstrumentSnapshot, now: number): boolean =>
  connected &&
  engines.some(
    ({ id, state, revolutions }) =>
      // The state counts whatever its age, because it is sent only when it changes.
      state === 'started' || ((revolutions ?? 0) > 0 && isNew(seenAt, `propulsion.${id}.revolutions`, now)),
  );
