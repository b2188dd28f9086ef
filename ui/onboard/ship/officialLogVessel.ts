import * as v from 'valibot';
import { storedValue } from '../../core/store/storedValue';

const vessel = storedValue('brivanta-official-log-vessel', v.object({ name: v.fallback(v.string(), '') }), {
  name: '',
});

/** The boat as the official logbook knows it. */
export const loadOfficialLogVessel = () => vessel.read();
