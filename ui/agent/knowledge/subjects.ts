import { asksForData } from '../../harbours/browse/questions';
import { plainWords } from '../answer/plainWords';
import { namesDay } from '../answer/timesInWords';
import { foldedWords } from './namedPlaces';
import type { Topic } from './sourceWriter';

// What a question is about, by its words in English and French. Each list stands once, with its exceptions.

/** The words of a question without accents, but with "where" for "où", which would read like "or", and "safe" for "sûr", like "on". */
export const questionText = (question: string) =>
  foldedWords(
    question
      .normalize('NFC')
      .replace(/(?<!\p{L})où(?!\p{L})/giu, 'where')
      .replace(/(?<!\p{L})sûre?s?(?!\p{L})|en sécurité/giu, 'safe'),
  ).join(' ');

/** What stays where it is: "Can I leave the boat at anchor?" */
const BOAT = '(?:(?:the|my|our|le|mon|notre) (?:boat|yacht|dinghy|tender|bateau|voilier|annexe)|her)';

/** The way back, or home. */
export const RETURNING =
  '(?:sail|go|come|get|be|head|motor|cross)(?:ing)? (?:back|home)|return(?:ing)?|rentr\\w+|reven\\w+|retour\\w*';

/** Words on going and on not going. Times beside them are those of the departure. */
export const LEAVING = [
  `leav(?:e|ing)(?! ${BOAT}\\b)`,
  'depart\\w*|set(?:ting)? (?:off|out|sail)|cast(?:ing)? off|slip(?:ping)? (?:the )?lines|weigh anchor|head(?:ing)? (?:off|out|for|to)',
  '(?<!\\b(?:let|the (?:wind|sea|swell|gale|storm)) )(?:go(?:ing)?|sail(?:ing)?|cross)(?! (?:back|home|aground|overboard|under|down$|to (?:be|blow|die|float|get|have|rain|sink))\\b)|get going|wait(?:ing)?|stay in (?:port|harbour)',
  'parti\\w*|pars|part|partons|partez|partai\\w*|appareill\\w*|prendre la mer|sortir|sortie|lev\\w+ l ancre|larguer',
  `quitter(?! ${BOAT}\\b)`,
  'y va|y aller|aller|traverser|naviguer|attend(?!ue?s?\\b)\\w*|rester au port|retarder',
].join('|');

const words = (...lists: string[]) => new RegExp(`\\b(?:${lists.join('|')})\\b`);

const STORM = '(?:gale|storm|blows|coup de vent|tempete)';
/** What a boat runs for a harbour with. */
const DAMAGE =
  '(?:engine|motor|moteur|mast|mat|rudder|safran|steering|barre|leak\\w*|taking (?:on )?water|voie d eau|injured|blesse\\w*)';

const HERE =
  '(?:(?<!(?:from|between) )here(?! to\\b)|(?<!(?:d|entre) )ici|(?:this|cet?) (?:place|spot|berth|anchorage|harbour|harbor|bay|cove|endroit|mouillage|port)|cette (?:place|baie|anse|crique))';

/** What one presses or sees on the screen. */
const CONTROLS = [
  'anchor (?:alarm|watch)|alarme (?:de |du |d )?(?:mouillage|ancre)',
  '(?:night|day|dark|light|red|demo\\w*|training) (?:mode|theme)|demonstration|full ?screen|settings?|menus?|buttons?|layers?|sidebar|screen|gpx|print\\w*|change (?:the )?language',
  'mode (?:nuit|jour|sombre|clair|demo\\w*)|plein ecran|reglages?|parametres|boutons?|calques?|ecran|imprim\\w+|chang\\w+ (?:de|la) langue',
  '(?:set|change|regler|changer) (?:the |my |les |mes )?(?:\\w+ )?(?:limits?|limites?|units?|unites?)',
  '(?:update|install|restart|close|mettre a jour|installer|redemarrer|fermer) (?:the |this |le |la |l )?(?:program(?:me)?|app(?:lication)?|software|logiciel|brivanta)',
].join('|');
/** "How do I leave night mode?" is about no departure. */
const TO_CONTROL = new RegExp(
  `\\b(?:leave|leaving|go(?:ing)? (?:in)?to|quitter|sortir d[eu]|aller (?:a|en|au|aux|dans)|passer (?:a|en|au)) (?:the |le |la |les |l )?(?:${CONTROLS})\\b`,
);

const SUBJECTS = {
  leaving: words(LEAVING),
  returning: words(RETURNING),
  /** The way. Broad on purpose: who asks whether to go in other words must get the verdict, too. */
  passage: words(
    'arriv\\w*|eta|crossing|on the way|(?:my|our) (?:route|passage)|out|across|make it|get there (?:before|by)|look|think',
    'en route|(?:ma|notre) route|trajet|traversee|(?<!\\b(?:a|the|cruising|boat) )pass|passe|passer(?! la nuit)|penses',
  ),
  weather: words(
    'weather|forecast|winds?|gales?|rough|calm|safe|dangerous|risky?|ok|hold|drag|roll\\w*',
    'meteo|quel temps|vents?|coups? de vent|secouer|calme|(?:est ce|c est) (?:\\w+ )?sur|dangereux|risques?|tenable|tenir|tient|chasser|roule',
  ),
  /** Wind, sea and sky at some hour, whoever sails: "Is it calm on Sunday afternoon?" */
  conditions: words(
    'wh?ea?the?r|forecasts?|wind\\w*|breez\\w*|gust\\w*|gales?|storm\\w*|squall\\w*|bl[eo]w\\w*|knots?|kn|kts?|beaufort|force \\d+',
    'seas?|sea state|waves?|wavy|swell\\w*|chopp?y|rough\\w*|bumpy|lumpy|calm\\w*|flat|quiet|conditions|nasty|danger\\w*|safe|rain\\w*|fog\\w*|thunder\\w*|lightning',
    'bad|awful|horrible|how .*look\\w*|(?:what|how) .*(?:like|is it|s it|be) (?:out|at sea|on|tomorrow|tonight|today|\\w+day)',
    'meteo|previsions?|(?:quel|beau|mauvais|gros|sale) temps|temps (?:fera|fait|prevu|qu il)|vent\\w*|bris\\w*|rafales?|souffl\\w*|tempetes?|grains?|orag\\w*|noeuds|nds?',
    'mer|vagues?|houl\\w*|creux|clapot\\w*|agitee?|forte|calmes?|secou\\w*|remu\\w*|plu(?:ie|vieux)|pleu\\w*|brouillard|brume',
  ),
  distance: words(
    'far|how long|distance|miles|loin|combien d (?:heures|jours)|combien de (?:temps|milles)|milles',
  ),
  staying: words(
    `stay|drag|chasser|spend the night|rester|passer la nuit|(?:leav(?:e|ing)|laiss\\w+|quitter) ${BOAT}`,
  ),
  /** Where the boat is: "Is this place safe tonight?" */
  here: words(HERE),
  safety: words('safe|ok|calme?|sheltered|dangerous|dangereux|risky|tenable'),
  /** What happens under way: "Should I turn back?" */
  turning: words(
    'turn(?:ing)? (?:back|a?round)|carry(?:ing)? on|(?:go|sail)(?:ing)? on(?! (?:the|an?|\\w+day|sat|sun|\\d))|keep going|press on|continue|demi tour|continuer|poursuivre',
  ),
  tide: words('(?:high|low) (?:water|tide)|tides?|(?:pleine|basse) mer|maree (?:haute|basse)|marees?'),
  shelter: words(
    'shelter\\w*(?! (?:bay|cove)\\b)|refuges?|hide|bolt ?hole|(?:sit|ride) out|protected (?:from|against)',
    'abri\\w*|refugier|protege\\w* (?:de|du|des|contre)',
    'safe (?:harbou?r|port|place|haven|anchorage)|port safe|(?:where|mettre|mise)\\b.* safe',
    `${STORM}\\b.* where (?:do|can|should|to|aller)|where (?:do|can|should|to|aller)\\b.* ${STORM}`,
    `${DAMAGE}\\b.* where (?:to|aller|(?:do|can|should|shall) (?:i|we) (?:go|head|sail))`,
  ),
  /** Of the crew, in words that are in no other list: "Do we risk it?" */
  crew: words('we|i|us|on|je|nous'),
  /** "Best time to leave the Canaries?" is no question about leaving now. */
  choice: words('when|which|best|how|what|where|quand|quel\\w*|comment|meilleure?s?|d ou|season|saison'),
  formalities: words(
    'clearance|clear in|customs|immigration|visas?|check in|ports? of entry|permits?|documents?|papers|q flag|declarations?|entry',
    'formalit\\w+|douanes?|ports? d entree|permis|papiers|zarpe|pavillon|entree',
  ),
  controls: words(CONTROLS),
  program: words(
    'program(?:me)?|app|software|brivanta|version|(?:a|user) manual|(?:the|this) map|who are you|who is the author|qui est l auteur|does (?:\\w+ ){1,3}mean',
    'appli(?:cation)?|logiciel|mode d emploi|qui es tu|veut dire|signifie',
  ),
  harbours: words(
    'harbou?rs?|ports?|marinas?|(?<!dragg?ing? (?:(?:the|our|my) )?)anchor\\w*(?! (?:alarm|watch|(?:(?:is|has|has been|s) )?dragg?(?:ing?|ed)))|berths?|moorings?|docks?|slip for|fuel|diesel',
    '(?<!alarme (?:de |du )?)mouill\\w+|(?<!alarme d )ancr\\w+(?! (?:a |qui )?(?:chasse|derape|ne tient pas))|carburant|ga[sz]oil|gazole',
  ),
} as const;

/** Whether a question is about one of the subjects. */
export function asksAbout(question: string, ...subjects: (keyof typeof SUBJECTS)[]): boolean {
  const text = questionText(question);
  return subjects.some((subject) => SUBJECTS[subject].test(text));
}

const QUESTION = /\?|^(?:can|could|do|does|is|are|will|would|should|shall|may|est|peut|peux|faut|doit|va)\b/i;

/** "We have a problem" asks nothing. */
export const isQuestion = (text: string) => QUESTION.test(text) || asksAbout(text, 'choice');

/** Whether a question without a known subject may be one about the active route: "Do we risk it?" */
export const mayBeOnRoute = (question: string) =>
  QUESTION.test(question) && asksAbout(question, 'crew') && !asksAbout(question, 'choice');

const BAD_WEATHER =
  /\b(gales?|storms?|bad weather|(?:any|is there|are there) (?:\w+ )?danger|coups? de vent|tempetes?|mauvais temps|(?:a t il|y a) (?:un |du |des )?dangers?)\b/;
const COMING =
  /\b(any|is there|are there|coming?|comming|ahead|on (?:the|our|my) (?:way|route)|expected|next|y a|a t il|prevue?s?|arrivent?|prochaine?|sur (?:la|ma|notre) route)\b/;

/** Whether a question is about bad weather to come, at whatever hour: "Any gale coming?" */
export function asksForBadWeather(question: string): boolean {
  const text = questionText(question);
  return BAD_WEATHER.test(text) && COMING.test(text);
}

/** Whether a question is about using the program: "How do I switch on night mode?", but not "Does the program say that we can leave?" */
export function isOnProgram(question: string): boolean {
  if (question.split(/[.,;:!?]/).some((clause) => TO_CONTROL.test(questionText(clause)))) return true;
  return (
    !asksAbout(question, 'leaving', 'formalities', 'harbours', 'shelter') &&
    (asksAbout(question, 'controls') ||
      (asksAbout(question, 'program') &&
        !asksAbout(question, 'passage', 'weather') &&
        !namesDay(plainWords(question)))) // "Quel est le programme demain ?"
  );
}

/** Which of the program's texts answer a question. */
export function topicOf(question: string): Topic {
  if (asksAbout(question, 'formalities')) return 'formalities';
  return asksAbout(question, 'harbours', 'shelter') || asksForData(question) ? 'harbours' : 'passages';
}
