/*
 * Turns a numeric weather code into a pair of English and French words by a plain table lookup.
 */
import type { Text } from '../core/i18n/texts';

/**
 * The table has gaps: 4 or 50, for example, has no entry, and the lookup's undefined becomes null
 * in `weatherCodeInfo`. In each pair English comes first, so a new entry must keep that order.
 */
const SKIES: Readonly<Record<number, Text>> = {
  0: ['Clear sky', 'Ciel dégagé'],
  1: ['Mainly clear', 'Plutôt dégagé'],
  2: ['Partly cloudy', 'Partiellement nuageux'],
  3: ['Overcast', 'Couvert'],
  45: ['Fog', 'Brouillard'],
  48: ['Rime fog', 'Brouillard givrant'],
  51: ['Light drizzle', 'Bruine légère'],
  53: ['Drizzle', 'Bruine'],
  55: ['Dense drizzle', 'Bruine dense'],
  61: ['Light rain', 'Pluie légère'],
  63: ['Rain', 'Pluie'],
  65: ['Heavy rain', 'Forte pluie'],
  71: ['Light snow', 'Neige légère'],
  73: ['Snow', 'Neige'],
  75: ['Heavy snow', 'Forte neige'],
  80: ['Rain showers', 'Averses'],
  81: ['Heavy showers', 'Fortes averses'],
  82: ['Violent showers', 'Averses violentes'],
  95: ['Thunderstorm', 'Orage'],
  96: ['Thunderstorm + hail', 'Orage + grêle'],
  99: ['Thunderstorm + heavy hail', 'Orage + forte grêle'],
};

/** The sky in words for a WMO weather code; null for a code that has none. */
export const weatherCodeInfo = (code: number): Text | null => SKIES[code] ?? null;
