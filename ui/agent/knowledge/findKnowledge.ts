import { searchIn, type TextPassage } from '../../../common/searchPassages';
import type { LatLng } from '../../../common/sphere';
import { voyageName } from '../../catalogue/names';
import { DAVIVUS, findRouteById } from '../../catalogue/passages';
import type { ContentLanguage } from '../../core/i18n/language';
import { MONTHS } from '../../core/i18n/months';
import { textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import { CLEARANCE_COUNTRIES, type ClearanceCountry } from '../../countries/clearance';
import { knowledge as words } from '../agentTexts';
import type { NearbyHarbours } from '../answer/nearbyHarbours';
import { isFarOff } from '../answer/timesInWords';
import { findHarbours, harboursNearby } from './findHarbours';
import { matchCommunityPoints } from './matchCommunityPoints';
import { matchRoutes } from './matchRoutes';
import { type Mention, mentionsIn } from './mentionsIn';
import { foldedWords, isAlsoWord } from './namedPlaces';
import {
  type Content,
  createSourceWriter,
  joinLines,
  loadContent,
  type SourceWriter,
  type Topic,
} from './sourceWriter';
import { asksAbout, isOnProgram, isQuestion, questionText, topicOf } from './subjects';
import { callForHelp, findHelp, troubleIn, withoutDragging } from './trouble';

/** Returns the months that a question names, 1 to 12. Ignores "may" and a leading "May", which are mostly the verb. */
function monthsIn(question: string): number[] {
  const questionWords = new Set(foldedWords(question.replace(/\bmay\b|^May\b/g, '')));
  // `other` is a text's plural form. Names of months have none.
  return MONTHS.flatMap((names, i) =>
    'other' in names || !names.some((name) => questionWords.has(foldedWords(name)[0] ?? '')) ? [] : [i + 1],
  );
}

/** What a question asks of the places of the one before: "How long does it take?" */
const FOLLOW_UP =
  /^(and|et|but|mais|what about|how about)\b|\b(it|there|y|la bas|how (long|far|many)|combien|distance|passages?|crossing|traversees?|routes?|seasons?|saisons?|months?|mois|winds?|vents?|weather|meteo|storms?|tempetes?|hurricanes?|ouragans?|cyclones?|currents?|courants?|waves|vagues|risks?|risques?|dangers?|piracy|piraterie|stops?|escales?)\b/;

/** Whether a question without a known place is about the places of the one before, not about another place or subject. */
function isFollowUp(question: string): boolean {
  const text = foldedWords(question).join(' ');
  return topicOf(question) !== 'passages' || monthsIn(question).length > 0 || FOLLOW_UP.test(text);
}

/** "Where is the nearest harbour?" means that of the boat, if her position is known, and not that of the place named before. */
const NEAREST = /\b(?:nearest|closest|plus proches?)\b(?!.* (?:it|there|la bas)\b)/;

/** Texts up to this score are about something else. */
const MIN_TEXT_SCORE = 0.2;
/** Words that occur in most questions and would match any text. */
const FILLER_WORDS =
  /\b(?:best|good|recommended|route|routes|sail|sailing|sailor|season|time|trip|plan|risks?|dangers?|meilleure?|bonne?|saison|navigation|naviguer|voyage|risques?|risque|partir|conseillee?)\b/gi;
const withoutFillers = (question: string) => question.replace(FILLER_WORDS, ' ');
/** Above this score a question counts as naming a voyage. */
const MIN_NAME_SCORE = 0.6;
const MAX_VOYAGES = 2;

/** Words of a water's name that would match any text. */
const WATER_WORDS = /\b(?:long island|island|sound|bay|sea|gulf|channel|of|the|mer|golfe|baie)\b/gi;

/** Finds the voyages of the catalogue that a question names. The code calls a voyage a "davivu". */
function findVoyages(question: string, write: SourceWriter): FoundPassage[] {
  const namedVoyages = DAVIVUS.map((plan) => ({
    plan,
    section: '',
    text: (['en', 'fr'] as const).map((language) => voyageName(plan, textsIn(language))).join('. '),
  }));
  return searchIn(namedVoyages)(withoutFillers(question), MAX_VOYAGES).flatMap(({ plan, score }) =>
    score > MIN_NAME_SCORE ? [write.voyage(plan)] : [],
  );
}

function findCountries(
  mentions: readonly Mention[],
  topic: Topic,
  language: ContentLanguage,
  write: SourceWriter,
) {
  const ids = new Set(mentions.flatMap(({ place }) => place.countries));
  // A wide area has many countries: each gets a short text.
  const isBrief = mentions.some(({ place }) => place.isWide);
  return CLEARANCE_COUNTRIES.filter(({ id }) => ids.has(id))
    .map((country) => write.country(country, topic, isBrief))
    .sort((a, b) => a.section.localeCompare(b.section, language));
}

const MAX_TEXTS = 4;

/** Full-text search in passages and countries, the fallback when nothing else is found. */
function findTexts(question: string, content: Content, write: SourceWriter): FoundPassage[] {
  const passages = Object.entries(content.passages.routes).map(([id, text]) => ({ id, section: '', text }));
  const countries = CLEARANCE_COUNTRIES.map((country) => ({
    country,
    section: '',
    text: joinLines(content.countries.introduction[country.id], content.countries.formalities[country.id]),
  }));
  const texts: (TextPassage & { id?: string; country?: ClearanceCountry })[] = [...passages, ...countries];
  return searchIn(texts)(withoutFillers(question), MAX_TEXTS).flatMap(({ id = null, country, score }) => {
    if (score <= MIN_TEXT_SCORE) return [];
    const route = findRouteById(id);
    return country ? [write.country(country, topicOf(question), false)] : route ? [write.passage(route)] : [];
  });
}

interface Context {
  /** Earlier questions, for a follow-up such as "And in March?". */
  earlierQuestions?: string;
  /** Whether the question names a departure: no text on board is about that one. */
  namesDeparture?: boolean;
  /** Whether it names a time that isn't understood. */
  isUnclear?: boolean;
  /** Where the sailor is. Of several harbours with a name the nearest counts. */
  near?: LatLng;
  /** Harbours near the boat, for a question about harbours that names no place. */
  nearby?: Promise<NearbyHarbours>;
}

/** What one answers to a question of the language model. */
const REPLY =
  /^\W*(yes|no|ok(ay)?|great|good|fine|sure|why( not)?|really|oui|non|d.accord|bien|super|parfait|pourquoi( pas)?|ah bon)\W*$/i;

/** Returns the program's own texts on a question in English or French. */
export async function findKnowledge(
  question: string,
  language: ContentLanguage,
  { earlierQuestions = '', namesDeparture = false, isUnclear = false, near, nearby }: Context = {},
): Promise<FoundPassage[]> {
  const trouble = troubleIn(`${earlierQuestions}\n${question}`);
  const help = trouble === null ? [] : await findHelp(trouble, language);
  if (help.length > 0 && !asksAbout(withoutDragging(question), 'shelter', 'harbours')) return help;
  if (help.length === 0 && isOnProgram(question)) {
    const t = textsIn(language);
    return [{ section: t(words.program), text: t(words.askManual) }];
  }
  const ownMentions = await mentionsIn(question, near ? [near] : []);
  const isFromBoat = NEAREST.test(questionText(question)) && (await nearby)?.around === 'boat';
  const isAboutEarlier = ownMentions.length === 0 && !isFromBoat && isFollowUp(question);
  const mentions = isAboutEarlier ? await mentionsIn(earlierQuestions, near ? [near] : []) : ownMentions;
  const topic = topicOf(isAboutEarlier ? `${earlierQuestions}\n${question}` : question);
  const content = await loadContent(language);
  const write = createSourceWriter(language, content, monthsIn(question));
  const countries = () => findCountries(mentions, topic, language, write);
  const isForShelter = asksAbout(question, 'shelter');
  const isNearby = mentions.every(
    ({ place }) => place.isUnknown || (place.position && (isForShelter || !place.harbour)),
  );
  const harbours = async () =>
    isNearby && nearby ? harboursNearby(await nearby, language) : findHarbours(question, mentions, language);
  const isWide = mentions.some(({ place }) => place.isWide);

  const findByTopic = {
    formalities: async () => {
      const guides = countries();
      return guides.length > 0 ? [...guides, write.everywhere()] : [];
    },
    harbours: async () => {
      const points = await matchCommunityPoints(question, language);
      const harbourSources = isNearby && points.length > 0 ? [] : await harbours();
      return [...harbourSources, ...points, ...(isWide ? [] : countries())];
    },
    passages: async () => {
      const [first, second] = mentions;
      const isThere = first && !first.role && !second;
      if (isThere && namesDeparture && !first.place.harbour) return []; // "Is Portland Bill rough tomorrow?"
      const isInPort = isThere && first.place.harbour; // "A laundry in Camaret?"
      const routes = isInPort && !asksAbout(question, 'leaving', 'passage') ? [] : matchRoutes(mentions);
      const passages = [...routes.map(write.passage), ...findVoyages(question, write)];
      if (passages.length > 0)
        return mentions.length === 1 && !isWide ? [...passages, ...countries()] : passages;
      const waters = mentions.filter(({ place }) => place.water);
      const unknownWaters = waters.filter(({ place }) => place.isUnknown);
      const isWord = ({ place }: Mention) => isAlsoWord(place.name.toLowerCase()); // "the Channel"
      const names = unknownWaters.flatMap((water) =>
        isWord(water) ? [] : [water.place.name.replace(WATER_WORDS, ' ')],
      );
      // The guides tell of seas that aren't places here: "Best season for the Adriatic?"
      const texts = names.length > 0 ? findTexts(names.join(' '), content, write) : [];
      if (texts.length > 0 || unknownWaters.some((water) => water.place.course || isWord(water)))
        return texts;
      const inPort = mentions.length > 0 ? await harbours() : [];
      if (isInPort && asksAbout(question, 'tide')) return inPort;
      const isOnSeason = asksAbout(question, 'choice'); // "Best season for the Gulf of Lion?"
      const isOffCountry = mentions.some(
        ({ place: { water, coast, position } }) => (water || (coast && isOnSeason)) && !position,
      );
      return isOffCountry ? [...countries(), ...inPort] : [...inPort, ...countries()];
    },
  };
  const sources = await findByTopic[topic]();
  // No text on board is about this departure, about turning back or about where the boat is.
  const isOnDeparture =
    asksAbout(question, 'returning') || (asksAbout(question, 'leaving') && isFarOff(question));
  const isOnNow =
    namesDeparture ||
    (isUnclear && asksAbout(question, 'leaving')) ||
    asksAbout(question, 'turning', 'here') ||
    (isOnDeparture && !asksAbout(question, 'choice'));
  if (help.length + sources.length > 0 || isOnNow) return [...help, ...sources];
  const texts = findTexts(question, content, write);
  const isOrdinary =
    isQuestion(question) ||
    REPLY.test(question) ||
    asksAbout(question, 'leaving', 'passage', 'weather', 'distance', 'tide');
  if (isOrdinary) return texts;
  // "Severed finger" may be an emergency in words that `troubleIn` doesn't know.
  const call = await callForHelp(language, true);
  const nothingElse = textsIn(language)(words.nothingElse);
  return texts.length > 0 ? [call, ...texts] : [{ ...call, text: `${call.text}\n${nothingElse}` }];
}
