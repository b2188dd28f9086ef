/*
 * Month names in full and short, as pairs of English and French in calendar order.
 */
import type { Text } from './texts';

/** January is at index 0. */
export const MONTHS: readonly Text[] = [
  ['January', 'Janvier'],
  ['February', 'Février'],
  ['March', 'Mars'],
  ['April', 'Avril'],
  ['May', 'Mai'],
  ['June', 'Juin'],
  ['July', 'Juillet'],
  ['August', 'Août'],
  ['September', 'Septembre'],
  ['October', 'Octobre'],
  ['November', 'Novembre'],
  ['December', 'Décembre'],
];

/**
 * In the order of `MONTHS`. "Juin" and "Juil" have four letters, as three would make both "Jui".
 */
export const MONTHS_ABBR: readonly Text[] = [
  ['Jan', 'Jan'],
  ['Feb', 'Fév'],
  ['Mar', 'Mar'],
  ['Apr', 'Avr'],
  ['May', 'Mai'],
  ['Jun', 'Juin'],
  ['Jul', 'Juil'],
  ['Aug', 'Aoû'],
  ['Sep', 'Sep'],
  ['Oct', 'Oct'],
  ['Nov', 'Nov'],
  ['Dec', 'Déc'],
];
