/**
 * A French noun with its gender and number. In the translation of English NAVTEX warnings, articles, adjectives and verbs are
 * made to agree with it.
 */
export interface Noun {
  /** The noun itself in the singular: "bouée" for "nouvelles bouées d’épave". */
  head: string;
  isFeminine: boolean;
  isPlural: boolean;
}

const wordSet = (text: string) => new Set(text.trim().split(/\s+/));

const FEMININE = wordSet(`
  activité aide amarre ancre annexe approche assistance attaque autorité averse avarie baie baleine balise banquise barge
  barre bombe bouée brise brume buse cale capitainerie cardinale carte chaîne chute cible conduite coque corne côte
  couleur cuve dépression diffusion digue dorsale drague dérive eau embarcation émission entrée éolienne épave épaisseur
  équipe étendue explosion fondation forme fréquence fuite fumée fusée glace grue grume hauteur heure houle île information
  jetée lettre ligne limite liste longueur lumière marée marque marine mer météo mine munition navigation neige obstruction
  opération partie péninsule passe pêche personne piraterie plate-forme pluie portée position pose pression prévision
  profondeur pollution radiobalise rafale recherche régate remorque réparation réserve restriction rivière roche route
  sonde sous-station station structure détresse surcote surface tempête température tendance torpille tornade tour transmission
  trombe turbine vague visibilité vitesse voie voile zone écluse
  Adriatique Allemagne Angleterre Baltique Belgique Bretagne Corse Crète Croatie Écosse Espagne Estonie Finlande France
  Grèce Irlande Islande Italie Manche Méditerranée Norvège Sardaigne Sicile Suède Tunisie Turquie Algérie Libye`);
const MASCULINE = wordSet(`
  abordage accès aéronef anticyclone arbre archipel avion avis balisage banc bateau bateau-feu bateau-pilote blizzard bord
  bourguignon brise-glace brise-lames brouillage brouillard bulletin câble câblier canal canot cap chimiquier caractère cargo centre
  chalutier chenal coffre conteneur cordage corps corps-mort coup courant cyclone danger déminage détroit dispositif
  dragage embarquement émetteur engin équipage essai exercice ferry feu filet fleuve flotteur nombre fond forage front garde-côtes
  gazoduc givrage golfe grain hameçon haut-fond hélicoptère homme hydrophone iceberg incendie instrument kayak lac lancement
  levé marégraphe mât matériel message missile monopieu mouillage moteur musoir nageur navigateur navire navire-grue niveau objet orage
  ouragan parc passage pavillon pétrolier phare pilotage pilote plongeur poisson ponton-grue poste pont port porte-conteneurs puits
  quai racon radar radeau rapport rayon relais remorquage remorqueur reste rocher satellite sauvetage service signal skiff
  sous-marin survivant système témoin tir tirant trafic travail tronc tsunami tunnel vent voilier vol vraquier yacht
  Atlantique Danemark Groenland Maroc Portugal Sund`);

/** Irregular plurals. A word that exists only in the plural is mapped to another noun of the same gender. */
const SINGULARS: Readonly<Record<string, string>> = {
  Açores: 'île',
  débris: 'objet',
  signaux: 'signal',
  canaux: 'canal',
  travaux: 'travail',
  'plates-formes': 'plate-forme',
  'hauts-fonds': 'haut-fond',
  'corps-morts': 'corps-mort',
  'bateaux-feux': 'bateau-feu',
};

const LEADING_ADJECTIVES =
  /^(?:tou(?:s les|tes les|te|t) )?(?:(?:nouve(?:au|l|lle)|petite?|grande?|forte?|haute?|basse|pleine|vieille|jeune)s? )*/;

/** Recognises a French wording as a noun; null if it isn't a known one. */
export function nounIn(french: string): Noun | null {
  const [word = ''] = french.replace(LEADING_ADJECTIVES, '').split(' ');
  const isNoun = (noun: string) => FEMININE.has(noun) || MASCULINE.has(noun);
  const head = isNoun(word) ? word : (SINGULARS[word] ?? word.replace(/[sx]$/, ''));
  return isNoun(head) ? { head, isFeminine: FEMININE.has(head), isPlural: head !== word } : null;
}

/** Adjectives and participles in the masculine singular. */
const ADJECTIVES = wordSet(`
  abandonné actif allumé amarré ancré annulé aperçu approché armé arrêté attaqué attendu autorisé avisé averti blanc blessé bleu brûlé
  caché cartographié chaviré clignotant commencé complet confirmé connu construit continu coulé coupé couvert côtier croisé
  danois dangereux débarqué déclaré découvert défectueux dégradé délimité demandé démâté déployé déplacé dérivant désaffecté
  détaché détruit disparu disponible échoué éclairé effectué effondré électrique émis endommagé enfoui enlevé entravé envahi
  établi estonien éteint étranger évacué fermé fixe flottant français fréquent gonflable gris illimité immergé important
  inconnu indiqué indisponible inexact installé intact interdit interrompu inutilisable isolé jaune limité localisé lumineux
  manœuvrant marqué masqué militaire modifié modéré mort mouillé muet national néerlandais noir norvégien obligatoire observé
  occupé opérationnel orange ouvert pétrolier perdu permanent pneumatique porté possible prévu prié profond prolongé provisoire
  reçu récupéré réduit réglementé remorqué remplacé renforcé reporté repris rétabli retiré retourné retrouvé rompu rouge rouvert
  scientifique sec signalé sombre soutenu spécial stationnaire submergé suédois suivant supprimé surveillé suspect suspendu
  synchronisé temporaire terminé tiré trouvé utilisé vert vide vivant visible voisin vu éloigné équipé
  explosé identifié métallique
  faible violent maximum minimum léger significatif variable imminent fort épars prochain dense froid chaud`);
/** Adjectives that precede their noun. */
const BEFORE_NOUN = wordSet('autre grand gros nouveau petit vieux deuxième dernier premier troisième haut');
const FEMININE_FORMS: Readonly<Record<string, string>> = {
  blanc: 'blanche',
  sec: 'sèche',
  muet: 'muette',
  gros: 'grosse',
  vieux: 'vieille',
  nouveau: 'nouvelle',
  complet: 'complète',
  maximum: 'maximale',
  minimum: 'minimale',
};
const FEMININE_ENDINGS: readonly [end: RegExp, feminine: string][] = [
  [/eux$/, 'euse'],
  [/f$/, 've'],
  [/el$/, 'elle'],
  [/en$/, 'enne'],
  [/er$/, 'ère'],
  [/e$/, 'e'],
  [/$/, 'e'],
];

function feminineOf(adjective: string): string {
  const [end, feminine] = FEMININE_ENDINGS.find(([ending]) => ending.test(adjective)) ?? [/$/, 'e'];
  return FEMININE_FORMS[adjective] ?? adjective.replace(end, feminine);
}

/** An adjective in the gender and number of its noun. */
function inflected(adjective: string, { isFeminine, isPlural }: Noun): string {
  const form = isFeminine ? feminineOf(adjective) : adjective;
  if (!isPlural || /[sx]$/.test(form)) return form;
  return form.replace(/al$/, 'au') + (/(?:al|eau)$/.test(form) ? 'x' : 's');
}

/**
 * A wording in which only one word agrees with the noun: "partiellement immergé", "signalé par", "fermé à la
 * navigation".
 */
const AGREEING = /^(partiellement |non |très |semi-)?(\S+)( (?:par|comme|à|de|en|sur|pour)(?: .*)?)?$/;

interface Adjective {
  /** False if a complement follows the adjective, as in "fermé à la navigation", or must follow, as after "signalé par". */
  isWhole: boolean;
  agreeWith: (noun: Noun) => string;
  isBeforeNoun: boolean;
}

/** Recognises a French wording as an adjective; null if it isn't a known one. */
export function adjectiveIn(french: string): Adjective | null {
  if (french === 'peu fiable')
    return {
      agreeWith: ({ isPlural }) => (isPlural ? 'peu fiables' : french),
      isWhole: true,
      isBeforeNoun: false,
    };
  const [, before = '', word = '', complement = ''] = AGREEING.exec(french) ?? [];
  const isAdjective = (candidate: string) => ADJECTIVES.has(candidate) || BEFORE_NOUN.has(candidate);
  const adjective = isAdjective(word) ? word : word.replace(/s$/, '');
  if (!isAdjective(adjective)) return null;
  return {
    agreeWith: (noun) => before + inflected(adjective, noun) + complement,
    isWhole: !complement,
    isBeforeNoun: BEFORE_NOUN.has(adjective),
  };
}

const DETERMINERS: Readonly<
  Record<
    string,
    readonly [masculine: string, feminine: string, masculinePlural: string, femininePlural: string]
  >
> = {
  un: ['un', 'une', 'des', 'des'],
  ce: ['ce', 'cette', 'ces', 'ces'],
  ces: ['ce', 'cette', 'ces', 'ces'],
  'tous les': ['tout', 'toute', 'tous les', 'toutes les'],
  aucun: ['aucun', 'aucune', 'aucun', 'aucune'],
  toute: ['tout', 'toute', 'tous', 'toutes'],
};

/** The form of a determiner ("un", "ce", "tous les") that agrees with a noun; null for other words. */
export const determinerFor = (french: string, { isFeminine, isPlural }: Noun): string | null =>
  DETERMINERS[french]?.[(isPlural ? 2 : 0) + (isFeminine ? 1 : 0)] ?? null;

const VERBS = [
  ['est', 'sont'],
  ['sera', 'seront'],
  ['était', 'étaient'],
  ['peut', 'peuvent'],
  ['doit', 'doivent'],
  ['ne doit pas', 'ne doivent pas'],
  ['ne peut pas', 'ne peuvent pas'],
  ['n’est plus', 'ne sont plus'],
  ['n’est pas', 'ne sont pas'],
  ['n’était pas', 'n’étaient pas'],
  ['reste', 'restent'],
  ['a', 'ont'],
  ['aura lieu', 'auront lieu'],
  ['n’aura pas lieu', 'n’auront pas lieu'],
  ['dépasse', 'dépassent'],
] as const;

/** The form of a verb that agrees with its subject; null for other words. */
export function verbFor(french: string, { isPlural }: Noun): string | null {
  for (const verb of VERBS)
    for (const form of verb)
      if (french === form || french.startsWith(`${form} `))
        return verb[isPlural ? 1 : 0] + french.slice(form.length);
  return null;
}

/** Adds the definite article, which English messages leave out: "IN CHANNEL" becomes "dans le chenal". */
export function withArticle(french: string, { isFeminine, isPlural }: Noun): string {
  if (isPlural) return `les ${french}`;
  if (/^(?:[aeiouéèêâîôœ]|hélico|hydro|homme)/i.test(french)) return `l’${french}`;
  return `${isFeminine ? 'la' : 'le'} ${french}`;
}
