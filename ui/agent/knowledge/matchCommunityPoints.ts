import { breather } from '../../core/breather';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import {
  type ActiveCaptainPoi,
  type ActiveCaptainSummary,
  getActiveCaptainSummary,
  loadCommunityPoints,
  useCommunityPoints,
} from '../../harbours/community/activeCaptain';
import { communityDetails, communityTypes } from '../../harbours/harbourTexts';
import { foldedWords } from './namedPlaces';

const MAX_POINTS = 5;
/** So many are looked at closely. */
const MAX_CANDIDATES = 200;

/** What a place can have, by the words that ask for it. */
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

const has = (summary: ActiveCaptainSummary | null, facility: Facility) =>
  summary?.[FACILITIES[facility][0]][facility] === 'Yes';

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
  const height = Number(summary?.navigation.bridgeHeight);
  return {
    section: poi.name,
    text: [
      [kind ? t(kind) : poi.type, summary && placeOf(summary).join(', ')].filter(Boolean).join(' · '),
      vhf && vhf !== 'Unknown' && `VHF ${vhf}`,
      height > 0 && `${t(communityDetails.bridgeHeight)} ${height} m`,
      facilities
        .filter((facility) => has(summary, facility))
        .map((facility) => t(communityDetails[facility]))
        .join(', '),
    ]
      .filter(Boolean)
      .join('\n'),
    opens: `community:${poi.id}`,
  };
}

/** The points of the community that a question names, with what it asks for first. None where their file isn't installed. */
export async function matchCommunityPoints(
  question: string,
  language: ContentLanguage,
): Promise<FoundPassage[]> {
  await loadCommunityPoints();
  const points = useCommunityPoints.getState();
  if (points.pois.length === 0) return [];
  const words = foldedWords(question);
  const questionText = words.join(' ');
  const places = new Set(words.filter((word) => word.length > 3));
  const kinds = Object.keys(KINDS).filter((kind) => KINDS[kind]?.test(questionText));
  const wanted = facilities.filter((facility) => FACILITIES[facility][1].test(questionText));
  for (const pattern of [...Object.values(KINDS), ...facilities.map((facility) => FACILITIES[facility][1])])
    for (const word of places) if (pattern.test(word)) places.delete(word);
  const pause = breather();
  const candidates: { poi: ActiveCaptainPoi; summary: ActiveCaptainSummary | null; score: number }[] = [];
  for (const poi of points.pois) {
    await pause();
    if (kinds.length > 0 && !kinds.includes(poi.type)) continue;
    const raw = points.summaries[poi.id] as { contact?: Record<string, unknown> } | undefined;
    const { addressCity = '', addressState = '' } = raw?.contact ?? {};
    const score = foldedWords(`${poi.name} ${addressCity} ${addressState}`).filter((word) =>
      places.has(word),
    ).length;
    if (score > 0) candidates.push({ poi, summary: null, score });
  }
  return candidates
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_CANDIDATES)
    .map((candidate) => {
      const summary = getActiveCaptainSummary(points, candidate.poi.id);
      return {
        ...candidate,
        summary,
        score: candidate.score + wanted.filter((facility) => has(summary, facility)).length,
      };
    })
    .sort((a, b) => b.score - a.score)
    .slice(0, MAX_POINTS)
    .map(({ poi, summary }) => sourceOf(poi, summary, language));
}
