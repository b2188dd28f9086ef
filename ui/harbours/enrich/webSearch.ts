/*
 * Looks for texts and pictures of one place with two search engines and merges what they give.
 * searchWeb asks Exa first and waits for it, then asks SearXNG only for the list, texts or
 * pictures, that is still empty. The answers of both pass valibot schemas and are brought to the
 * same shapes, and pictures from either go through bestImages, which ranks them by scoreWebImage
 * and drops those scored 0. The inner functions let network and parsing errors through, because
 * searchWeb catches them for each request separately.
 */
import * as v from 'valibot';
import { withoutAccents } from '../../../common/withoutAccents';
import { desktopBridge } from '../../core/net/desktopBridge';
import { isPublicAddress } from '../../core/net/isPublicAddress';
import { fetchService } from '../../core/net/rateLimitedFetch';
import { service } from '../../core/net/services';
import { readSetting, SETTINGS_STORAGE_KEYS } from '../../core/settings/settings';

/** A photograph found on the web. */
export const WebImage = v.object({
  title: v.string(),
  img_src: v.string(),
  thumbnail_src: v.string(),
  source_url: v.string(),
});
/**
 * Schema and type share a name, so one import serves both: the schema checks pictures read from
 * storage, the type describes them in signatures.
 */
export type WebImage = v.InferOutput<typeof WebImage>;

export interface WebSearchResult {
  title: string;
  url: string;
  /**
   * At most MAX_CHARS long: metasearchTexts cuts SearXNG's text itself, while Exa is asked for
   * that length in the request.
   */
  content: string;
}

export interface WebSearchResults {
  texts: WebSearchResult[];
  images: WebImage[];
}

/** The place to search for. `where` names its region or country. */
export interface SearchedPlace {
  name: string;
  /**
   * Part of the queries for texts and of Exa's only query. SearXNG's picture query and the score
   * leave it out.
   */
  kind: string;
  where: string;
}

const MAX_RESULTS = 5;
const MAX_IMAGES = 6;
const MAX_CHARS = 500;

/**
 * Turns a missing, null or non-string field into '', so that one incomplete result doesn't make
 * v.parse reject the whole answer.
 */
const text = v.fallback(v.string(), '');
/** A result of SearXNG, a metasearch engine. */
const MetasearchHit = v.object({
  title: text,
  url: text,
  content: text,
  img_src: text,
  thumbnail_src: text,
});
/** A result of Exa, a neural search engine. */
const NeuralHit = v.object({
  title: text,
  url: text,
  text,
  image: text,
  extras: v.fallback(v.object({ imageLinks: v.fallback(v.array(v.string()), []) }), { imageLinks: [] }),
});
/**
 * Both engines wrap their hits in an object with `results`. The list itself has no fallback: an
 * answer without it makes v.parse throw, and searchWeb then treats that request as having found
 * nothing.
 */
const listOf = <T>(hit: v.GenericSchema<unknown, T>) => v.object({ results: v.array(hit) });

const SHOPS =
  /amazon|ebay|aliexpress|walmart|shopee|mercadolibre|compressor|filter|peinture|paint|propeller-repair|spare-part|car-part|truck|tractor/;
/**
 * Tested against the page's address only, not the title. The pattern has no i flag, so the address
 * is put in lower case first.
 */
const STOCK_PHOTOS =
  /gettyimages|istockphoto|shutterstock|alamy|depositphotos|dreamstime|123rf|bigstockphoto|pond5|vecteezy|freepik|stock\.adobe/;
/**
 * Raises a score but is no condition. It matches parts of words too, so “port” also counts in
 * “Newport”.
 */
const BOATING = /marina|anchorage|harbou?r|port|sailing|boat|yacht|mooring|bay|island|dock/;

/**
 * Drops words of one or two letters, such as “de” in “Port de Morlaix”, because they occur in
 * almost any title and would count as matches. The empty pieces between two separators go the same
 * way.
 */
const wordsIn = (phrase: string) =>
  withoutAccents(phrase)
    .split(/[\s\-'’(),]+/)
    .filter((word) => word.length > 2);

/** Scores how well a picture matches the place. 0 for pictures of something else, from shops and from stock agencies. */
export function scoreWebImage({ title, source_url }: WebImage, { name, where }: SearchedPlace): number {
  const address = source_url.toLowerCase();
  const pictureText = withoutAccents(`${title} ${source_url}`);
  if (SHOPS.test(pictureText) || STOCK_PHOTOS.test(address)) return 0;
  const nameWords = wordsIn(name);
  // The region or country alone isn't enough: without a word of the name the picture is of another
  // place. A name with no word of three letters or more scores 0 for every picture. This check
  // also keeps the division below from having a divisor of 0.
  if (!nameWords.some((word) => pictureText.includes(word))) return 0;
  const words = [...nameWords, ...wordsIn(where)];
  // For “Camaret” in “Brittany, France” there are three words. A picture that mentions Camaret and
  // Brittany gets 2 / 3, about 0.67, and 0.82 if its title also has a word such as “bay”. The
  // highest score is 1.15.
  const share = words.filter((word) => pictureText.includes(word)).length / words.length;
  return share + (BOATING.test(title.toLowerCase()) ? 0.15 : 0);
}

/**
 * Works in an order that matters: it sorts before removing duplicates, so the best-scored copy of
 * a picture stays, and cuts to MAX_IMAGES last, so duplicates don't use up places. Pictures with
 * equal scores keep the engine's order, because the sort is stable.
 */
function bestImages(images: readonly WebImage[], place: SearchedPlace): WebImage[] {
  const scored = images
    .filter(({ img_src }) => isPublicAddress(img_src))
    .map((image) => ({ image, score: scoreWebImage(image, place) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score);
  // A Map keeps the order of insertion, so its values are still ranked from best to worst.
  const byAddress = new Map<string, WebImage>();
  for (const { image } of scored) if (!byAddress.has(image.img_src)) byAddress.set(image.img_src, image);
  return [...byAddress.values()].slice(0, MAX_IMAGES);
}

/** The address of SearXNG: from the sailor's settings, else from the desktop program, else from `config/services.json`. */
async function metasearchAddress(): Promise<string> {
  const configuredAddress = readSetting(SETTINGS_STORAGE_KEYS.searxngEndpoint, '');
  // `||` and not `??`, so that an empty setting or endpoint also passes on to the next source. The
  // desktop program is asked only if the setting is empty.
  const address =
    configuredAddress || (await desktopBridge()?.searxng?.getEndpoint()) || service('searxng').url;
  // The path given to fetchService begins with a slash, so the address must not end with one.
  return address.replace(/\/+$/, '');
}

/**
 * Gives an empty list if there is no address or the server answers with an error status. A failed
 * connection or an answer of the wrong shape throws instead, for searchWeb to catch.
 */
async function metasearch(query: string, categories: 'general' | 'images', signal: AbortSignal) {
  const address = await metasearchAddress();
  if (!address) return [];
  const params = new URLSearchParams({ q: query, format: 'json', categories, language: 'all', pageno: '1' });
  const response = await fetchService('searxng', `/search?${params}`, { address, signal });
  return response.ok ? v.parse(listOf(MetasearchHit), await response.json()).results : [];
}

/**
 * The request has no limit on the number of results, so the list is cut here.
 */
async function metasearchTexts({ name, kind, where }: SearchedPlace, signal: AbortSignal) {
  const hits = await metasearch(`${name} ${kind} ${where} sailing`, 'general', signal);
  return hits
    .slice(0, MAX_RESULTS)
    .map(({ title, url, content }) => ({ title, url, content: content.slice(0, MAX_CHARS) }));
}

async function metasearchImages(place: SearchedPlace, signal: AbortSignal) {
  const hits = await metasearch(`${place.name} ${place.where}`, 'images', signal);
  // All hits go on to bestImages, uncut, because it may drop many of them before it takes its six.
  const images = hits.map(({ title, url, img_src, thumbnail_src }) => ({
    title,
    img_src,
    thumbnail_src,
    source_url: url,
  }));
  return bestImages(images, place);
}

/** Searches with Exa, if the settings have a key. One request for both texts and pictures, because each request costs money. */
async function searchNeural(place: SearchedPlace, signal: AbortSignal): Promise<WebSearchResults | null> {
  // A key of blanks only counts as no key, and no request is sent.
  const key = readSetting(SETTINGS_STORAGE_KEYS.exaApiKey, '').trim();
  if (!key) return null;
  const { name, kind, where } = place;
  const response = await fetchService('exa', '/search', {
    signal,
    headers: { 'x-api-key': key },
    body: {
      query: `${name} ${kind} ${where} sailing marina port`,
      type: 'auto',
      numResults: MAX_RESULTS,
      contents: { text: { maxCharacters: MAX_CHARS }, extras: { imageLinks: 3 } },
    },
  });
  // Null has the same effect as a missing key: searchWeb asks the metasearch for both lists.
  if (!response.ok) return null;
  const hits = v.parse(listOf(NeuralHit), await response.json()).results;
  // Makes one picture of each link, up to 1 + 3 = 4 for a page if Exa keeps to the requested
  // number. They share the page's title and address and thus its score, so one well-matched page
  // can fill several of the six places.
  const images = hits.flatMap(({ title, url, image, extras }) =>
    [image, ...extras.imageLinks].map((src) => ({
      title,
      img_src: src,
      thumbnail_src: src,
      source_url: url,
    })),
  );
  return {
    texts: hits.map(({ title, url, text: content }) => ({ title, url, content })),
    images: bestImages(images, place),
  };
}

/**
 * Searches the web for a place. The metasearch is asked for what the neural search lacks, texts or pictures. Returns empty lists when
 * no search engine is set up or none answers.
 */
export async function searchWeb(place: SearchedPlace, signal: AbortSignal): Promise<WebSearchResults> {
  // Must finish before the metasearch begins, because its result decides what is still to be
  // asked.
  const neural = await searchNeural(place, signal).catch(() => null);
  // Tests the lengths, so an empty list counts as lacking: five texts from Exa without a fitting
  // picture lead to one SearXNG request, for pictures. Each request has its own catch, so a failed
  // picture search doesn't discard the texts.
  const [texts, images] = await Promise.all([
    neural?.texts.length ? neural.texts : metasearchTexts(place, signal).catch(() => []),
    neural?.images.length ? neural.images : metasearchImages(place, signal).catch(() => []),
  ]);
  return { texts, images };
}
