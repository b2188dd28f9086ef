import * as v from 'valibot';
import { haversineNm, METRES_PER_NM } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, instantMs } from '../../../common/utcTime';
import { withoutAccents } from '../../../common/withoutAccents';
import type { Place } from '../../core/map/places/place';
import { GeoFeature, pointOf } from '../../core/net/geoJson';

export const ORCA_KINDS_IN_ORDER = [
  'interactionNew',
  'interactionPast',
  'sightingNew',
  'sightingPast',
] as const;
export type OrcaKind = (typeof ORCA_KINDS_IN_ORDER)[number];

/** One report of orcas. */
export interface OrcaEvent extends Place {
  kind: OrcaKind;
  source: 'GTOA' | 'AVURNAV';
  /** Null where the report doesn't say when. */
  timeMs: number | null;
  endMs: number | null;
  isInteraction: boolean;
  /** In Portuguese, of a notice. */
  title: string;
  reference: string | null;
  url: string | null;
}

const MONTHS = ['JAN', 'FEV', 'MAR', 'ABR', 'MAI', 'JUN', 'JUL', 'AGO', 'SET', 'OUT', 'NOV', 'DEZ'];

/** "… EM 05AGO26 1410 UTC", "… EM 10SET26 AHS 2303 UTC". Without an hour it is the day's beginning. */
export function timeInTitle(title: string): number | null {
  const found = /\b(\d\d)\s?([A-Z]{3})\s?(\d\d)\b(?:\D*?\b(\d\d)(\d\d)\s*(?:UTC|Z)\b)?/i.exec(title);
  const month = MONTHS.indexOf(found?.[2]?.toUpperCase() ?? '');
  if (!found || month < 0) return null;
  const [, day, , year, hour = 0, minute = 0] = found;
  return Date.UTC(2000 + Number(year), month, Number(day), Number(hour), Number(minute));
}

/** For so many days after it a report without an end is recent. */
const RECENT_DAYS = 7;

const isRecent = (timeMs: number | null, endMs: number | null, now: number) =>
  endMs !== null ? endMs > now : timeMs !== null && now - timeMs < RECENT_DAYS * DAY_MS;

type Reported = Omit<OrcaEvent, 'kind' | 'rank' | 'name'>;

/** What it counts as now. */
export function asOf(event: Reported, now: number): OrcaEvent {
  const isNew = isRecent(event.timeMs, event.endMs, now);
  const kind = `${event.isInteraction ? 'interaction' : 'sighting'}${isNew ? 'New' : 'Past'}` as const;
  return { ...event, name: '', kind, rank: (isNew ? 2 : 0) + (event.isInteraction ? 1 : 0) };
}

const timeOf = (text: unknown): number | null => {
  const time = typeof text === 'string' ? instantMs(text) : Number.NaN;
  return Number.isNaN(time) ? null : time;
};

const text = (value: unknown) => (typeof value === 'string' && value.trim() ? value.trim() : null);

const INTERACTION = /intera|ataque|attack/;
const isInteraction = (...words: readonly unknown[]) => INTERACTION.test(withoutAccents(words.join(' ')));

const Link = v.object({ rel: v.string(), href: v.string() });

/** One page of the Portuguese notices. `next` is the question for the one after it; the newest may come last. */
export const OrcaNotices = v.pipe(
  v.object({ features: v.array(GeoFeature), links: v.optional(v.array(v.unknown()), []) }),
  v.transform(({ features, links }) => {
    const next = links.find((link) => v.is(Link, link) && link.rel === 'next') as
      | { href: string }
      | undefined;
    return {
      next: next ? (/\?.*$/.exec(next.href)?.[0] ?? null) : null,
      events: features.flatMap((feature): Reported[] => {
        const at = pointOf(feature);
        if (!at) return [];
        const { title, subcategory, start_date, end_date, anav, url } = feature.properties;
        const words = (text(title) ?? '').replace(/\s+/g, ' ');
        return [
          {
            ...at,
            source: 'AVURNAV',
            title: words,
            id: `avurnav-${feature.id ?? words}`,
            timeMs: timeInTitle(words) ?? timeOf(start_date),
            endMs: timeOf(end_date),
            isInteraction: isInteraction(words, subcategory),
            reference: text(anav),
            url: text(url),
          },
        ];
      }),
    };
  }),
);

const Incident = v.object({
  lat: v.number(),
  lng: v.number(),
  type: v.optional(v.nullable(v.string())),
  datetime: v.optional(v.nullable(v.string())),
  location: v.optional(v.nullable(v.string())),
});

/** The list of the Atlantic orca working group. */
export const OrcaIncidents = v.pipe(
  v.object({ events: v.array(v.unknown()) }),
  v.transform(({ events }) => ({
    events: events.flatMap((event, i): Reported[] => {
      if (!v.is(Incident, event)) return [];
      const { lat, lng, type, datetime, location } = event;
      return [
        {
          lat,
          lng,
          source: 'GTOA',
          endMs: null,
          reference: null,
          url: null,
          id: `gtoa-${datetime}-${i}`,
          title: [type, location].filter(Boolean).join(' — '),
          timeMs: timeOf(datetime),
          isInteraction: isInteraction(type),
        },
      ];
    }),
  })),
);

const SAME_NM = 1000 / METRES_PER_NM;

const isSame = (one: Reported, other: Reported) =>
  one.timeMs !== null &&
  other.timeMs !== null &&
  Math.abs(one.timeMs - other.timeMs) <= HOUR_MS &&
  haversineNm(one.lat, one.lng, other.lat, other.lng) <= SAME_NM;

/** Both lists; what both tell stands once, as the working group tells it. */
export const mergeOrcaEvents = (incidents: readonly Reported[], notices: readonly Reported[]): Reported[] => [
  ...incidents,
  ...notices.filter((notice) => !incidents.some((incident) => isSame(incident, notice))),
];
