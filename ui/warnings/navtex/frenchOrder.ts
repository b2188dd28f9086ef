import { adjectiveIn, determinerFor, type Noun, nounIn, verbFor, withArticle } from './frenchGrammar';

// English puts describing words before a noun, French puts most of them after it: "YELLOW BUOY" becomes "bouée jaune".
// `joinNounPhrases` joins each noun with its describing words in French order. `inFrenchOrder` then inflects the words
// that agree with a noun, and adds the articles that English messages leave out.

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

const setOf = (words: string) => new Set(words.split(' '));

/** Nouns that own the next one, with an article in French: "ISLAND LIGHT" becomes "feu de l’île". */
const OWNING_PLACES = setOf(
  'île port chenal canal phare pont jetée digue brise-lames quai écluse baie parc entrée roche',
);
/** Nouns that own the next one, without an article in French: "CABLE OPERATIONS" becomes "opérations de câble". */
const OWNING_THINGS = setOf(
  'câble conduite épave ancre plate-forme éolienne barge hélicoptère radar tunnel navire bouée exercice sous-marin fusée détresse marégraphe',
);
/** Nouns that can be owned by one of `OWNING_PLACES` or `OWNING_THINGS`. */
const OWNED = setOf(
  'feu phare bouée balise racon signal opération travail levé entrée station équipage mât tour approche réparation position zone activité lancement',
);
/** Nouns that describe the subject without replacing it: in "YACHT, WHITE HULL, ABANDONED" the yacht is abandoned. */
const ATTRIBUTES = setOf(
  'coque longueur hauteur portée vitesse cap couleur position équipage mât tirant distance profondeur pavillon',
);
/** Nouns that a direction follows: "vent Nord". */
const FOLLOWED_BY_DIRECTION = setOf('vent houle');

/** Phrases that follow their noun without agreeing with it: "bouée à la dérive". */
const UNCHANGING_DESCRIPTION =
  /^(?:à la dérive|à éclats|en (?:bois|acier|plastique|avarie)|sans (?:équipage|surveillance))$/;
const DIRECTION = /^(?:de |d’)?(?:Nord|Sud|Est|Ouest)(?:-|$)/;
const NUMBER = /^\d+(?:[.,]\d+)?$/;
const UNIT = /^(?:pieds|mètres?)$/;
const NUMBER_WITH_UNIT = /^\d+(?:,\d+)? mètres$/;
/** Words that count the noun after them. */
const COUNT = /^(?:\d+|une?|ces?|deux|trois|quatre|cinq|six|sept|huit|neuf|dix|plusieurs|quelques)$/;

/** Phrases that end with a preposition or a verb. A noun after them is their object, not the subject. */
const PREPOSITION =
  /(?:^| )(?:dans|devant|sur|de|à|par|en|avec|sans|entre|pour|vers|sous|contre|joignant|remorquant|signalant|contacter|éviter)$/;
/** Prepositions after which most nouns need an article. */
const TAKES_ARTICLE = /(?:^| )(?:dans|sur|devant|sous|vers|pour|à|de|entre|contre)$/;
/** Nouns without an article after most prepositions: "de pluie", "à coup de vent". */
const NO_ARTICLE = setOf(
  'vent pluie neige brouillard brume averse grain orage givrage houle glace coup tempête ouragan dépression anticyclone personne distance profondeur visibilité assistance remorquage',
);
/** Prepositions after which the nouns of `NO_ARTICLE` need an article too: "dans la pluie". */
const ALWAYS_TAKES_ARTICLE = /^(?:dans|sur|sous)$/;
const HAS_DETERMINER = /^(?:tou(?:s|tes) |la |les? |l’)/;
/** Countries and islands without an article after "de" and "à": "côte de Norvège". */
const NO_ARTICLE_AFTER_DE = setOf(
  'Allemagne Angleterre Belgique Bretagne Corse Crète Croatie Écosse Espagne Estonie Finlande France Grèce Irlande Islande Italie Norvège Sardaigne Sicile Suède Tunisie Turquie Algérie Libye',
);
/** Quantities, after which nouns have no article: "pas d’épaves". */
const QUANTITY = /(?:pas|plus|moins|nombre|risque|distance) de$/;

/** Whether a noun needs an article after the word `before`. */
function takesArticle({ head }: Noun, french: string, before: string): boolean {
  if (!TAKES_ARTICLE.test(before) || QUANTITY.test(before) || HAS_DETERMINER.test(french)) return false;
  if (NO_ARTICLE_AFTER_DE.has(head)) return before !== 'de' && before !== 'à';
  return ALWAYS_TAKES_ARTICLE.test(before) || !NO_ARTICLE.has(head);
}

const isBlank = (fragment: Fragment | undefined) =>
  fragment !== undefined && /^[^\S\n]+$/.test(fragment.text);

/** The phrase before an index; undefined if more than a blank separates them. */
const phraseBefore = (phrases: readonly Phrase[], index: number) =>
  isBlank(phrases[index - 1]) ? phrases[index - 2] : undefined;

/** The last phrase before an index that isn't blank, even in an earlier line. */
const lastPhrase = (phrases: readonly Phrase[], index: number) =>
  phrases.slice(0, index).findLast(({ text }) => text.trim());

const textOf = (phrases: readonly Phrase[]) =>
  phrases
    .map(({ text }) => text)
    .join('')
    .trim();

const MAX_NAMES = 3;

/** Index at which the names before `end` begin; `end` itself if there are none. */
function namesBefore(phrases: readonly Phrase[], end: number): number {
  const isName = (index: number) => phrases[index]?.kind === 'name';
  let start = end;
  for (let count = 0; count < MAX_NAMES && isBlank(phrases[start - 1]); count++) {
    const isJoinedByOf = phrases[start - 2]?.text === 'de' && isBlank(phrases[start - 3]) && isName(start);
    const previous = isJoinedByOf ? start - 4 : start - 2; // "MULL OF GALLOWAY LIGHT"
    const isDirectionInName = DIRECTION.test(phrases[previous]?.text ?? '') && isName(start); // "SOUTH BISHOP LIGHT"
    if (!isName(previous) && !isDirectionInName) break;
    const isHyphenated = phrases[previous - 1]?.text === '-' && isName(previous - 2); // "LORAN-C CHAIN"
    start = isHyphenated ? previous - 2 : previous;
  }
  return start;
}

/** Undoes the translation of a direction that is part of a name. */
const withSourceDirection = (phrase: Phrase) =>
  DIRECTION.test(phrase.text) ? { ...phrase, text: phrase.source ?? phrase.text } : phrase;

/** Whether a phrase counts the noun after it, as in "12 MISSING CONTAINERS" but not in "BUOY 12 MISSING". */
function isCount(phrases: readonly Phrase[], index: number): boolean {
  const previous = lastPhrase(phrases, index);
  return COUNT.test(phrases[index]?.text ?? '') && !previous?.noun && previous?.kind !== 'name';
}

/**
 * Index at which a measure before a noun begins, as in "24 FT VESSEL". Null if there is none, or if it belongs to a noun
 * before it.
 */
function measureBefore(phrases: readonly Phrase[], end: number): number | null {
  const textAt = (index: number) => phrases[index]?.text ?? '';
  const isOnePhrase = NUMBER_WITH_UNIT.test(textAt(end - 2));
  const isNumberAndUnit =
    UNIT.test(textAt(end - 2)) && isBlank(phrases[end - 3]) && NUMBER.test(textAt(end - 4));
  if (!isOnePhrase && !isNumberAndUnit) return null;
  const start = end - (isOnePhrase ? 2 : 4);
  const previous = lastPhrase(phrases, start);
  const isFree = !previous || previous.kind === 'other' || /^(?:un|avec|par|de|et)$/.test(previous.text);
  return isFree ? start : null;
}

/** A noun with its describing words in French order. */
interface NounPhrase {
  /** Index of the first word that it replaces. */
  start: number;
  text: string;
}

/** Joins a noun with the noun before it that owns it: "ISLAND LIGHT" becomes "feu de l’île". Null without an owner. */
function withOwner(phrases: readonly Phrase[], index: number, noun: Noun): NounPhrase | null {
  const owner = phraseBefore(phrases, index);
  if (!owner?.noun || owner.noun.isPlural || !OWNED.has(noun.head)) return null;
  const isPlace = OWNING_PLACES.has(owner.noun.head);
  if (!isPlace && !OWNING_THINGS.has(owner.noun.head)) return null;
  const hasName = /\p{Lu}{2}/u.test(owner.text);
  const ownerText = isPlace || hasName ? withArticle(owner.text, owner.noun) : owner.text;
  return { start: index - 2, text: `${phrases[index]?.text ?? ''} de ${ownerText}` };
}

/** The words that describe a noun, by their place in French. */
interface Description {
  /** Index of the first of them in the message. */
  start: number;
  /** Adjectives before the noun: "nouvelle bouée". */
  leading: string[];
  /** Adjectives and the like after the noun: "bouée jaune". */
  following: string[];
  /** Names, which come last: "feu jaune BRIGHAM". */
  names: string[];
}

/** Collects the describing words before a noun, from the nearest to the farthest. */
function descriptionBefore(phrases: readonly Phrase[], index: number, noun: Noun): Description {
  const description: Description = { start: index, leading: [], following: [], names: [] };
  const { leading, following, names } = description;
  for (;;) {
    const { start } = description;
    const previous = phraseBefore(phrases, start);
    if (!previous) return description;
    const namesStart = namesBefore(phrases, start);
    if (namesStart < start) {
      names.unshift(textOf(phrases.slice(namesStart, start).map(withSourceDirection)));
      description.start = namesStart;
      continue;
    }
    const adjective = previous.kind === 'word' ? adjectiveIn(previous.text) : null;
    const isDirectionOfNoun = FOLLOWED_BY_DIRECTION.has(noun.head) && DIRECTION.test(previous.text);
    if (adjective?.isBeforeNoun) leading.unshift(adjective.agreeWith(noun));
    else if (adjective?.isWhole) following.unshift(adjective.agreeWith(noun));
    else if (UNCHANGING_DESCRIPTION.test(previous.text) || isDirectionOfNoun) following.push(previous.text);
    else return description;
    description.start = start - 2;
  }
}

/**
 * Whether the words from `start` on describe the noun or number before them, and not the next noun: "BUOY MARIA YELLOW",
 * "BUOY 12 UNLIT".
 */
function describesPrevious(phrases: readonly Phrase[], start: number): boolean {
  const previous = phraseBefore(phrases, start);
  if (previous?.noun && !PREPOSITION.test(previous.text)) return true;
  return /\d/.test(previous?.text ?? '') && !isCount(phrases, start - 2);
}

/** Puts the noun at an index and the words that describe it into French order. */
function nounPhraseAt(phrases: readonly Phrase[], index: number, noun: Noun): NounPhrase {
  const ownedNoun = withOwner(phrases, index, noun);
  if (ownedNoun) return ownedNoun;
  const nounText = phrases[index]?.text ?? '';
  const { start, leading, following, names } = descriptionBefore(phrases, index, noun);
  if (following.length + names.length > 0 && describesPrevious(phrases, start))
    return { start: index, text: nounText };
  const measureStart = isBlank(phrases[start - 1]) ? measureBefore(phrases, start) : null;
  const measure = measureStart === null ? [] : [`de ${textOf(phrases.slice(measureStart, start))}`];
  return {
    start: measureStart ?? start,
    text: [...leading, nounText, ...following, ...measure, ...names].join(' '),
  };
}

/**
 * Whether the line break at the end separates adjectives from their noun, as in "TWO YELLOW / BUOYS" but not in "LIGHT
 * UNLIT / VESSELS ADVISED". The word before the adjectives decides.
 */
function isBreakWithinPhrase(phrases: readonly Phrase[]): boolean {
  const isAdjective = ({ text, kind }: Phrase) => kind === 'word' && adjectiveIn(text)?.isWhole;
  const line = phrases.slice(0, -1);
  const last = line.at(-1);
  if (!phrases.at(-1)?.text.includes('\n') || !last || !isAdjective(last)) return false;
  const openingIndex = line.findLastIndex((phrase) => phrase.text.trim() && !isAdjective(phrase));
  const openingText = phrases[openingIndex]?.text ?? '.';
  return /^[.,;:]$/.test(openingText) || PREPOSITION.test(openingText) || isCount(phrases, openingIndex);
}

/** The noun in a translated word; null for other words. */
function nounOf({ kind, text, source = '' }: Fragment): Noun | null {
  const noun = kind === 'word' ? nounIn(text) : null;
  // "avis" is the same in singular and plural, so the English word decides.
  const isPlural = noun?.isPlural || (noun?.head === 'avis' && /WARNINGS/i.test(source));
  return noun && { ...noun, isPlural };
}

/** Joins each noun with the words that describe it, in French order: "BRIGHAM LIGHT" becomes "feu BRIGHAM". */
function joinNounPhrases(fragments: readonly Fragment[]): Phrase[] {
  const phrases: Phrase[] = [];
  let postponedBreak = ''; // a line break within a phrase moves behind it
  for (const fragment of fragments) {
    if (postponedBreak && isBlank(fragment)) {
      phrases.push({ ...fragment, text: postponedBreak });
      postponedBreak = '';
      continue;
    }
    const noun = nounOf(fragment);
    if (noun && isBreakWithinPhrase(phrases))
      postponedBreak = phrases.splice(-1, 1, { text: ' ', kind: 'other' })[0]?.text ?? '';
    phrases.push({ ...fragment, noun });
    // A radio channel is named by the number after it, not by the words before: "CROSS LA GARDE VHF CHANNEL 16".
    if (!noun || noun.head === 'canal') continue;
    const { start, text } = nounPhraseAt(phrases, phrases.length - 1, noun);
    phrases.splice(start, phrases.length, { text, kind: 'word', noun });
  }
  return phrases;
}

/** The subject of "BUOY AND LIGHT": plural, and feminine only if both nouns are. */
const joinedSubject = (first: Noun, second: Noun): Noun => ({
  ...second,
  isPlural: true,
  isFeminine: first.isFeminine && second.isFeminine,
});

/**
 * Puts a translated message into French word order and makes its words agree. They agree with the subject, which is
 * the last noun without a preposition, also in the next sentence: "WRECK REPORTED. DANGEROUS TO NAVIGATION."
 */
export function inFrenchOrder(fragments: readonly Fragment[]): string {
  const phrases = joinNounPhrases(fragments);
  let subject: Noun | null = null;
  /** Whether an adjective, a verb or the end of the sentence has followed the subject. */
  let hasPredicate = true;
  let previousText = '';
  /** The previous text that isn't a count or determiner. A preposition there makes the next noun its object. */
  let governingText = '';

  const updateSubject = (noun: Noun) => {
    const isObject = PREPOSITION.test(governingText) && governingText !== 'pas de';
    const isAttribute = !hasPredicate && ATTRIBUTES.has(noun.head);
    if (isObject || isAttribute) return;
    const isSecondSubject = governingText === 'et' && !hasPredicate;
    subject = isSecondSubject && subject ? joinedSubject(subject, noun) : noun;
    hasPredicate = false;
  };
  const agreeingText = ({ text, kind, noun }: Phrase, nextNoun: Noun | null): string => {
    if (kind !== 'word') return text;
    const determiner = nextNoun && determinerFor(text, nextNoun);
    if (determiner) return determiner;
    if (noun) {
      updateSubject(noun);
      return takesArticle(noun, text, previousText) ? withArticle(text, noun) : text;
    }
    const agreeing = subject && (adjectiveIn(text)?.agreeWith(subject) ?? verbFor(text, subject));
    if (agreeing) hasPredicate = true;
    return agreeing ?? text;
  };

  return phrases
    .map((phrase, i) => {
      const nextNoun = (isBlank(phrases[i + 1]) && phrases[i + 2]?.noun) || null;
      const text = agreeingText(phrase, nextNoun);
      if (/^[.;]$/.test(text)) hasPredicate = true;
      if (text.trim()) previousText = phrase.text;
      if (text.trim() && !COUNT.test(phrase.text)) governingText = phrase.text;
      return text;
    })
    .join('');
}
