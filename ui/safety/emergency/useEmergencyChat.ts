import { searchIn } from '../../../common/searchPassages';
import { initialBearingDeg, type LatLng } from '../../../common/sphere';
import { withoutAccents } from '../../../common/withoutAccents';
import { formatBearing3, formatLatLng2 } from '../../core/i18n/format';
import { contentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { createConversation } from '../../core/kit/createConversation';
import { streamReply } from '../../core/net/aiWriting';
import { place as placeTexts } from '../../harbours/harbourTexts';
import { nearbySeaSeekPOIsOfTypes } from '../../harbours/pilot/nearbyPois';
import { emergencyNavSystemPrompt, formatRagPassages } from './emergencyPrompt';
import { emergency as texts } from './emergencyTexts';
import { ragSearch } from './handbookSearch';
import { sightPlaceAt } from './sightPlace';
import { computeSunData } from './sunData';

const PORT_COUNT = 3;
const WITHIN_NM = 3000;

/** The nearest ports as texts, nearest first: "Horta: course 274° true, 312 NM". */
function nearestPorts({ lat, lng }: LatLng): string[] {
  const t = textsIn(contentLanguage());
  const nearbyPorts = nearbySeaSeekPOIsOfTypes(lat, lng, WITHIN_NM, ['port', 'marina'], 4 * PORT_COUNT);
  // A port and its marina can have the same name: only the nearer one is kept.
  const names = nearbyPorts.map(({ poi }) => poi.name);
  const ports = nearbyPorts.filter(({ poi }, i) => names.indexOf(poi.name) === i).slice(0, PORT_COUNT);
  return ports.map(({ poi, distanceNm }) =>
    t(texts.nearestPort, {
      name: poi.hasBar ? `${poi.name} (${t(placeTexts.breaks)})` : poi.name,
      bearing: formatBearing3(initialBearingDeg(lat, lng, poi.lat, poi.lng)),
      miles: Math.round(distanceNm),
    }),
  );
}

/** The words for a harbour in English and French questions, without accents. */
const HARBOUR = /\b(?:harbou?rs?|ports?|marinas?|havens?|shelters?|refuges?|havres?|abri\w*)\b/;
/** Where "port" is the left side, or French for wearing something. */
const NO_HARBOUR =
  /\b(?:(?:to|on|hard a) port\b|port (?:side|tack|engine|bow|beam|quarter|stern|hull|tank|shrouds?|rudder|hand|du (?:gilet|harnais))\b)/g;

/** The nearest ports as a passage for the language model, if the question is about harbours; else an empty list. */
export function portsPassage(question: string, place: LatLng, ports: readonly string[]) {
  if (ports.length === 0) return [];
  const about = withoutAccents(question).replace(NO_HARBOUR, '');
  const t = textsIn(contentLanguage());
  const heading = t(texts.portsFrom, { place: formatLatLng2(place.lat, place.lng) });
  const passage = { section: t(texts.nearestPorts), text: [heading, ...ports].join('\n') };
  if (HARBOUR.test(about)) return [{ ...passage, score: 1 }];
  return searchIn([passage])(about, 1).filter(({ score }) => score > 0.3);
}

/** The chat with the emergency navigator: the language model answers from the handbook's passages. */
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
  const passages = [...portsPassage(text, place, ports), ...(await ragSearch(text, 5))];
  showFound(passages);
  const sun = computeSunData(place.lat, place.lng, nowMs);
  const prompt = emergencyNavSystemPrompt(contentLanguage(), { ...place, nowMs, sun, ports });
  yield* streamReply({
    systemPrompt: prompt + formatRagPassages(passages),
    messages,
    temperature: 0.5,
    maxTokens: 8000,
    signal,
    onPromptProgress: showRead,
  });
});
