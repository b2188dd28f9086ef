/** A protection score below this is poor: the panel then suggests better places. */
export const PROTECTION_ALERT_THRESHOLD = 50;
