/** A slower boat may drift with the stream while her log rightly shows nothing. */
const SURELY_SAILS_KN = 3;
/** Share of the boat's speed that a log shows at least. */
const LEAST_SHARE = 0.25;

/** Whether something stops the wheel of the log, mostly weed: it shows next to nothing, but the boat sails at `boatKn`. */
export const isLogFouled = (logKn: number | null, boatKn: number | null): boolean =>
  logKn !== null && boatKn !== null && boatKn >= SURELY_SAILS_KN && logKn < LEAST_SHARE * boatKn;
