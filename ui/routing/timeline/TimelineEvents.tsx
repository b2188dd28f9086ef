import { CloudOff, type LucideIcon, MapPin, Sunrise, Sunset, TriangleAlert, Waves, Wind } from 'lucide-react';
import { compass16 } from '../../../common/compass';
import { HOUR_MS, utcDate, utcText } from '../../../common/utcTime';
import { formatDaysHoursMinutes } from '../../core/i18n/durations';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { Section } from '../../core/kit/Panel';
import { signalIcon } from '../../core/kit/signals';
import { heightText } from '../../ocean/tides/tideRange';
import { eventLabel } from './eventTexts';
import { MANY_LEGS } from './LegCards';
import type { PassageTimeline } from './passageTimeline';
import styles from './timeline.module.css';
import { passageTimeline, timeline as texts } from './timelineTexts';
import type { TideOnPassage } from './useTidesOnPassage';
import type { TimelineEvent } from './weatherEvents';

interface TimelineEventsProps {
  timeline: PassageTimeline;
  names: readonly string[];
  tides: readonly TideOnPassage[];
}

/** Lists the events of a passage, grouped by UTC day. */
export function TimelineEvents({ timeline, names, tides }: TimelineEventsProps) {
  const t = useText();
  const language = useContentLanguage();
  // An imported track can have hundreds of waypoints, of which only the first and the last are listed.
  const isTrack = timeline.legs.length > MANY_LEGS;
  const events = timeline.events.filter(
    (event) =>
      !isTrack || event.type !== 'waypoint' || [0, timeline.legs.length].includes(event.waypointIndex),
  );
  const days = [...new Set(events.map(({ timeMs }) => utcDate(timeMs)))];
  return (
    <Section title={t(texts.events)} note="UTC">
      <table className={styles.events}>
        {days.map((day) => (
          <tbody key={day}>
            <tr>
              <th colSpan={3}>{dayText(Date.parse(day), language)}</th>
            </tr>
            {events
              .filter(({ timeMs }) => utcDate(timeMs) === day)
              .map((event) => (
                <tr key={`${event.type === 'danger' ? event.danger : event.type} ${event.timeMs}`}>
                  <td>
                    <TimelineEventIcon event={event} />
                  </td>
                  <td>{utcText(event.timeMs).slice(11)}</td>
                  <td>
                    {eventLabel(event, names, t, language)}
                    {event.type === 'waypoint' && (
                      <WaypointDetail index={event.waypointIndex} timeline={timeline} tides={tides} />
                    )}
                  </td>
                </tr>
              ))}
          </tbody>
        ))}
      </table>
    </Section>
  );
}

const ICONS: Record<TimelineEvent['type'], LucideIcon> = {
  waypoint: MapPin,
  sunrise: Sunrise,
  sunset: Sunset,
  wind: Wind,
  crossSea: Waves,
  danger: TriangleAlert,
  forecastEnd: CloudOff,
};

export function TimelineEventIcon({ event }: { event: TimelineEvent }) {
  const signal = 'signal' in event ? event.signal : null;
  const Icon = signal && event.type !== 'forecastEnd' ? signalIcon[signal] : ICONS[event.type];
  return <Icon size={16} color={signal ? `var(--${signal})` : 'var(--soft)'} aria-hidden />;
}

interface WaypointDetailProps extends Omit<TimelineEventsProps, 'names'> {
  index: number;
}

/** Distance, duration and tides at a waypoint; for the first one the wind at the departure. */
function WaypointDetail({ index, timeline: { legs, parts }, tides }: WaypointDetailProps) {
  const t = useText();
  const language = useContentLanguage();
  const leg = legs[index - 1];
  const wind = parts[0]?.weather.wind?.value;
  const windText = wind
    ? t(texts.wind, {
        from: formatLetters(compass16(wind.direction), language),
        speed: Math.round(wind.speed),
      })
    : t(texts.noWind);
  const turns = tides.filter(({ waypointIndex }) => waypointIndex === index);
  return (
    <>
      <small>
        {leg
          ? t(texts.arrival, {
              distance: Math.round(leg.distanceNm),
              duration: formatDaysHoursMinutes((leg.arrivalMs - leg.departureMs) / HOUR_MS),
            })
          : t(texts.departureWind, { wind: windText })}
      </small>
      {turns.length > 0 && (
        <small>
          {turns
            .map((turn) => {
              const name = t(turn.isHigh ? passageTimeline.highTide : passageTimeline.lowTide);
              const height = `${turn.isApproximate ? '≈' : ''}${heightText(turn)}`;
              return `${name} ${utcText(turn.timeMs).slice(11)} ${height}`;
            })
            .join(' · ')}
        </small>
      )}
    </>
  );
}
