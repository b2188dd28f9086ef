import { formatDate } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { timeZoneAt } from '../../geo/time/timeZoneAt';
import { loadTimeZonePolygons } from '../../geo/time/timeZones';
import type { Passage } from '../../routing/passage/simulatePassage';
import { chat } from '../agentTexts';

/** "Thu 31 Dec 06:00 UTC (Thu 07:00 local time)": the local time is that of the place where the passage begins. */
export async function departureText(
  { departureMs, moments: [start] }: Pick<Passage, 'departureMs' | 'moments'>,
  language: ContentLanguage,
): Promise<string> {
  const utc = dayAndClockText(departureMs, language);
  const areas = await loadTimeZonePolygons().catch(() => null);
  if (!start || !areas) return utc;
  const timeZone = timeZoneAt(areas, start.lat, start.lng);
  const time = formatDate(
    departureMs,
    { weekday: 'short', hour: '2-digit', minute: '2-digit', timeZone },
    language,
  );
  return `${utc} (${textsIn(language)(chat.localTime, { time })})`;
}
