import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import { pause } from '../../core/net/pause';
import { countryNames } from '../../harbours/card/countryNames';
import { SEASEEK_POIS } from '../../harbours/pilot/seaSeekPois';
import { planOf } from '../../planning/routes/useUserRoutes';
import { chat, knowledge } from '../agentTexts';
import { mentionsIn } from '../knowledge/mentionsIn';
import { type NamedPlace, portOf } from '../knowledge/namedPlaces';
import { asksAbout } from '../knowledge/subjects';
import type { AgentAppContext } from './agentContext';
import { distanceByWaterNm } from './distanceByWater';

/** Timeout of the search for a way, which can take long across an ocean. */
const TIMEOUT_MS = 10_000;

/** The harbour's name, with its country if another one has a harbour of that name: "Newport (United States)" */
function labelOf({ name, harbour }: NamedPlace, language: ContentLanguage): string {
  if (!harbour) return name;
  const ownName = language === 'fr' ? harbour.nameFr : harbour.name;
  const hasNamesake = SEASEEK_POIS.some(
    (poi) => poi.name === harbour.name && poi.country !== harbour.country,
  );
  return hasNamesake ? `${ownName} (${countryNames(language).of(harbour.country)})` : ownName;
}

/**
 * The distance by water between two places, as a source for "How far is it from Cowes to Cherbourg?" If the question names one, it is that
 * from the boat or, if its position is unknown, from the beginning of the active route.
 */
export async function distanceSources(
  question: string,
  { boat, activeRoute, mapCenter }: Pick<AgentAppContext, 'boat' | 'activeRoute' | 'mapCenter'>,
  language: ContentLanguage,
): Promise<FoundPassage[]> {
  if (!asksAbout(question, 'distance')) return [];
  const t = textsIn(language);
  const mentions = (await mentionsIn(question, [boat ?? mapCenter])).filter(({ role }) => role !== 'way');
  const places = mentions.flatMap(({ place, role }) => {
    const position = portOf(place);
    return position ? [{ name: labelOf(place, language), position, role }] : [];
  });
  // Who names two places doesn't ask for the distance from the boat to one of them.
  if (places.length < 2 && mentions.length > 1)
    return mentions.flatMap(({ place: { name, isUnknown } }) =>
      isUnknown ? [{ section: t(knowledge.unknownPlace, { place: name }), text: t(chat.noDistance) }] : [],
    );
  const start = boat ?? activeRoute?.waypoints[0];
  if (places.length === 1 && start)
    places.unshift({ name: t(boat ? chat.boat : chat.startOfRoute), position: start, role: 'start' });
  const [from, ...others] = places.toSorted(
    (a, b) => Number(b.role === 'start') - Number(a.role === 'start'),
  );
  const to = others.find(({ role }) => role === 'end') ?? others[0];
  if (!from || !to) return [];
  const search = distanceByWaterNm(from.position, to.position).catch(() => null);
  const nm = await Promise.race([search, pause(TIMEOUT_MS, undefined)]);
  if (typeof nm !== 'number') return [];
  const speedKn = activeRoute?.speedKn ?? planOf(null).speedKn;
  const values = { nm: nm.toFixed(0), hours: formatDaysHoursMinutes(nm / speedKn), knots: speedKn };
  return [{ section: `${from.name} → ${to.name}`, text: t(chat.byWater, values) }];
}
