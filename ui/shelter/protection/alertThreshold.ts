/** Below it a better place is worth a look. */
export const PROTECTION_ALERT_THRESHOLD = 50;
