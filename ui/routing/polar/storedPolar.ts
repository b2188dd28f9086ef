import * as v from 'valibot';
import type { Polar } from './polar';

/** Schema of a list of finite numbers. */
export const numbers = v.array(v.pipe(v.number(), v.finite()));

const isAscending = (axis: readonly number[]) =>
  axis.every((value, i) => i === 0 || value > (axis[i - 1] as number));

/** Whether speeds can be looked up: both axes ascend, and every row is as long as the wind axis. */
export const hasWholeTable = ({ tws, twa, speeds }: Pick<Polar, 'tws' | 'twa' | 'speeds'>) =>
  tws.length > 0 &&
  twa.length > 0 &&
  speeds.length === twa.length &&
  speeds.every((row) => row.length === tws.length) &&
  isAscending(tws) &&
  isAscending(twa);

/** Schema of a saved polar. Checks only its name and its table of speeds. */
export const StoredPolar = v.pipe(
  v.looseObject({ name: v.string(), tws: numbers, twa: numbers, speeds: v.array(numbers) }),
  v.check((polar) => hasWholeTable(polar)),
  v.transform((polar) => polar as Polar),
);
