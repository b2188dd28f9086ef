// The words for days and parts of the day as people type them in a hurry, in English and French, without accents.

const SHORT_FORMS = {
  tomorrow: '2moro 2morrow tmr tmrw tmw tomoz',
  today: '2day',
  tonight: '2night 2nite tonite',
  night: 'nite',
  midnight: 'midnite',
  afternoon: 'arvo',
  weekend: 'wkend wknd',
  fortnight: 'fortnite',
  wednesday: 'wendsday wensday',
  demain: '2main',
  'aujourd hui': 'aujourdhui auj ajd',
  now: 'nwo',
  maintenant: 'mtn',
  matin: 'mattin',
  'apres midi': 'aprem apresmidi',
};
const wordByShortForm = new Map(
  Object.entries(SHORT_FORMS).flatMap(([word, forms]) => forms.split(' ').map((form) => [form, word])),
);

const WORDS =
  `tomorrow today tonight midnight morning afternoon evening weekend monday tuesday wednesday thursday friday saturday sunday
  demain aujourd maintenant lundi mardi mercredi jeudi vendredi samedi dimanche
  january february september october november december janvier fevrier septembre octobre novembre decembre`.split(
    /\s+/,
  );
/** Correct words that look like a misspelt one. "Lundy" is an island. */
const OTHERS = new Set([...WORDS, 'domain', 'javier', 'lund', 'lundy', 'mari', 'marti', 'mooring', 'remain']);

const withoutDoubles = (word: string) => word.replace(/(.)\1/g, '$1');

/** Whether two words differ by one letter or by two swapped ones, apart from doubled letters. */
function isNear(first: string, second: string): boolean {
  const [a, b] = [withoutDoubles(first), withoutDoubles(second)];
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a[start] === b[start]) start++;
  let end = 0;
  while (end < shorter - start && a.at(-1 - end) === b.at(-1 - end)) end++;
  const [restA, restB] = [a.slice(start, a.length - end), b.slice(start, b.length - end)];
  return (
    Math.max(restA.length, restB.length) < 2 || (restA.length === 2 && restB === `${restA[1]}${restA[0]}`)
  );
}

/** Corrects a word for a time: "tommorow", "saterday", "vendrdi". Returns others as they are, and those that could be two words. */
export function spelt(word: string): string {
  const full = wordByShortForm.get(word);
  if (full || word.length < 4 || OTHERS.has(word)) return full ?? word;
  const [meant, ...others] = WORDS.filter((right) => isNear(word, right));
  return meant && others.length === 0 ? meant : word;
}
