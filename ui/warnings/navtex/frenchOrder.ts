/** Something that was said: a word or phrase, and what it is in French. */
export interface Said {
  text: string;
  /** "name" is what wasn't translated: mostly a name. */
  kind: 'word' | 'name' | 'other';
}

const FEMININE =
  /^(?:nouvelles? |petites? |fortes? )?(?:toutes les|épaves?|mines?|bouées?|balises?|marques?|cardinales?|zones?|attaques?|munitions?|plates?-formes?|embarcations?|roches?|obstructions?|stations?|conduites?|grumes?|distance|visibilité|mer|houle|profondeurs?|liste|opérations|émissions?|diffusions?|chaîne|éoliennes?|régates?|glace|pluie|neige|basse pression|haute pression|dépressions?|tempête|surcote|portée|barges?|baleine|coque|côtes?|entrée|baie|îles?|approches|averses|vagues?|détresse|navigation|marée|fréquence|dorsale|prévision)\b/;
const MASCULINE =
  /^(?:nouveaux? |petits? )?(?:tous les|feux?|phares?|bateaux?|bateau-\w+|navires?|câbles?|câblier|cargos?|conteneurs?|troncs?|débris|objets?|icebergs?|bourguignons?|hauts?-fonds?|exercices?|tirs?|travaux|levés?|racons?|signal|signaux|satellites?|émetteurs?|services?|pilotes?|embarquement|chenal|canal|ports?|détroit|golfe|mouillage|parc|dispositif|voiliers?|remorqueurs?|canots?|radeaux?|filets?|brouillage|brouillard|givrage|embruns|vents?|coups? de vent|orages?|grains?|ouragan|ban[cs]s?|cap|fleuve|lac|yacht|hélicoptère|avis|message|rayon|arbre|garde-côtes|mâts?|caractère|restes|ciel|anticyclone)\b/;

/** What agrees with its noun, and stands behind it. */
const AGREES = new Set(
  `annulé suspendu interdit réglementé établi rétabli signalé aperçu localisé attendu retiré supprimé enlevé remplacé
  mouillé endommagé détruit éteint immergé échoué coulé dégradé reçu demandé repris disparu chaviré retourné attaqué
  émis répété isolé fréquent dangereux flottant jaune vert rouge blanc temporaire permanent inutilisable indisponible
  disponible possible faible stationnaire minimum maximum effectué voisin synchronisé effondré opérationnel fermé perdu`.split(
    /\s+/,
  ),
);
const PHRASES_THAT_AGREE = /^(?:partiellement immergé|semi-immergé|non cartographié|à la dérive|peu fiable)$/;
const FEMININE_FORMS: Readonly<Record<string, string>> = {
  dangereux: 'dangereuse',
  blanc: 'blanche',
  minimum: 'minimale',
  maximum: 'maximale',
  voisin: 'voisine',
};

const isNoun = ({ kind, text }: Said) => kind === 'word' && (FEMININE.test(text) || MASCULINE.test(text));
const isAdjective = ({ kind, text }: Said) =>
  kind === 'word' && (AGREES.has(text) || PHRASES_THAT_AGREE.test(text));
/** "signalé par": stands where it is, and agrees. */
const BEGINS = /^(\S+)( (?:par|comme|à la dérive)\b.*)$/;
/** Behind one of these stands no subject. */
const PREPOSITION =
  /^(?:dans|devant|sur|de|à|par|en|avec|entre|pour|vers|sous|près de|au large de|autour de)$/;

function agreed(adjective: string, noun: string): string {
  if (/^à /.test(adjective)) return adjective;
  const isFeminine = FEMININE.test(noun);
  const one = isFeminine
    ? (FEMININE_FORMS[adjective] ??
      (/[eé]$/.test(adjective) && !/é$/.test(adjective) ? adjective : `${adjective}e`))
    : adjective;
  return isPlural(noun) && !/[sx]$/.test(one) ? `${one}s` : one;
}

/** Verbs of several ships, in the plural. */
const VERBS: readonly [one: RegExp, several: string][] = [
  [/^peut\b/, 'peuvent'],
  [/^est$/, 'sont'],
  [/^sera$/, 'seront'],
  [/^a été$/, 'ont été'],
];
const isPlural = (noun: string) => /^\S+[sx]\b/.test(noun) && !/^(?:avis|débris)\b/.test(noun);

/** Behind a preposition these have their article, which English leaves out: "IN CHANNEL" is "dans le chenal". */
const WITH_ARTICLE =
  /^(?:bouée|balise|zone|feu|phare|chenal|port|entrée|baie|golfe|détroit|côte|île|mer|épave|plate-forme|station|navire|câble|conduite|navigation|bateau-feu|lac|fleuve|garde-côtes|approches)s?\b/;
const BEFORE_ARTICLE = /(?:^| )(?:dans|sur|devant|sous|vers|pour|à|de|entre)$/;

function withArticle(noun: string): string {
  if (isPlural(noun)) return `les ${noun}`;
  return /^[aeéiîoôu]/.test(noun) ? `l’${noun}` : `${FEMININE.test(noun) ? 'la' : 'le'} ${noun}`;
}

const isBlank = (one: Said | undefined) => one !== undefined && /^[^\S\n]+$/.test(one.text);
const DIRECTION = /^(?:Nord|Sud|Est|Ouest)(?:-|$)/;
const BLOWS = /^(?:vents?|houle)\b/;
const MOST_NAMES = 3;

/** Where the names and adjectives before a noun begin: "MULL of GALLOWAY", "unlit". */
function beginOf(words: readonly Said[], noun: number): number {
  let start = noun;
  while (noun - start < 2 * MOST_NAMES && isBlank(words[start - 1])) {
    // "24 FT VESSEL": a unit belongs to its figure.
    if (isBlank(words[start - 3]) && /\d$/.test(words[start - 4]?.text ?? '')) break;
    const before = words[start - 2];
    const isJoined =
      before?.text === 'de' && words[start - 4]?.kind === 'name' && words[start]?.kind === 'name';
    // An adjective right behind a noun belongs to that one.
    const isMovable =
      before && isAdjective(before) && !(words[start - 4] && isNoun(words[start - 4] as Said));
    const isItsDirection = DIRECTION.test(before?.text ?? '') && BLOWS.test(words[noun]?.text ?? '');
    if (!isJoined && !isMovable && !isItsDirection && before?.kind !== 'name') break;
    start -= 2;
    if (words[start - 1]?.text === '-' && words[start - 2]?.kind === 'name') start -= 2; // "LORAN-C"
  }
  return start;
}

/**
 * What stands before its noun in English follows it in French: "BRIGHAM LIGHT" is "feu BRIGHAM", an "unlit buoy" a "bouée
 * éteinte". Whatever agrees does so with the first noun of its sentence, or
 * of the one before.
 */
export function inFrenchOrder(said: readonly Said[]): string {
  const words = [...said];
  for (const [i, noun] of words.entries()) {
    // "CROSS LA GARDE VHF CHANNEL 16": a channel's name is its number.
    const start = isNoun(noun) && !/^canal/.test(noun.text) ? beginOf(words, i) : i;
    if (start < i)
      words.splice(start, i - start + 1, noun, words[i - 1] as Said, ...words.slice(start, i - 1));
  }
  let subject: string | null = null;
  let isOver = false;
  let last = '';
  return words
    .map((one, i) => {
      const isNewLine = one.text.includes('\n') && /^\s*$/.test(words[i - 1]?.text ?? '');
      if (/^[.;]$/.test(one.text) || isNewLine) isOver = true;
      const before = last;
      if (one.text.trim()) last = one.text;
      if (isNoun(one) && (isOver || !subject) && !PREPOSITION.test(before)) {
        subject = one.text;
        isOver = false;
      }
      if (WITH_ARTICLE.test(one.text) && BEFORE_ARTICLE.test(before) && isNoun(one))
        return withArticle(one.text);
      if (!subject || one.kind !== 'word') return one.text;
      if (isAdjective(one)) return agreed(one.text, subject);
      const [, first = '', rest = ''] = BEGINS.exec(one.text) ?? [];
      if (AGREES.has(first)) return agreed(first, subject) + rest;
      const verb = isPlural(subject) && VERBS.find(([singular]) => singular.test(one.text));
      return verb ? one.text.replace(...verb) : one.text;
    })
    .join('');
}
