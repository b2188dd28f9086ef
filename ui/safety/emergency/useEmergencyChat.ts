import { searchIn } from '../../../common/searchPassages';
import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { formatBearing3, formatLatLng2 } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { createConversation } from '../../core/kit/createConversation';
import { streamAnswer } from '../../core/net/aiWriting';
import { type NearbyPoi, nearbySeaSeekPOIsOfTypes } from '../../harbours/pilot/nearbyPois';
import { emergencyNavSystemPrompt, formatRagPassages } from './emergencyPrompt';
import { emergency as texts } from './emergencyTexts';
import { ragSearch } from './handbookSearch';
import { sightPlaceAt } from './sightPlace';
import { computeSunData } from './sunData';

const PORTS = 3;
const WITHIN_NM = 3000;

/** "Horta: course 274° true, 312 NM", the nearest first. */
function nearestPorts({ lat, lng }: LatLng): string[] {
  const t = textsIn(contentLanguage());
  const near = nearbySeaSeekPOIsOfTypes(lat, lng, WITHIN_NM, ['port', 'marina'], 4 * PORTS);
  const isFirst = ({ poi }: NearbyPoi, i: number) => near.findIndex((one) => one.poi.name === poi.name) === i;
  const ports = near.filter(isFirst).slice(0, PORTS); // a port can have a marina of the same name
  return ports.map(({ poi, distanceNm }) =>
    t(texts.nearestPort, {
      name: poi.name,
      bearing: formatBearing3(initialBearingDeg(lat, lng, poi.lat, poi.lng)),
      miles: Math.round(distanceNm),
    }),
  );
}

/** The nearest ports as a passage, for a question that speaks of them. */
function portsFor(question: string, place: LatLng, ports: readonly string[]) {
  const t = textsIn(contentLanguage());
  const heading = t(texts.portsFrom, { place: formatLatLng2(place.lat, place.lng) });
  const passage = { section: t(texts.nearestPorts), text: [heading, ...ports].join('\n') };
  return ports.length > 0 ? searchIn([passage])(question, 1).filter(({ score }) => score > 0.3) : [];
}

/** The conversation with the emergency navigator, who answers from the handbook. */
export const useEmergencyChat = createConversation(async function* ({
  text,
  messages,
  signal,
  showFound,
  showRead,
}) {
  const nowMs = Date.now();
  const place = sightPlaceAt(nowMs);
  const ports = nearestPorts(place);
  const passages = [...portsFor(text, place, ports), ...(await ragSearch(text, 5))];
  showFound(passages);
  const sun = computeSunData(place.lat, place.lng, nowMs);
  const prompt = emergencyNavSystemPrompt(contentLanguage(), { ...place, nowMs, sun, ports });
  yield* streamAnswer({
    systemPrompt: prompt + formatRagPassages(passages),
    messages,
    temperature: 0.5,
    maxTokens: 8000,
    signal,
    onPromptProgress: showRead,
  });
});
