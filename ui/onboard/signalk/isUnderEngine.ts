import type { InstrumentSnapshot } from './instrumentSnapshot';
import { isNew } from './readingAge';

/** Whether the boat tells that an engine runs. Many have no sensor for it: false doesn't mean that she sails. */
export const isUnderEngine = ({ connected, engines, seenAt }: InstrumentSnapshot, now: number): boolean =>
  connected &&
  engines.some(
    ({ id, state, revolutions }) =>
      // A state is sent only when it changes.
      state === 'started' || ((revolutions ?? 0) > 0 && isNew(seenAt, `propulsion.${id}.revolutions`, now)),
  );
