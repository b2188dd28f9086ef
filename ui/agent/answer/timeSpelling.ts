// The words for days and parts of the day as people type them in a hurry, in English and French, without accents.

const SHORT_FORMS = {
  tomorrow: '2moro 2moz 2morow 2morrow tomo morrow tmr tmrw tmw tomoz',
  today: '2day',
  tonight: '2night 2nite tonite',
  night: 'nite',
  midnight: 'midnite',
  afternoon: 'arvo',
  weekend: 'wkend wknd',
  fortnight: 'fortnite',
  wednesday: 'wendsday wensday',
  dans: 'ds',
  demain: '2main dem dmn',
  'aujourd hui': 'aujourdhui auj ajd',
  now: 'nwo rn',
  maintenant: 'mtn',
  matin: 'mattin',
  'apres midi': 'aprem apresmidi',
};
const wordByShortForm = new Map(
  Object.entries(SHORT_FORMS).flatMap(([word, forms]) => forms.split(' ').map((form) => [form, word])),
);

const WORDS =
  `tomorrow immediately today tonight midnight morning afternoon evening weekend monday tuesday wednesday thursday friday saturday sunday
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

const IS_ENGLISH =
  /\b(can|could|we|is|are|it|should|shall|would|will|the|to|for|leav\w+|go|sail\w*|safe|with|if|what|about|how|early|late|or|and|morning|evening)\b/;
/** "Sat at 7" and "sam matin" name a day, "we sat", "the sun" and "mon bateau" don't. */
const SHORT_DAYS = {
  en: [
    [
      /\b(?<!(we|i|they|he|she|cat|have|has|just|been) )sat(?! (nav\w*|phone|com|down|here)\b)\b/g,
      'saturday',
    ],
    [/(?<=\b(leave|leaving|go|sail|on|off|this|next) )sun(?! (odyssey|fast|deck)\b)\b/g, 'sunday'],
    [
      /\b(?<!(the|in|no|some|full|more|of|rain or) )sun(?= (\d|for|to|with|if|ok|or|please|pls|early|late|morn\w*|noon|afternoon|arvo|[ap]m|eve\w*|night|at|back|home|then|monday)| ?$)/g,
      'sunday',
    ],
    [/\bmon\b/g, 'monday'],
    [/\b(?<!a )mo(?= \d| ?$)/g, 'monday'],
    [/\bsa(?= \d| ?$)/g, 'saturday'],
    [/\bsu(?= \d| ?$)/g, 'sunday'],
  ],
  fr: [
    [/\b(?<!(avec|et|chez|que|la|ami|copain|fils|frere) )sam\b/g, 'samedi'],
    [/\bdim\b/g, 'dimanche'],
    [/\blun\b/g, 'lundi'],
    [/\b(?<!\d )mar\b/g, 'mardi'],
    [
      /\b(?<!(la|en|de|par|haute|basse|pleine|bord) )mer(?= (a \d|\d|matin|apres midi|soir|pour|vers|si|avec|ou)| ?$)\b/g,
      'mercredi',
    ],
    [/\b(?<!(le|un|en|du) )jeu\b/g, 'jeudi'],
    [/\bven\b/g, 'vendredi'],
  ],
  both: [
    [/\btues?\b/g, 'tuesday'],
    [/\bweds?\b/g, 'wednesday'],
    [/\bthu(rs?)?\b/g, 'thursday'],
    [/\bfri\b/g, 'friday'],
    [/\bmon ?$/g, 'monday'],
  ],
} as const;

/** Writes the short names of days in full. */
export function withFullDays(words: string): string {
  const own = IS_ENGLISH.test(words) ? SHORT_DAYS.en : [...SHORT_DAYS.fr, ...SHORT_DAYS.en.slice(0, 3)];
  return [...own, ...SHORT_DAYS.both].reduce((text, [short, full]) => text.replace(short, full), words);
}
