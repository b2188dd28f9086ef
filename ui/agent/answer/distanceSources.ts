import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import type { FoundPassage } from '../../core/kit/createConversation';
import { pause } from '../../core/net/pause';
import { planOf } from '../../planning/routes/useUserRoutes';
import { chat } from '../agentTexts';
import { mentionsIn } from '../knowledge/mentionsIn';
import { asksAbout } from '../knowledge/subjects';
import type { AgentAppContext } from './agentContext';
import { distanceByWaterNm } from './distanceByWater';

/** Timeout of the search for a way, which can take long across an ocean. */
const TIMEOUT_MS = 10_000;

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
  const places = (await mentionsIn(question, [boat ?? mapCenter])).flatMap(
    ({ place: { name, position }, role }) => (position ? [{ name, position, role }] : []),
  );
  const start = boat ?? activeRoute?.waypoints[0];
  if (places.length === 1 && start)
    places.unshift({ name: t(boat ? chat.boat : chat.startOfRoute), position: start, role: 'start' });
  const [from, to] = places.toSorted((a, b) => Number(b.role === 'start') - Number(a.role === 'start'));
  if (!from || !to) return [];
  const search = distanceByWaterNm(from.position, to.position).catch(() => null);
  const nm = await Promise.race([search, pause(TIMEOUT_MS, undefined)]);
  if (typeof nm !== 'number') return [];
  const speedKn = activeRoute?.speedKn ?? planOf(null).speedKn;
  const values = { nm: nm.toFixed(0), hours: formatDaysHoursMinutes(nm / speedKn), knots: speedKn };
  return [{ section: `${from.name} → ${to.name}`, text: t(chat.byWater, values) }];
}
