import { haversineNm } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { type Coast, coasts } from '../pilot/coastTexts';
import { GUIDE_AREAS } from '../pilot/sailingGuides';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

const listed = (slugs: string) => slugs.split(/\s+/) as Coast[];

/** The coasts that are part of a country. The others are countries themselves, or seas. */
const PARTS: Readonly<Record<string, readonly Coast[]>> = {
  AU: listed('west-australia'),
  BR: listed('brazil-south se-brazil'),
  CA: listed('canada-east'),
  ES: listed(
    'espagne-est-east-spain islas-baleares-balearic-islands cadix-cadiz canarias cantabrico la-galicia',
  ),
  FR: listed('corse cote-azur golfe-du-lion-lion-gulf golfe-de-gascogne iroise manche-english-channel'),
  GB: listed('manche-english-channel'),
  GR: listed(
    'aegean-sea-greece argolic-gulf cyclades dodecanese-islands-greece epirus-greece golfe-saronique-golf-salamine-greece golfe-de-petalion-greece golfes-de-patras-et-de-corinthe-grece ionian-sea khalkidhiki-greece kriti-crete-greece nord-grece south-ionian-sea-greece sporades-islands',
  ),
  HR: listed(
    'dalmacija-dalmatie dubrovacko-neretvanska-zupanija istrie-istra kvarner sibensko-kninska-zupanija-sibenik-knin splitsko-dalmatinska-zupanija srednji-kanal zadarska-zupanija-zadar-county',
  ),
  ID: listed('sumatra-indonesia'),
  IT: listed(
    'adriatic-west costa-meridionale-sicilia east-sardegna ligure-ligurian-sea mer-thyrrhenienne-thyrrhenia ne-sardegna nw-sardegna s-sardegna sardaigne-sardegna sicilia veneto w-sardegna',
  ),
  MA: listed('morocco-atlantic-coast'),
  PF: listed('archipel-de-la-societe iles-marquises iles-tuamotu les-iles-gambier'),
  PT: listed('azores madeira'),
  TR: listed(
    'ege-denizi-w-turkey fethiye-antalya ionian-coast-turkey lycian-coasts-likya-kiyilari marmara-denezi-nw-turkey',
  ),
  US: listed('us-east-coast gulf-of-mexico california hawaii great-lakes-les-grands-lacs'),
};
const isPart = new Set(Object.values(PARTS).flat());

const areas = new Map(GUIDE_AREAS.map((area) => [area.slug, area]));

/** A place is sorted by the nearest middle of a coast, which can be an ocean away. */
const REACH_NM = 250;

/** The coast that a place lies on; null where none of them is its own. */
export function coastOf({ sourceGuide, lat, lng }: SeaSeekPoi, country: string | undefined): Coast | null {
  const area = areas.get(sourceGuide);
  if (!area || haversineNm(lat, lng, area.lat, area.lng) > REACH_NM) return null;
  const coast = sourceGuide as Coast;
  return isPart.has(coast) && !(country && PARTS[country]?.includes(coast)) ? null : coast;
}

/** Names the part of the country that a place lies in; null without one. */
export function partOfCountry(poi: SeaSeekPoi, country: string | undefined): Text | null {
  const coast = coastOf(poi, country);
  return coast && isPart.has(coast) ? coasts[coast] : null;
}
