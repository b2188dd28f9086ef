import { adjectiveIn, determinerFor, type Noun, nounIn, verbFor, withArticle } from './frenchGrammar';

/** Something that was said: a word or phrase, and what it is in French. */
export interface Said {
  text: string;
  /** "name" is a word that wasn't translated and is no English one. "other" is a figure, a sign, or left as it was sent. */
  kind: 'word' | 'name' | 'other';
  /** The English of a word. */
  sent?: string;
}

/** With the noun that it is or has become a part of. */
interface Phrase extends Said {
  noun?: Noun | null;
}

const isBlank = (one: Said | undefined) => one !== undefined && /^[^\S\n]+$/.test(one.text);

const listed = (heads: string) => new Set(heads.split(' '));
/** "ISLAND LIGHT" is "feu de l’île", "CABLE OPERATIONS" are "opérations de câble". */
const PLACES = listed(
  'île port chenal canal phare pont jetée digue brise-lames quai écluse baie parc entrée roche',
);
const THINGS = listed(
  'câble conduite épave ancre plate-forme éolienne barge hélicoptère radar tunnel navire bouée exercice sous-marin fusée détresse marégraphe',
);
const HAVE_THEM = listed(
  'feu phare bouée balise racon signal opération travail levé entrée station équipage mât tour approche réparation position zone activité lancement',
);
/** Told of another noun: "YACHT, WHITE HULL, ABANDONED". */
const DETAILS = listed(
  'coque longueur hauteur portée vitesse cap couleur position équipage mât tirant distance profondeur pavillon',
);
const BLOW = listed('vent houle');

const AS_ADJECTIVE =
  /^(?:à la dérive|à éclats|en (?:bois|acier|plastique|avarie)|sans (?:équipage|surveillance))$/;
const DIRECTION = /^(?:de |d’)?(?:Nord|Sud|Est|Ouest)(?:-|$)/;
const UNIT = /^(?:pieds|mètres?)$/;
const MEASURE = /^\d+(?:,\d+)? mètres$/;
const FIGURE = /^\d+(?:[.,]\d+)?$/;

/** Behind one of these stands no subject. */
const PREPOSITION =
  /(?:^| )(?:dans|devant|sur|de|à|par|en|avec|sans|entre|pour|vers|sous|contre|joignant|remorquant|signalant|contacter|éviter)$/;
const BEFORE_ARTICLE = /(?:^| )(?:dans|sur|devant|sous|vers|pour|à|de|entre|contre)$/;
/** "de pluie", "à coup de vent" */
const WITHOUT_ARTICLE = listed(
  'vent pluie neige brouillard brume averse grain orage givrage houle glace coup tempête ouragan dépression anticyclone personne distance profondeur visibilité assistance remorquage',
);
const PUTS_ARTICLE_ANYWAY = /^(?:dans|sur|sous)$/;
const HAS_DETERMINER = /^(?:tou(?:s|tes) |la |les? |l’)/;
const NO_ARTICLE_AFTER_DE = listed(
  'Allemagne Angleterre Belgique Bretagne Corse Crète Croatie Écosse Espagne Estonie Finlande France Grèce Irlande Islande Italie Norvège Sardaigne Sicile Suède Tunisie Turquie Algérie Libye',
);

/** "pas d’épaves" */
const OF_QUANTITY = /(?:pas|plus|moins|nombre|risque|distance) de$/;

function takesArticle({ head }: Noun, french: string, before: string): boolean {
  if (!BEFORE_ARTICLE.test(before) || OF_QUANTITY.test(before) || HAS_DETERMINER.test(french)) return false;
  if (NO_ARTICLE_AFTER_DE.has(head)) return before !== 'de' && before !== 'à';
  return PUTS_ARTICLE_ANYWAY.test(before) || !WITHOUT_ARTICLE.has(head);
}

const COUNT = /^(?:\d+|une?|ces?|deux|trois|quatre|cinq|six|sept|huit|neuf|dix|plusieurs|quelques)$/;

const MOST_NAMES = 3;

/** Where the names before `end` begin: "MULL OF GALLOWAY LIGHT", "SOUTH BISHOP LIGHTHOUSE", "LORAN-C CHAIN". */
function namesBefore(words: readonly Said[], end: number): number {
  let start = end;
  for (let count = 0; count < MOST_NAMES && isBlank(words[start - 1]); count++) {
    const isJoined = words[start - 2]?.text === 'de' && words[start]?.kind === 'name';
    const name = isJoined && isBlank(words[start - 3]) ? start - 4 : start - 2;
    const isSide = DIRECTION.test(words[name]?.text ?? '') && words[start]?.kind === 'name';
    if (words[name]?.kind !== 'name' && !isSide) break;
    start = words[name - 1]?.text === '-' && words[name - 2]?.kind === 'name' ? name - 2 : name;
  }
  return start;
}

const textOf = (words: readonly Said[]) =>
  words
    .map(({ text }) => text)
    .join('')
    .trim();

/** Of a name, a side stays as it was sent. */
const asNamed = (one: Phrase) => (DIRECTION.test(one.text) ? { ...one, text: one.sent ?? one.text } : one);

const lastWord = (words: readonly Phrase[], before: number) =>
  words.slice(0, before).findLast(({ text }) => text.trim());

/** "12 MISSING CONTAINERS", and not "BUOY 12 MISSING". */
function isCount(words: readonly Phrase[], at: number): boolean {
  const before = lastWord(words, at);
  return COUNT.test(words[at]?.text ?? '') && !before?.noun && before?.kind !== 'name';
}

/** Where "24 FT" of "24 FT VESSEL" begins. After "SAFETY ZONE 500 METRES" it would be the zone's. */
function measureBefore(words: readonly Phrase[], end: number): number | null {
  const [unit, figure] = [words[end - 2], words[end - 4]];
  const isWorded = MEASURE.test(unit?.text ?? '');
  if (
    !isWorded &&
    !(UNIT.test(unit?.text ?? '') && isBlank(words[end - 3]) && FIGURE.test(figure?.text ?? ''))
  )
    return null;
  const start = end - (isWorded ? 2 : 4);
  const before = lastWord(words, start);
  return !before || before.kind === 'other' || /^(?:un|avec|par|de|et)$/.test(before.text) ? start : null;
}

const ownedBy = (owner: string, noun: Noun) =>
  `de ${PLACES.has(noun.head) || /\p{Lu}{2}/u.test(owner) ? withArticle(owner, noun) : owner}`;

/** A noun with what stands before it in English, in French order, and where that begins. */
function phraseAt(words: readonly Phrase[], at: number, noun: Noun): { start: number; text: string } {
  const alone = { start: at, text: words[at]?.text ?? '' };
  const leading: string[] = [];
  const adjectives: string[] = [];
  const rest: string[] = [];
  let start = at;
  const before = () => (isBlank(words[start - 1]) ? words[start - 2] : undefined);
  const owner = before();
  if (
    owner?.noun &&
    !owner.noun.isPlural &&
    HAVE_THEM.has(noun.head) &&
    (PLACES.has(owner.noun.head) || THINGS.has(owner.noun.head))
  )
    return { start: at - 2, text: `${alone.text} ${ownedBy(owner.text, owner.noun)}` };
  for (let one = before(); one; one = before()) {
    const names = namesBefore(words, start);
    const adjective = one.kind === 'word' ? adjectiveIn(one.text) : null;
    if (names < start) rest.unshift(textOf(words.slice(names, start).map(asNamed)));
    else if (adjective?.standsBefore) leading.unshift(adjective.agreeWith(noun));
    else if (adjective?.isWhole) adjectives.unshift(adjective.agreeWith(noun));
    else if (AS_ADJECTIVE.test(one.text) || (BLOW.has(noun.head) && DIRECTION.test(one.text)))
      adjectives.push(one.text);
    else break;
    start = Math.min(names, start - 2);
  }
  // "BUOY MARIA YELLOW", "BUOY 12 UNLIT": what follows another noun or a position belongs to that one.
  const neighbour = before();
  const isTaken =
    (neighbour?.noun && !PREPOSITION.test(neighbour.text)) ||
    (/\d/.test(neighbour?.text ?? '') && !isCount(words, start - 2));
  if (isTaken && adjectives.length + rest.length > 0) return alone;
  const measure = isBlank(words[start - 1]) ? measureBefore(words, start) : null;
  if (measure !== null) {
    rest.unshift(`de ${textOf(words.slice(measure, start))}`);
    start = measure;
  }
  return { start, text: [...leading, alone.text, ...adjectives, ...rest].join(' ') };
}

/** Whether a line ends within a phrase: "TWO YELLOW / BUOYS", and not "LIGHT UNLIT / VESSELS ADVISED". */
function breaksPhrase(words: readonly Phrase[]): boolean {
  const isOfNext = ({ text, kind }: Phrase) => kind === 'word' && adjectiveIn(text)?.isWhole;
  const line = words.slice(0, -1);
  const opener = line.findLastIndex((one) => one.text.trim() && !isOfNext(one));
  const last = line.at(-1);
  if (!words.at(-1)?.text.includes('\n') || !last || !isOfNext(last)) return false;
  const text = words[opener]?.text ?? '.';
  return /^[.,;:]$/.test(text) || PREPOSITION.test(text) || isCount(words, opener);
}

/** What stands before its noun in English follows it in French: "BRIGHAM LIGHT" is "feu BRIGHAM". */
function inPhrases(said: readonly Said[]): Phrase[] {
  const words: Phrase[] = [];
  let lineEnd = ''; // put off until the phrase is over
  for (const one of said) {
    const french = one.kind === 'word' ? nounIn(one.text) : null;
    // "avis" is one or several: English tells.
    const isPlural = french?.isPlural || (french?.head === 'avis' && /WARNINGS/i.test(one.sent ?? ''));
    const noun = french && { ...french, isPlural };
    if (lineEnd && isBlank(one)) {
      words.push({ ...one, text: lineEnd });
      lineEnd = '';
      continue;
    }
    if (noun && breaksPhrase(words))
      lineEnd = words.splice(-1, 1, { text: ' ', kind: 'other' })[0]?.text ?? '';
    words.push({ ...one, noun });
    // "CROSS LA GARDE VHF CHANNEL 16": a channel's name is its number.
    if (!noun || noun.head === 'canal') continue;
    const { start, text } = phraseAt(words, words.length - 1, noun);
    words.splice(start, words.length, { text, kind: 'word', noun });
  }
  return words;
}

/**
 * What was said, in French order and agreement. What agrees does so with the last noun that isn't an object, also across
 * the end of a sentence: "WRECK REPORTED. DANGEROUS TO NAVIGATION."
 */
export function inFrenchOrder(said: readonly Said[]): string {
  const words = inPhrases(said);
  let subject: Noun | null = null;
  let isTold = true;
  let before = '';
  let governor = ''; // the word before, counts and determiners left out
  const agreed = ({ text, kind, noun }: Phrase, i: number): string => {
    if (kind !== 'word') return text;
    const next = isBlank(words[i + 1]) && words[i + 2]?.noun;
    const determiner = next && determinerFor(text, next);
    if (determiner) return determiner;
    if (noun) {
      const isDetail = !isTold && DETAILS.has(noun.head);
      if ((governor === 'pas de' || !PREPOSITION.test(governor)) && !isDetail) {
        const isJoined: boolean = governor === 'et' && !isTold;
        subject =
          isJoined && subject
            ? { ...noun, isPlural: true, isFeminine: noun.isFeminine && subject.isFeminine }
            : noun;
        isTold = false;
      }
      return takesArticle(noun, text, before) ? withArticle(text, noun) : text;
    }
    if (!subject) return text;
    const told = adjectiveIn(text)?.agreeWith(subject) ?? verbFor(text, subject);
    if (told) isTold = true;
    return told ?? text;
  };
  return words
    .map((one, i) => {
      const text = agreed(one, i);
      if (/^[.;]$/.test(text)) isTold = true;
      if (text.trim()) before = one.text;
      if (text.trim() && !COUNT.test(one.text)) governor = one.text;
      return text;
    })
    .join('');
}
