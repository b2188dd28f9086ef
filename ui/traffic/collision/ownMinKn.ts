/**
 * From this speed on, ships are watched wherever the boat is, and at once: whether she lies at a berth (`useRestingPlace`) is only
 * known after a minute. Below it they are watched off the coast only.
 */
export const OWN_MIN_KN = 0.5;
