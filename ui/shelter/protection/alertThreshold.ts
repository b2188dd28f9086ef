/** Below this score, from 0 to 100, an anchorage gives poor protection: its panel then suggests better places. */
export const PROTECTION_ALERT_THRESHOLD = 50;
