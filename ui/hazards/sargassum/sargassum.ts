import * as v from 'valibot';
import { type Box, shiftsIntoView } from '../../../common/sphere';
import { DAY_MS, utcDate } from '../../../common/utcTime';
import { formatDate } from '../../core/i18n/format';
import type { ContentLanguage } from '../../core/i18n/language';

/** The first day with an image. */
export const SARGASSUM_FIRST_DAY = '2016-06-18';
/** Numbers of months that a forecast can look ahead. */
export const SARGASSUM_LEAD_MONTHS = [1, 2, 3, 4, 5, 6, 7];
/** Number of forecast issues that can be chosen: one for each month, this month included. */
const ISSUE_COUNT = 12;

const DATASET = 'noaa_aoml_atlantic_oceanwatch_AFAI_7D';
/** Area of the satellite images. */
export const SARGASSUM_WATERS: Box = { south: 0, west: -98, north: 38, east: -38 };

export const meetsSargassumWaters = (view: Box) =>
  view.north > SARGASSUM_WATERS.south &&
  view.south < SARGASSUM_WATERS.north &&
  shiftsIntoView(view, SARGASSUM_WATERS.west, SARGASSUM_WATERS.east).length > 0;

/** Path of the request for a square image of a day. */
export const sargassumImagePath = (day: string, { south, west, north, east }: Box, sidePx: number) =>
  `/wms/${DATASET}/request?service=WMS&version=1.1.1&request=GetMap&layers=${DATASET}:AFAI&styles=` +
  `&format=image/png&transparent=true&srs=EPSG:4326&time=${day}T12:00:00Z&width=${sidePx}&height=${sidePx}` +
  `&bbox=${[west, south, east, north].map((degrees) => Number(degrees.toFixed(6))).join()}`;
export const NEWEST_DAY_PATH = `/griddap/${DATASET}.json?time%5B(last)%5D`;

/** Reads the newest day, such as "2026-12-22". */
export const NewestSargassumDay = v.pipe(
  v.object({ table: v.object({ rows: v.tupleWithRest([v.tuple([v.string()])], v.any()) }) }),
  v.transform(({ table }) => table.rows[0][0].slice(0, 10)),
  v.isoDate(),
);

/** A day shifted by some days, but not beyond the first and the newest day with an image. */
export function shiftSargassumDay(day: string, days: number, newest: string): string {
  const shifted = utcDate(Date.parse(day) + days * DAY_MS);
  return [SARGASSUM_FIRST_DAY, shifted, newest].sort()[1] as string;
}

/** A month such as "202612", counted back from the present one. */
export function monthBefore(now: number, months: number): string {
  const date = new Date(now);
  return utcDate(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() - months))
    .replace('-', '')
    .slice(0, 6);
}

/** The months whose forecast issues can be chosen, the newest first. */
export const recentMonths = (now: number) =>
  Array.from({ length: ISSUE_COUNT }, (_, i) => monthBefore(now, i));

export const forecastImagePath = (issue: string, lead: number) =>
  `/FORESEA_sargassum_forecastv1_${issue}01_LT${String(lead).padStart(2, '0')}.png`;

/** "Dec 2026" */
export const monthText = (month: string, language: ContentLanguage) =>
  formatDate(
    Date.UTC(Number(month.slice(0, 4)), Number(month.slice(4)) - 1),
    { month: 'short', year: 'numeric', timeZone: 'UTC' },
    language,
  );
