import { breather } from '../../core/breather';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import {
  type ActiveCaptainPoi,
  type ActiveCaptainSummary,
  getActiveCaptainSummary,
  lengthUnitOf,
  loadCommunityPoints,
  useCommunityPoints,
} from '../../harbours/community/activeCaptain';
import { communityDetails, communityTypes } from '../../harbours/harbourTexts';
import { foldedWords } from './namedPlaces';

const MAX_POINTS = 5;
/** Number of points that are checked for the facilities in the question. */
const MAX_CANDIDATES = 200;

/** Facilities of a point: their group in its record, and the words that ask for them. */
const FACILITIES = {
  diesel: ['fuel', /\b(diesel|gazole|gasoil|fuel|carburant)\b/],
  gas: ['fuel', /\b(gas|gasoline|petrol|essence)\b/],
  wifi: ['amenity', /\b(wi ?fi|internet)\b/],
  laundry: ['amenity', /\b(laundry|laverie)\b/],
  shower: ['amenity', /\b(showers?|douches?)\b/],
  restaurant: ['amenity', /\brestaurants?\b/],
  water: ['amenity', /\b(water|eau)\b/],
} as const satisfies Record<string, readonly ['fuel' | 'amenity', RegExp]>;
type Facility = keyof typeof FACILITIES;
const facilities = Object.keys(FACILITIES) as Facility[];

const KINDS: Readonly<Record<string, RegExp>> = {
  Marina: /\bmarinas?\b/,
  Anchorage: /\b(anchor\w*|mouill\w+|moorings?)\b/,
  Bridge: /\b(bridges?|ponts?)\b/,
  Lock: /\b(locks?|ecluses?)\b/,
};

/** Words for kinds of points and facilities. They are excluded from the search for place names. */
const SUBJECT_WORDS = [...Object.values(KINDS), ...facilities.map((facility) => FACILITIES[facility][1])];

const hasFacility = (summary: ActiveCaptainSummary | null, facility: Facility) =>
  summary?.[FACILITIES[facility][0]][facility] === 'Yes';

/** Returns the known parts of a point's address. */
const placeOf = ({ contact }: ActiveCaptainSummary) =>
  [contact.addressCity, contact.addressState, contact.addressCountry].filter(
    (part) => part && part !== 'Unknown',
  );

function sourceOf(
  poi: ActiveCaptainPoi,
  summary: ActiveCaptainSummary | null,
  language: ContentLanguage,
): FoundPassage {
  const t = textsIn(language);
  const kind = communityTypes[poi.type as keyof typeof communityTypes];
  const vhf = summary?.contact.vhfChannel;
  const navigation = summary?.navigation ?? {};
  const bridgeHeight = Number(navigation.bridgeHeight);
  return {
    section: poi.name,
    text: [
      [kind ? t(kind) : poi.type, summary && placeOf(summary).join(', ')].filter(Boolean).join(' · '),
      vhf && vhf !== 'Unknown' && `VHF ${vhf}`,
      bridgeHeight > 0 && `${t(communityDetails.bridgeHeight)} ${bridgeHeight} ${lengthUnitOf(navigation)}`,
      facilities
        .filter((facility) => hasFacility(summary, facility))
        .map((facility) => t(communityDetails[facility]))
        .join(', '),
    ]
      .filter(Boolean)
      .join('\n'),
    opens: `community:${poi.id}`,
  };
}

interface Candidate {
  poi: ActiveCaptainPoi;
  /** Number of words that the question shares with the point's name and address. */
  score: number;
}

/** Returns the points of the requested kinds whose name or address contains one of the words. */
async function pointsNamed(placeWords: ReadonlySet<string>, kinds: readonly string[]): Promise<Candidate[]> {
  const { pois, summaries } = useCommunityPoints.getState();
  const yieldToPage = breather();
  const candidates: Candidate[] = [];
  for (const poi of pois) {
    await yieldToPage();
    if (kinds.length > 0 && !kinds.includes(poi.type)) continue;
    const summary = summaries[poi.id] as { contact?: Record<string, unknown> } | undefined;
    const { addressCity = '', addressState = '' } = summary?.contact ?? {};
    const pointWords = foldedWords(`${poi.name} ${addressCity} ${addressState}`);
    const score = pointWords.filter((word) => placeWords.has(word)).length;
    if (score > 0) candidates.push({ poi, score });
  }
  return candidates;
}

/**
 * Returns the points of the ActiveCaptain community that best match the places and facilities in a question. Empty if the file with
 * these points isn't installed.
 */
export async function matchCommunityPoints(
  question: string,
  language: ContentLanguage,
): Promise<FoundPassage[]> {
  await loadCommunityPoints();
  const points = useCommunityPoints.getState();
  if (points.pois.length === 0) return [];
  const questionWords = foldedWords(question);
  const questionText = questionWords.join(' ');
  const kinds = Object.keys(KINDS).filter((kind) => KINDS[kind]?.test(questionText));
  const wantedFacilities = facilities.filter((facility) => FACILITIES[facility][1].test(questionText));
  const isPlaceWord = (word: string) =>
    word.length > 3 && !SUBJECT_WORDS.some((pattern) => pattern.test(word));
  const candidates = await pointsNamed(new Set(questionWords.filter(isPlaceWord)), kinds);
  return candidates
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_CANDIDATES)
    .map(({ poi, score }) => {
      const summary = getActiveCaptainSummary(points, poi.id);
      const matchingFacilities = wantedFacilities.filter((facility) => hasFacility(summary, facility));
      return { poi, summary, score: score + matchingFacilities.length };
    })
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_POINTS)
    .map(({ poi, summary }) => sourceOf(poi, summary, language));
}
