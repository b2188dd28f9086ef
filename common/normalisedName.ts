import { withoutAccents } from './withoutAccents';

/** A name for comparison, without accents, case and punctuation: "L'Aber-Wrac'h" becomes "l aber wrac h", "St Malo" "saint malo". */
export const normalisedName = (name: string) =>
  withoutAccents(name)
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim()
    .replace(/\bst(e?) (?=.)/g, 'saint$1 ');
