const SLOW_MS = 1000;
const FAST_MS = 200;

const reasons = new Set<string>();

/** Redraws instruments less often while there is a reason, such as lying at anchor. This saves battery. */
export function slowRedraws(reason: 'anchor' | 'night', isOn: boolean) {
  if (isOn) reasons.add(reason);
  else reasons.delete(reason);
}

/** The shortest time between two redraws of the instruments' readings. */
export const redrawIntervalMs = () => (reasons.size > 0 ? SLOW_MS : FAST_MS);
