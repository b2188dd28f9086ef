import * as v from 'valibot';
import type { ServiceId } from '../../../common/services';
import type { Box } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { NAV_WARNING_SOURCES, type NavWarning, type NavWarningSource } from '../inForce/navWarning';
import { waters } from '../warningsTexts';
import { NgaWarnings } from './nga';
import { parseAdmiraltyHtml, parseKystverketHtml } from './pages';
import { PortugueseWarnings } from './portugal';
import { parseShomNavareaText, parseShomSecomXml } from './shom';

type Schema = v.GenericSchema<unknown, NavWarning[]>;

/** A source of navigational warnings, with the requests for its list. */
export interface WarningSource {
  id: NavWarningSource;
  service: ServiceId;
  /** Name of the waters that it covers. */
  waters: Text;
  /** The same waters as rough boxes. */
  boxes: readonly Box[];
  /** Requests for the parts of its list. */
  requests: readonly { path: string; schema: Schema }[];
}

/**
 * A text without any warning counts as a failure: these waters always have some, so it must be something else, such as
 * a login page.
 */
const neverEmpty = (parse: (text: string) => NavWarning[]): Schema =>
  v.pipe(v.string(), v.transform(parse), v.minLength(1));

/** An incomplete page counts as a failure: its missing warnings would look as if they were cancelled. */
const wholePage = (parse: (page: string) => NavWarning[]): Schema =>
  v.pipe(v.string(), v.regex(/<\/html\s*>/i), v.transform(parse), v.minLength(1));

const SECOM_DATASETS = [
  'avurnav_local_brest_fr',
  'avurnav_local_toulon_fr',
  'avurnav_local_cherbourg_fr',
  'navarea_ii_fr',
];

const box = (south: number, west: number, north: number, east: number): Box => ({ south, west, north, east });

const SOURCES: Record<NavWarningSource, Omit<WarningSource, 'id'>> = {
  'shom-secom': {
    service: 'shomCoastal',
    waters: waters.franceCoasts,
    boxes: [box(43, -6, 51.5, 3), box(41, 3, 44, 10)],
    requests: SECOM_DATASETS.map((dataset) => ({
      path: `/${dataset}/v1/object`,
      schema: v.pipe(
        v.string(),
        v.transform((xml) => parseShomSecomXml(xml, dataset)),
      ),
    })),
  },
  'shom-text': {
    service: 'shomNavarea',
    waters: waters.navareaII,
    boxes: [box(-6, -35, 48.5, -5.5), box(-6, -5.5, 6, 12)],
    requests: [{ path: '/NavareaIIenVigueur.txt', schema: neverEmpty(parseShomNavareaText) }],
  },
  nga: {
    service: 'ngaWarnings',
    waters: waters.americas,
    boxes: [box(7, -98, 67, -35), box(-3, -180, 67, -77)],
    requests: [{ path: '?output=json&status=A', schema: v.pipe(NgaWarnings, v.minLength(1)) }],
  },
  admiralty: {
    service: 'ukhoWarnings',
    waters: waters.northWestEurope,
    boxes: [box(48.5, -35, 65, 12)],
    requests: [{ path: '', schema: wholePage(parseAdmiraltyHtml) }],
  },
  kystverket: {
    service: 'kystverketWarnings',
    waters: waters.norwegianArctic,
    boxes: [box(65, -35, 90, 35)],
    requests: [{ path: '', schema: wholePage(parseKystverketHtml) }],
  },
  portugal: {
    service: 'portugalWarnings',
    waters: waters.portugal,
    boxes: [box(36, -32, 40.5, -24), box(32, -18, 33.5, -15.5), box(36.5, -12, 42, -7.4)],
    requests: ['coastal', 'local'].map((list) => ({
      path: `/nav_warning_${list}/items?f=json&limit=500`,
      schema: PortugueseWarnings,
    })),
  },
};

export const WARNING_SOURCES: readonly WarningSource[] = NAV_WARNING_SOURCES.map((id) => ({
  id,
  ...SOURCES[id],
}));
