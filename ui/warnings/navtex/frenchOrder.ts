import { adjectiveIn, determinerFor, type Noun, nounIn, verbFor, withArticle } from './frenchGrammar';

/** A word or phrase of the message, translated into French where it is known. */
export interface Fragment {
  text: string;
  /** A translated word, an untranslated one that can only be a name, or anything else, such as a number or sign. */
  kind: 'word' | 'name' | 'other';
  /** The English text of a translated word. */
  source?: string;
}

/** A fragment or several joined ones, with the noun that they contain. */
interface Phrase extends Fragment {
  noun?: Noun | null;
}

const isBlank = (fragment: Fragment | undefined) =>
  fragment !== undefined && /^[^\S\n]+$/.test(fragment.text);

const setOf = (heads: string) => new Set(heads.split(' '));

// In "ISLAND LIGHT" and "CABLE OPERATIONS" the first noun owns the second, and French turns them round: "feu de l’île",
// "opérations de câble". Places take an article there, and things don't.
const PLACES = setOf(
  'île port chenal canal phare pont jetée digue brise-lames quai écluse baie parc entrée roche',
);
const THINGS = setOf(
  'câble conduite épave ancre plate-forme éolienne barge hélicoptère radar tunnel navire bouée exercice sous-marin fusée détresse marégraphe',
);
const OWNED = setOf(
  'feu phare bouée balise racon signal opération travail levé entrée station équipage mât tour approche réparation position zone activité lancement',
);
/** Nouns that describe another one, which stays the subject: "YACHT, WHITE HULL, ABANDONED". */
const ATTRIBUTES = setOf(
  'coque longueur hauteur portée vitesse cap couleur position équipage mât tirant distance profondeur pavillon',
);
/** Nouns that a direction follows: "vent Nord". */
const WITH_DIRECTION = setOf('vent houle');

const ADJECTIVE_PHRASE =
  /^(?:à la dérive|à éclats|en (?:bois|acier|plastique|avarie)|sans (?:équipage|surveillance))$/;
const DIRECTION = /^(?:de |d’)?(?:Nord|Sud|Est|Ouest)(?:-|$)/;
const UNIT = /^(?:pieds|mètres?)$/;
const MEASURE = /^\d+(?:,\d+)? mètres$/;
const NUMBER = /^\d+(?:[.,]\d+)?$/;

/** A noun after one of these isn't the subject. */
const PREPOSITION =
  /(?:^| )(?:dans|devant|sur|de|à|par|en|avec|sans|entre|pour|vers|sous|contre|joignant|remorquant|signalant|contacter|éviter)$/;
/** Prepositions after which French mostly needs an article. */
const TAKES_ARTICLE = /(?:^| )(?:dans|sur|devant|sous|vers|pour|à|de|entre|contre)$/;
/** Nouns that take no article after a preposition: "de pluie", "à coup de vent". */
const NO_ARTICLE = setOf(
  'vent pluie neige brouillard brume averse grain orage givrage houle glace coup tempête ouragan dépression anticyclone personne distance profondeur visibilité assistance remorquage',
);
/** After these it does also with the nouns of `NO_ARTICLE`. */
const ALWAYS_TAKES_ARTICLE = /^(?:dans|sur|sous)$/;
const HAS_DETERMINER = /^(?:tou(?:s|tes) |la |les? |l’)/;
/** Countries and islands without an article after "de" and "à": "côte de Norvège". */
const NO_ARTICLE_AFTER_DE = setOf(
  'Allemagne Angleterre Belgique Bretagne Corse Crète Croatie Écosse Espagne Estonie Finlande France Grèce Irlande Islande Italie Norvège Sardaigne Sicile Suède Tunisie Turquie Algérie Libye',
);

/** No article follows a quantity: "pas d’épaves". */
const QUANTITY = /(?:pas|plus|moins|nombre|risque|distance) de$/;

/** Whether a noun needs an article after the word `before`. English messages leave it out. */
function takesArticle({ head }: Noun, french: string, before: string): boolean {
  if (!TAKES_ARTICLE.test(before) || QUANTITY.test(before) || HAS_DETERMINER.test(french)) return false;
  if (NO_ARTICLE_AFTER_DE.has(head)) return before !== 'de' && before !== 'à';
  return ALWAYS_TAKES_ARTICLE.test(before) || !NO_ARTICLE.has(head);
}

const COUNT = /^(?:\d+|une?|ces?|deux|trois|quatre|cinq|six|sept|huit|neuf|dix|plusieurs|quelques)$/;

const MAX_NAMES = 3;

/** Index at which the names before `end` begin: "MULL OF GALLOWAY LIGHT", "SOUTH BISHOP LIGHTHOUSE", "LORAN-C CHAIN". */
function namesBefore(words: readonly Fragment[], end: number): number {
  let start = end;
  for (let count = 0; count < MAX_NAMES && isBlank(words[start - 1]); count++) {
    const isJoined = words[start - 2]?.text === 'de' && words[start]?.kind === 'name';
    const name = isJoined && isBlank(words[start - 3]) ? start - 4 : start - 2;
    const isSide = DIRECTION.test(words[name]?.text ?? '') && words[start]?.kind === 'name';
    if (words[name]?.kind !== 'name' && !isSide) break;
    start = words[name - 1]?.text === '-' && words[name - 2]?.kind === 'name' ? name - 2 : name;
  }
  return start;
}

const textOf = (words: readonly Fragment[]) =>
  words
    .map(({ text }) => text)
    .join('')
    .trim();

/** Undoes the translation of a direction that is part of a name. */
const withSourceDirection = (phrase: Phrase) =>
  DIRECTION.test(phrase.text) ? { ...phrase, text: phrase.source ?? phrase.text } : phrase;

/** The last word before an index, without blanks. */
const lastWord = (words: readonly Phrase[], before: number) =>
  words.slice(0, before).findLast(({ text }) => text.trim());

/** Whether a word counts the noun after it, as in "12 MISSING CONTAINERS" but not in "BUOY 12 MISSING". */
function isCount(words: readonly Phrase[], index: number): boolean {
  const before = lastWord(words, index);
  return COUNT.test(words[index]?.text ?? '') && !before?.noun && before?.kind !== 'name';
}

/**
 * Index at which a measure before a noun begins, as in "24 FT VESSEL". Null without one, or if it belongs to a noun
 * before it.
 */
function measureBefore(words: readonly Phrase[], end: number): number | null {
  const [unit, figure] = [words[end - 2], words[end - 4]];
  const isOneFragment = MEASURE.test(unit?.text ?? '');
  const isNumberAndUnit =
    UNIT.test(unit?.text ?? '') && isBlank(words[end - 3]) && NUMBER.test(figure?.text ?? '');
  if (!isOneFragment && !isNumberAndUnit) return null;
  const start = end - (isOneFragment ? 2 : 4);
  const previous = lastWord(words, start);
  return !previous || previous.kind === 'other' || /^(?:un|avec|par|de|et)$/.test(previous.text)
    ? start
    : null;
}

/** "de câble" or "de l’île", after the noun that belongs to it. */
const ownedBy = (owner: string, noun: Noun) =>
  `de ${PLACES.has(noun.head) || /\p{Lu}{2}/u.test(owner) ? withArticle(owner, noun) : owner}`;

/** Puts a noun and the words that precede it in English into French order. `start` is the index of the first of them. */
function phraseAt(words: readonly Phrase[], index: number, noun: Noun): { start: number; text: string } {
  const unchanged = { start: index, text: words[index]?.text ?? '' };
  const leading: string[] = [];
  const adjectives: string[] = [];
  const rest: string[] = [];
  let start = index;
  const before = () => (isBlank(words[start - 1]) ? words[start - 2] : undefined);
  const owner = before();
  if (
    owner?.noun &&
    !owner.noun.isPlural &&
    OWNED.has(noun.head) &&
    (PLACES.has(owner.noun.head) || THINGS.has(owner.noun.head))
  )
    return { start: index - 2, text: `${unchanged.text} ${ownedBy(owner.text, owner.noun)}` };
  for (let previous = before(); previous; previous = before()) {
    const names = namesBefore(words, start);
    const adjective = previous.kind === 'word' ? adjectiveIn(previous.text) : null;
    if (names < start) rest.unshift(textOf(words.slice(names, start).map(withSourceDirection)));
    else if (adjective?.isBeforeNoun) leading.unshift(adjective.agreeWith(noun));
    else if (adjective?.isWhole) adjectives.unshift(adjective.agreeWith(noun));
    else if (
      ADJECTIVE_PHRASE.test(previous.text) ||
      (WITH_DIRECTION.has(noun.head) && DIRECTION.test(previous.text))
    )
      adjectives.push(previous.text);
    else break;
    start = Math.min(names, start - 2);
  }
  // In "BUOY MARIA YELLOW" or "BUOY 12 UNLIT" the words belong to the noun or number before them, not to the next
  // noun.
  const neighbour = before();
  const belongsToOther =
    (neighbour?.noun && !PREPOSITION.test(neighbour.text)) ||
    (/\d/.test(neighbour?.text ?? '') && !isCount(words, start - 2));
  if (belongsToOther && adjectives.length + rest.length > 0) return unchanged;
  const measure = isBlank(words[start - 1]) ? measureBefore(words, start) : null;
  if (measure !== null) {
    rest.unshift(`de ${textOf(words.slice(measure, start))}`);
    start = measure;
  }
  return { start, text: [...leading, unchanged.text, ...adjectives, ...rest].join(' ') };
}

/**
 * Whether the line break at the end is within a phrase, as in "TWO YELLOW / BUOYS" but not in "LIGHT UNLIT / VESSELS
 * ADVISED".
 */
function breaksPhrase(words: readonly Phrase[]): boolean {
  const isAdjective = ({ text, kind }: Phrase) => kind === 'word' && adjectiveIn(text)?.isWhole;
  const line = words.slice(0, -1);
  const opener = line.findLastIndex((phrase) => phrase.text.trim() && !isAdjective(phrase));
  const last = line.at(-1);
  if (!words.at(-1)?.text.includes('\n') || !last || !isAdjective(last)) return false;
  const text = words[opener]?.text ?? '.';
  return /^[.,;:]$/.test(text) || PREPOSITION.test(text) || isCount(words, opener);
}

/**
 * Joins each noun with the words that precede it in English and follow it in French: "BRIGHAM LIGHT" becomes "feu
 * BRIGHAM".
 */
function inPhrases(fragments: readonly Fragment[]): Phrase[] {
  const words: Phrase[] = [];
  let lineEnd = ''; // a line break within a phrase moves behind it
  for (const fragment of fragments) {
    const french = fragment.kind === 'word' ? nounIn(fragment.text) : null;
    // "avis" is the same in singular and plural, so the English word decides.
    const isPlural = french?.isPlural || (french?.head === 'avis' && /WARNINGS/i.test(fragment.source ?? ''));
    const noun = french && { ...french, isPlural };
    if (lineEnd && isBlank(fragment)) {
      words.push({ ...fragment, text: lineEnd });
      lineEnd = '';
      continue;
    }
    if (noun && breaksPhrase(words))
      lineEnd = words.splice(-1, 1, { text: ' ', kind: 'other' })[0]?.text ?? '';
    words.push({ ...fragment, noun });
    // A radio channel is named by the number after it, not by the words before: "CROSS LA GARDE VHF CHANNEL 16".
    if (!noun || noun.head === 'canal') continue;
    const { start, text } = phraseAt(words, words.length - 1, noun);
    words.splice(start, words.length, { text, kind: 'word', noun });
  }
  return words;
}

/**
 * Puts a translated message into French word order and makes its words agree. They agree with the subject, which is
 * the last noun without a preposition, also in the next sentence: "WRECK REPORTED. DANGEROUS TO NAVIGATION."
 */
export function inFrenchOrder(fragments: readonly Fragment[]): string {
  const words = inPhrases(fragments);
  let subject: Noun | null = null;
  let hasPredicate = true;
  let before = '';
  let governingWord = ''; // the previous word, without counts and determiners
  const agreed = ({ text, kind, noun }: Phrase, i: number): string => {
    if (kind !== 'word') return text;
    const next = isBlank(words[i + 1]) && words[i + 2]?.noun;
    const determiner = next && determinerFor(text, next);
    if (determiner) return determiner;
    if (noun) {
      const isAttribute = !hasPredicate && ATTRIBUTES.has(noun.head);
      if ((governingWord === 'pas de' || !PREPOSITION.test(governingWord)) && !isAttribute) {
        const isJoined: boolean = governingWord === 'et' && !hasPredicate;
        subject =
          isJoined && subject
            ? { ...noun, isPlural: true, isFeminine: noun.isFeminine && subject.isFeminine }
            : noun;
        hasPredicate = false;
      }
      return takesArticle(noun, text, before) ? withArticle(text, noun) : text;
    }
    if (!subject) return text;
    const agreeing = adjectiveIn(text)?.agreeWith(subject) ?? verbFor(text, subject);
    if (agreeing) hasPredicate = true;
    return agreeing ?? text;
  };
  return words
    .map((phrase, i) => {
      const text = agreed(phrase, i);
      if (/^[.;]$/.test(text)) hasPredicate = true;
      if (text.trim()) before = phrase.text;
      if (text.trim() && !COUNT.test(phrase.text)) governingWord = phrase.text;
      return text;
    })
    .join('');
}
