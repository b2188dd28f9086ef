import { compass16 } from '../../../common/compass';
import { formatLetters } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';
import type { TextLookup } from '../../core/i18n/texts';
import { timeline as texts } from './timelineTexts';
import type { TimelineEvent } from './weatherEvents';

/** The text of an event in the timeline. */
export function eventLabel(
  event: TimelineEvent,
  names: readonly string[],
  t: TextLookup,
  language: ContentLanguage,
): string {
  switch (event.type) {
    case 'waypoint':
      return names[event.waypointIndex] ?? '';
    case 'danger':
      return t(event.text);
    case 'wind':
      return t(event.isRising ? texts.windRises : texts.windFalls, {
        speed: Math.round(event.windKn),
        from: formatLetters(compass16(event.fromDeg), language),
      });
    case 'crossSea':
      return t(texts.crossSea, {
        angle: Math.round(event.angle),
        risk: t(event.risk === 'high' ? texts.highRisk : texts.moderateRisk),
      });
    default:
      return t(texts[event.type]);
  }
}
