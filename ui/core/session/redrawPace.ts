const STEADY_MS = 1000;
const BRISK_MS = 200;

const reasons = new Set<string>();

/** At anchor and at night nobody steers by the instruments for hours, and each redraw takes from the batteries. */
export function slowRedraws(reason: 'anchor' | 'night', isOn: boolean) {
  if (isOn) reasons.add(reason);
  else reasons.delete(reason);
}

/** The least time between two redraws of the boat's readings. */
export const redrawIntervalMs = () => (reasons.size > 0 ? STEADY_MS : BRISK_MS);
