import { haversineNm } from '../../../common/sphere';
import type { Text } from '../../core/i18n/texts';
import { type Coast, coasts } from '../pilot/coastTexts';
import { GUIDE_AREAS } from '../pilot/sailingGuides';
import type { SeaSeekPoi } from '../pilot/seaSeekPoi';

const coastList = (slugs: string) => slugs.split(/\s+/) as Coast[];

/**
 * For each country, by its two-letter code, the coasts that are only a part of it. Coasts that aren't listed here are whole
 * countries, or seas.
 */
const PARTS: Readonly<Record<string, readonly Coast[]>> = {
  AU: coastList('west-australia'),
  BR: coastList('brazil-south se-brazil'),
  CA: coastList('canada-east'),
  ES: coastList(
    'espagne-est-east-spain islas-baleares-balearic-islands cadix-cadiz canarias cantabrico la-galicia',
  ),
  FR: coastList('corse cote-azur golfe-du-lion-lion-gulf golfe-de-gascogne iroise manche-english-channel'),
  GB: coastList('manche-english-channel'),
  GR: coastList(
    'aegean-sea-greece argolic-gulf cyclades dodecanese-islands-greece epirus-greece golfe-saronique-golf-salamine-greece golfe-de-petalion-greece golfes-de-patras-et-de-corinthe-grece ionian-sea khalkidhiki-greece kriti-crete-greece nord-grece south-ionian-sea-greece sporades-islands',
  ),
  HR: coastList(
    'dalmacija-dalmatie dubrovacko-neretvanska-zupanija istrie-istra kvarner sibensko-kninska-zupanija-sibenik-knin splitsko-dalmatinska-zupanija srednji-kanal zadarska-zupanija-zadar-county',
  ),
  ID: coastList('sumatra-indonesia'),
  IT: coastList(
    'adriatic-west costa-meridionale-sicilia east-sardegna ligure-ligurian-sea mer-thyrrhenienne-thyrrhenia ne-sardegna nw-sardegna s-sardegna sardaigne-sardegna sicilia veneto w-sardegna',
  ),
  MA: coastList('morocco-atlantic-coast'),
  PF: coastList('archipel-de-la-societe iles-marquises iles-tuamotu les-iles-gambier'),
  PT: coastList('azores madeira'),
  TR: coastList(
    'ege-denizi-w-turkey fethiye-antalya ionian-coast-turkey lycian-coasts-likya-kiyilari marmara-denezi-nw-turkey',
  ),
  US: coastList('us-east-coast gulf-of-mexico california hawaii great-lakes-les-grands-lacs'),
};
const partialCoasts = new Set(Object.values(PARTS).flat());

const areas = new Map(GUIDE_AREAS.map((area) => [area.slug, area]));

/**
 * Maximum distance between a place and the centre of its coast. Places are assigned to the nearest centre; if that is farther
 * away, the assignment is wrong.
 */
const MAX_DISTANCE_TO_CENTRE_NM = 250;

/**
 * Returns the coast that a place of the built-in pilot guide (SeaSeek) lies on, or null where the assigned one is too far away or
 * in another country.
 */
export function coastOf({ sourceGuide, lat, lng }: SeaSeekPoi, country: string | undefined): Coast | null {
  const area = areas.get(sourceGuide);
  if (!area || haversineNm(lat, lng, area.lat, area.lng) > MAX_DISTANCE_TO_CENTRE_NM) return null;
  const coast = sourceGuide as Coast;
  return partialCoasts.has(coast) && !(country && PARTS[country]?.includes(coast)) ? null : coast;
}

/** Returns the name of the part of the country that a place lies in, or null. */
export function partOfCountry(poi: SeaSeekPoi, country: string | undefined): Text | null {
  const coast = coastOf(poi, country);
  return coast && partialCoasts.has(coast) ? coasts[coast] : null;
}
