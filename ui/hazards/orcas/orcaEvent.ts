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

/** A report of orcas, as it is drawn on the chart. */
export interface OrcaEvent extends Place {
  kind: OrcaKind;
  source: 'GTOA' | 'AVURNAV';
  /** Null when the report has no time. */
  timeMs: number | null;
  endMs: number | null;
  isInteraction: boolean;
  /** In Portuguese for notices (AVURNAV). */
  title: string;
  reference: string | null;
  url: string | null;
}

const MONTHS = ['JAN', 'FEV', 'MAR', 'ABR', 'MAI', 'JUN', 'JUL', 'AGO', 'SET', 'OUT', 'NOV', 'DEZ'];

/** Reads "… EM 05AGO26 1410 UTC" or "… EM 10SET26 AHS 2303 UTC". Without a clock time, midnight. */
export function timeInTitle(title: string): number | null {
  const match = /\b(\d\d)\s?([A-Z]{3})\s?(\d\d)\b(?:\D*?\b(\d\d)(\d\d)\s*(?:UTC|Z)\b)?/i.exec(title);
  const month = MONTHS.indexOf(match?.[2]?.toUpperCase() ?? '');
  if (!match || month < 0) return null;
  const [, day, , year, hour = 0, minute = 0] = match;
  return Date.UTC(2000 + Number(year), month, Number(day), Number(hour), Number(minute));
}

/** Number of days for which a report without an end date counts as recent. */
const RECENT_DAYS = 7;

const isRecent = (timeMs: number | null, endMs: number | null, now: number) =>
  endMs !== null ? endMs > now : timeMs !== null && now - timeMs < RECENT_DAYS * DAY_MS;

type OrcaReport = Omit<OrcaEvent, 'kind' | 'rank' | 'name'>;

/** Adds the kind of mark, which depends on whether the report is still recent. */
export function withKind(event: OrcaReport, now: number): OrcaEvent {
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
const isInteraction = (...texts: readonly unknown[]) => INTERACTION.test(withoutAccents(texts.join(' ')));

const Link = v.object({ rel: v.string(), href: v.string() });

/** Reads one page of the Portuguese notices. `next` is the query for the next page; the newest notices come last. */
export const OrcaNotices = v.pipe(
  v.object({ features: v.array(GeoFeature), links: v.optional(v.array(v.unknown()), []) }),
  v.transform(({ features, links }) => {
    const next = links.find((link) => v.is(Link, link) && link.rel === 'next') as
      | { href: string }
      | undefined;
    return {
      next: next ? (/\?.*/s.exec(next.href)?.[0] ?? null) : null,
      events: features.flatMap((feature): OrcaReport[] => {
        const place = pointOf(feature);
        if (!place) return [];
        const { title, subcategory, start_date, end_date, anav, url } = feature.properties;
        const noticeTitle = (text(title) ?? '').replace(/\s+/g, ' ');
        return [
          {
            ...place,
            source: 'AVURNAV',
            title: noticeTitle,
            id: `avurnav-${feature.id ?? noticeTitle}`,
            timeMs: timeInTitle(noticeTitle) ?? timeOf(start_date),
            endMs: timeOf(end_date),
            isInteraction: isInteraction(noticeTitle, subcategory),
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

/** Reads the incidents of the Atlantic orca working group (GTOA). */
export const OrcaIncidents = v.pipe(
  v.object({ events: v.array(v.unknown()) }),
  v.transform(({ events }) => ({
    events: events.flatMap((event, i): OrcaReport[] => {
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

/** Maximum distance between two reports of the same event: a kilometre. */
const SAME_NM = 1000 / METRES_PER_NM;

const isSameEvent = (a: OrcaReport, b: OrcaReport) =>
  a.timeMs !== null &&
  b.timeMs !== null &&
  Math.abs(a.timeMs - b.timeMs) <= HOUR_MS &&
  haversineNm(a.lat, a.lng, b.lat, b.lng) <= SAME_NM;

/** Joins both lists. Of an event that is in both, the working group's report is kept. */
export const mergeOrcaEvents = (
  incidents: readonly OrcaReport[],
  notices: readonly OrcaReport[],
): OrcaReport[] => [
  ...incidents,
  ...notices.filter((notice) => !incidents.some((incident) => isSameEvent(incident, notice))),
];
