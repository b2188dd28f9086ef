import { passagesOf, searchIn } from '../../../common/searchPassages';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn, withNoBreakBlanks } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import { knowledge as texts } from '../agentTexts';
import { plainWords } from '../answer/plainWords';
import { namesDay } from '../answer/timesInWords';
import { asksAbout, isQuestion, questionText } from './subjects';

// In English and French, without accents.
const PERSON =
  '(?:man|woman|crew|member|skipper|captain|mate|friend|husband|wife|son|daughter|dad|mum|mom|child|kid|someone|somebody|he|she|homme|femme|equipiere?|skippeur|capitaine|mari|fils|fille|enfant|ami|quelqu un|il|elle)';
const GEAR =
  '(?:rudder|steer(?:ing|age)|mast|keel|rig(?:ging)?|shrouds?|forestay|safran|gouvernail|barre|mat|quille|haubans?|etai)';
const BROKEN =
  '(?:broke\\w*|lost|gone|fell|fail\\w*|down|come|came|over|bent|jammed|snapped|cassee?|perdue?|tombee?|brisee?|bloquee?|arrachee?)';
const WATER_IN =
  '(?:in|into|over|above|up to) (?:the |our )?(?:boat|cabin|bilges?|floor\\w*|bunks?|engine room)';

const OVERBOARD_WORDS = [
  `over ?board|mob|(?:fell|falls|fallen|washed|swept) (?:off|in|over)|over the side|in the water|(?:is|are) in the sea|${PERSON} is missing`,
  `lost (?:an?|the|my|our) ${PERSON}|drown\\w*|${PERSON} (?:a l eau|a la mer)|(?:est|tombee?|passee?) (?:a l eau|a la mer)`,
  'par dessus (?:bord|le balcon|les filieres)|disparue?|se noie|noyade',
];
const AGROUND_WORDS = [
  'aground|grounded|(?:we|she|it|to) (?:re)?float|(?:se?|qu on|bateau) flott\\w*|sand ?banks?|stuck|(?:on|onto|towards) (?:the |a )?(?:rocks|reef|sand ?bar)|rocks (?:behind|close|near)|(?:hit|struck|touched) (?:an?|the|some\\w*|bottom)',
  'echou\\w*|(?:est|sommes|suis) plantes?|coinces?|cailloux|(?:vers|sur) les rochers|(?:touche|heurte|tape) (?:une?|le)|on a touche|talonne|poses? sur un',
];
const DRAGGING_WORDS = [
  '(?:anchor|hook|boat|we|she|it) (?:(?:is|are|s|re|has|have|has been|keeps?|started) )?drag(?:s|g?ing?|g?ed)|dragg?ing? (?:the |our |my )?anchor',
  'anchor (?:(?:is|has|s|keeps|has been) )?slip(?:s|ping|ped)|anchor (?:has |s )?(?:broken?|come|came) (?:out|loose|free)',
  'anchor (?:(?:is|does|did|will|has) not|(?:isn|doesn|didn|won|hasn) t|not) (?:hold\\w*|held|bit\\w+|set\\w*)',
  'anchor alarm (?:(?:is|has|just|keeps) )*(?:sound\\w*|ring\\w*|rang|beep\\w*|(?:goes|going|gone|went) off)|^(?:the |our |my )?anchor alarm(?: now)?$',
  'alarme (?:de |du |d )?(?:mouillage|ancre) (?:\\w+ )?(?:sonne\\w*|retenti\\w*)|^(?:l )?alarme (?:de |du |d )?(?:mouillage|ancre)$',
  '(?:ancre|mouillage) (?:a |qui )?(?:chasse|derape|ne (?:tient|croche) (?:pas|plus))|(?:on|bateau) (?:chasse|derape)',
];
const GEAR_LOST = `dismasted|demat\\w+|${GEAR} (?:is |has |s |about to |est |s est |a )?${BROKEN}|(?:lost|broken?|no|without an?|plus de|sans|perdu|casse) (?:the |our |le |la |notre )?${GEAR}`;
const GEAR_WORDS = [GEAR_LOST, 'rudder|steering|safran|gouvernail|barre ne|gps (?:is|est) \\w+'];
const OTHER_WORDS = [
  'mayday|pan pan|sos|distress|dsc|epirb|(?:life ?)?raft|life ?boat|helicopter|emergency|coast ?guard|abandon\\w*|rescue|need a (?:tow|doctor)',
  '(?:call for|need|send) help|(?:hear|send) (?:me|us|someone|somebody)|in trouble|going to die|en danger|envoyez|help (?:us|me)(?: please| now)?$|^(?:please )?help(?: please| now)?$',
  'secours|(?:a l|besoin d) aide|aide[rz] (?:nous|moi)$|detresse|urgence|helicoptere|radeau|evacuer',
  `water (?:is |s )?(?:rising|coming|pouring|gushing|everywhere)|water (?:\\w+ )?${WATER_IN}|(?:boat|we|to|start) sink|sinking(?! feeling)|bilges?|floorboards|leak\\w*|hole in`,
  '(?:taking(?: on| in)?|making|full of|filling up with) water|flooding|(?:boat|cabin) is filling',
  '(?:on|nous|bateau|de|va) coul\\w*|voie d eau|(?:prend|prenons|pris|fait|pleins?) (?:de )?l? ?(?:d )?eau|l eau (?:monte|entre|rentre|arrive)|dans les fonds|trou dans|fuite',
  'capsiz\\w*|upside down|turned over|rolled(?: over)?|knocked down|chavir\\w*|(?:est|s est|bateau) retournes?',
  '(?:has|just|boat|ship|about to) hit us|rammed|collided|collision|abordage|percute\\w*|rentre dedans',
  'attack(?:ed|ing|s)?(?= by| the| us|$)|pirates (?:are|on|coming)|armed men|attaqu\\w+|lightning (?:struck|hit)|struck by lightning|foudre tombee|foudroyes?',
  'adrift|(?:and|we) drift\\w*|^drift\\w*$|drift\\w* (?:and|ashore|on|onto|to|towards|into)|dragging onto|lee shore|we are lost|i am lost',
  'a la derive|on derive|derivons|derive (?:vers|sur|a)|(?:va|sommes) a la cote|on est perdus|sommes perdus',
  '(?<!light a )fire(?! (?:extinguishers?|island|station|works?|up|alarm))|flames|burn(?:ed|t|ing)|smok(?:e|ing)|explo(?:sion|ded)|(?:smell of|leaking) gas|(?:gas|co) (?:leak|alarm|detector)|carbon monoxide',
  'incendie|(?:au|en|le|pris|prend) feu(?! d)|feu (?:a bord|dans)|flammes|brule|fumee|(?:odeur|fuite) de gaz|(?:alarme|detecteur) (?:de )?(?:gaz|co|monoxyde)|monoxyde',
  `${PERSON} (?:fell|est tombee?)|injur\\w+|hurt|hit his|cut her|deep cut|bleed\\w*|blood(?! pressure)|unconscious|collapsed|passed out|faint(?:ed|s)|seizure|(?:had|has|having) (?:a )?stroke|chok(?:es|ing)|overdose`,
  '(?:not|cannot|cant|can t|isn t|doesn t) (?:breath\\w*|respond\\w*|wake\\w*)|hypothermia|very cold|chest pain|heart attack|very ill|is dead|bro(?:ken?) (?:a |his |her |my )?(?:leg|arm)',
  'blessee?|inconsciente?|perdu connaissance|respire|saigne|hemorragie|infarctus|crise cardiaque|malaise|s etouffe|hypothermie|est mort|casse (?:le bras|la jambe)|sur la tete',
];

const words = (...lists: string[]) => new RegExp(`\\b(?:${lists.join('|')})\\b`);
const OVERBOARD = words(...OVERBOARD_WORDS);
const AGROUND = words(...AGROUND_WORDS);
const DRAGGING = words(...DRAGGING_WORDS);
const ON_GEAR = words(...GEAR_WORDS);
const IN_TROUBLE = words(
  ...OVERBOARD_WORDS,
  ...AGROUND_WORDS,
  ...DRAGGING_WORDS,
  ...GEAR_WORDS,
  ...OTHER_WORDS,
);

/** Without "the anchor drags", which asks for no anchorage: "My anchor drags, where is a marina?" */
export const withoutDragging = (question: string) => questionText(question).replace(DRAGGING, ' ');

/** Passages of the handbook with a lower score are about something else. */
const MIN_SCORE = 0.3;

/** Clauses are judged apart: "water in the bilge, ok to sail tomorrow?" */
const CLAUSE_END = /[.,;:!?]+|(?<!\p{L})(?:and|but|et|mais)(?!\p{L})/iu;
/** Troubles that outweigh whatever else their clause is about. */
const NOW = words(
  '(?:(?:we|i|boat) (?:are|re|am|m|is)|on est|nous sommes|bateau est) (?:\\w+ )?(?:aground|on fire|echoue\\w*|en feu)',
  'sinking(?! feeling)|taking on water|dragging onto|abandon(?:ing|ner)? (?:the |le )?(?:ship|boat|bateau)',
);
/** Troubles that outweigh a question about leaving or a harbour: "Can we go on with a broken rudder?" */
const BAD = words(GEAR_LOST, ...DRAGGING_WORDS, 'leaking', 'voie d eau');
/** "Where is a fire station?" */
const ON_FACTS =
  /\b(?:where|which|what(?! (?:if|now|to do|do|should|can)\b)|how many|^(?:do|does)|(?:is|are) there|any|will we|rules?|allowed|mandatory|required|buy|repair\w*|best|ou|quels?|quelle|combien|faut il|peut on(?! (?:continuer|partir|rentrer|repartir))|y a t il|obligatoires?|assurance)\b/;
const PAST =
  /\b(?:yesterday|last (?:week|month|year|season)|(?:days|weeks|months|years) ago|hier|derniere?)\b/;

/** Whether a question is about an emergency on board, not about a passage, a harbour or a rule. */
function hasTrouble(question: string): boolean {
  const asks = isQuestion(question);
  return question.split(CLAUSE_END).some((clause) => {
    const text = questionText(clause);
    const isAsked = asks || namesDay(plainWords(clause)); // unlike "gas alarm going off"
    const isOnOther =
      asksAbout(clause, 'shelter', 'harbours', 'formalities') ||
      (isAsked && asksAbout(clause, 'leaving', 'weather'));
    const isOrdinary = ON_FACTS.test(text) || PAST.test(text) || (isOnOther && !BAD.test(text));
    return NOW.test(text) || (IN_TROUBLE.test(text) && !isOrdinary);
  });
}

/** What is asked next in an emergency: "What now?", "Who do I call?" */
const WHAT_NOW =
  /^(?:now|then|what|who|how|when|can we get off|maintenant|apres|ensuite|que?|quoi|qui|comment|quand|on fait|on appelle)\b(?: \w+){0,6}$/;
const IS_IT_BAD = /^(?:is it|are we|est ce|c est|on est) (?:dangerous|safe|ok|serious|dangereux|grave)$/;

const goesOnWithTrouble = (question: string) => {
  const text = questionText(question).replace(/^(?:(?:ok|and|so|et|alors) )+/, '');
  const namesOtherTime = namesDay(plainWords(text.replace(/\b(?:now|maintenant)\b/g, '')));
  return (
    IS_IT_BAD.test(text) ||
    (WHAT_NOW.test(text) &&
      !asksAbout(text, 'leaving', 'weather', 'distance', 'shelter', 'harbours', 'formalities') &&
      !namesOtherTime)
  );
};

/** A question goes on with those just before it, and a pasted text has any number of lines. */
const MAX_QUESTIONS = 3;

/**
 * The emergency that the last of some questions is about, one a line. "What now?" is about that of the question before, "Too windy
 * tomorrow?" isn't.
 */
export function troubleIn(questions: string): string | null {
  const lines = questions.split('\n').slice(-MAX_QUESTIONS);
  const last = lines.pop() ?? '';
  if (hasTrouble(last)) return last;
  return lines.length > 0 && goesOnWithTrouble(last) ? troubleIn(lines.join('\n')) : null;
}

const HANDBOOK = {
  en: () => import('../../../data/handbook/en.md?raw'),
  fr: () => import('../../../data/handbook/fr.md?raw'),
};
const MANUAL = import.meta.glob<string>('../../safety/manual/{60,61,64}-*.md', {
  query: '?raw',
  import: 'default',
});

/** A section of a page of the manual, the first unless told otherwise. */
async function manualSection(page: string, language: ContentLanguage, number = 1): Promise<FoundPassage> {
  const markdown = (await MANUAL[`../../safety/manual/${page}.${language}.md`]?.()) ?? '';
  const [section = '', ...lines] = markdown.split(/^## /m)[number]?.split('\n') ?? [];
  return { section, text: withNoBreakBlanks(lines.join('\n').replaceAll('**', '').trim()) };
}

/** Whom to call, and how: what the handbook says before anything else, or only its first advice. */
export async function callForHelp(language: ContentLanguage, isShort = false): Promise<FoundPassage> {
  const [first] = passagesOf((await HANDBOOK[language]()).default);
  const [, ...advice] = first?.text.split(/(?<=\.) /) ?? [];
  const text = advice.slice(0, isShort ? 1 : undefined).join(' ');
  return { section: textsIn(language)(texts.inDanger), text, opens: 'tab:safety/distress' };
}

/** Finds whom to call, then what the manual or the handbook says on this trouble. Somebody overboard is marked first: that takes a second. */
export async function findHelp(trouble: string, language: ContentLanguage): Promise<FoundPassage[]> {
  const text = questionText(trouble);
  const call = await callForHelp(language);
  if (OVERBOARD.test(text)) return [await manualSection('60-man-overboard', language), call];
  if (AGROUND.test(text))
    return [call, { ...(await manualSection('64-aground', language)), opens: 'tab:safety/grounding' }];
  // The bearings first: mostly there is still time to drop it again.
  if (DRAGGING.test(text)) return [await manualSection('61-anchor', language, 2), call];
  if (!ON_GEAR.test(text)) return [call];
  const [, ...others] = passagesOf((await HANDBOOK[language]()).default);
  return [call, ...searchIn(others)(trouble, 2).filter(({ score }) => score > MIN_SCORE)];
}
