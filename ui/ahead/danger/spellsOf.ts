import { HOUR_MS } from '../../../common/utcTime';

/** After a shorter lull a gale is still the same one, and may have grown to a storm. */
export const LULL_MS = 6 * HOUR_MS;

/** Groups hours of bad weather, given in their order, into spells with longer lulls between them. */
export function spellsOf<Hour extends { timeMs: number }>(hours: readonly Hour[]): [Hour, ...Hour[]][] {
  const spells: [Hour, ...Hour[]][] = [];
  let lastMs = Number.NEGATIVE_INFINITY;
  for (const hour of hours) {
    if (hour.timeMs - lastMs > LULL_MS) spells.push([hour]);
    else spells.at(-1)?.push(hour);
    lastMs = hour.timeMs;
  }
  return spells;
}
