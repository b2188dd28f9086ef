/*
 * Caches the texts that a language model writes about species, and builds the request for such a
 * text. All texts lie in one stored object, keyed by species and language. Reading and writing
 * both pass through `validEntries`, so expired or damaged entries are ignored when read and
 * dropped for good at the next write. `enrichmentRequest` neither reads nor fills the cache: its
 * caller has to do both.
 */
import * as v from 'valibot';
import { DAY_MS } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { kvGet, kvUpdate } from '../../core/store/keyValueStore';
import type { CommonNames } from './findSpecies';
import type { MarineSpecies } from './species';

/** Storage key of the texts about species that the language model has written. */
const KEY = 'brivanta-species-enrichments';
/**
 * A species read in both languages takes two of these places.
 */
const MAX_ENTRIES = 500;
const MAX_AGE_MS = 30 * DAY_MS;
/** Minimum length of a text. Shorter ones were cut off by a failure. */
const MIN_LENGTH = 50;

/**
 * The languages are listed here a second time. One added to `ContentLanguage` alone would be
 * stored, but ignored when read.
 */
const Enrichment = v.object({
  aphiaID: v.number(),
  lang: v.picklist(['en', 'fr']),
  text: v.string(),
  timestamp: v.pipe(v.string(), v.isoTimestamp()),
});
type Enrichment = v.InferOutput<typeof Enrichment>;

const keyOf = (aphiaID: number, lang: ContentLanguage) => `${aphiaID}-${lang}`;

/** The stored texts that are valid and not too old. */
function validEntries(stored: unknown, nowMs: number): [key: string, Enrichment][] {
  // Each entry is checked by itself, so a damaged one doesn't cost the others. Before the first
  // write nothing is stored, which counts as an empty object. An entry exactly 30 days old is
  // already out.
  return Object.entries(stored ?? {}).filter(
    (entry): entry is [string, Enrichment] =>
      v.is(Enrichment, entry[1]) && nowMs - Date.parse(entry[1].timestamp) < MAX_AGE_MS,
  );
}

/** The cached text about a species; null without one. */
export async function getEnrichment(aphiaID: number, lang: ContentLanguage, nowMs = Date.now()) {
  const enrichments = new Map(validEntries(await kvGet(KEY), nowMs));
  return enrichments.get(keyOf(aphiaID, lang))?.text ?? null;
}

/** Caches a text about a species. Returns whether it was stored. */
export async function setEnrichment(
  aphiaID: number,
  lang: ContentLanguage,
  text: string,
  nowMs = Date.now(),
): Promise<boolean> {
  // Surrounding blanks don't count towards the length, though the text is stored with them. A
  // rejected text leaves an earlier one in place.
  if (text.trim().length < MIN_LENGTH) return false;
  const timestamp = new Date(nowMs).toISOString();
  // The change is made inside the update, on the value stored at that moment, so that texts saved
  // at the same time don't overwrite each other.
  return kvUpdate(KEY, (stored) => {
    const enrichments = new Map(validEntries(stored, nowMs));
    enrichments.set(keyOf(aphiaID, lang), { aphiaID, lang, text, timestamp });
    // `toISOString` gives UTC at a fixed width, so alphabetical order is order in time. With 500
    // valid entries and a new one, the oldest of the 501 is cut off.
    const newest = [...enrichments].sort(([, a], [, b]) => b.timestamp.localeCompare(a.timestamp));
    return Object.fromEntries(newest.slice(0, MAX_ENTRIES));
  });
}

const PROMPTS: Readonly<Record<ContentLanguage, string>> = {
  en: `You are a fisheries expert and marine biologist. Enrich the species data you are given in four short Markdown sections. Rely on general knowledge, stay factual, say openly when you are unsure, about local regulations for instance, and invent no figures.
Answer exactly in this format:
### 🎣 Fishing
2 to 3 sentences: common techniques, effective baits and lures, best conditions (season, tide, time, temperature).
### 🍽️ Cuisine
2 to 3 sentences: edible or not, or with caution; quality of the flesh, typical preparations, warnings (ciguatera, mercury, parasites).
### 🔍 Identification
2 sentences: visible distinguishing traits and look-alike species.
### 🛡️ Conservation & rules
1 to 2 sentences: IUCN status when known, usual minimum landing size and typical restrictions (quotas, closed seasons). Rules vary by country: say so.
Only this Markdown, without introduction or conclusion.`,
  fr: `Tu es expert en pêche et biologiste marin. Enrichis les données d’espèce reçues en quatre courtes sections Markdown. Appuie-toi sur des connaissances générales, reste factuel, dis franchement quand tu n’es pas sûr, par exemple sur les règles locales, et n’invente aucun chiffre.
Réponds exactement dans ce format :
### 🎣 Pêche
2 à 3 phrases : techniques courantes, appâts et leurres efficaces, meilleures conditions (saison, marée, heure, température).
### 🍽️ Cuisine
2 à 3 phrases : comestible ou non, ou avec prudence ; qualité de la chair, préparations typiques, mises en garde (ciguatera, mercure, parasites).
### 🔍 Identification
2 phrases : signes distinctifs visibles et espèces ressemblantes.
### 🛡️ Conservation & règles
1 à 2 phrases : statut UICN s’il est connu, taille minimale habituelle et restrictions typiques (quotas, périodes de fermeture). Les règles varient selon les pays : dis-le.
Seulement ce Markdown, sans introduction ni conclusion.`,
};

/** The request to the language model for a text about a species. */
export function enrichmentRequest(
  { scientificName, kind }: MarineSpecies,
  names: CommonNames,
  depths: string | null,
  lang: ContentLanguage,
): LlmChatRequest {
  const commonName = names[lang];
  // Facts that are missing become empty values, which `filter(Boolean)` removes. In French, "bar"
  // and "sea bass" give two lines; in English the second would repeat the first and is left out.
  const facts = [
    `Scientific name: ${scientificName}`,
    commonName && `Common name (${lang}): ${commonName}`,
    names.en && names.en !== commonName && `English name: ${names.en}`,
    `Kind: ${kind}`,
    depths && `Depth range: ${depths}`,
  ];
  return {
    systemPrompt: PROMPTS[lang],
    messages: [{ role: 'user', content: facts.filter(Boolean).join('\n') }],
    temperature: 0.4,
    maxTokens: 900,
    mustBeComplete: true, // a text cut after "edible" could lack "but its liver is poisonous"
  };
}
