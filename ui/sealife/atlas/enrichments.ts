import * as v from 'valibot';
import { DAY_MS } from '../../../common/utcTime';
import type { ContentLanguage } from '../../core/i18n/language';
import type { LlmChatRequest } from '../../core/net/languageModel';
import { kvGet, kvUpdate } from '../../core/store/keyValueStore';
import type { CommonNames } from './findSpecies';
import type { MarineSpecies } from './species';

const KEY = 'brivanta-species-enrichments';
const MOST = 500;
const KEPT_MS = 30 * DAY_MS;
/** A shorter one broke off at once. */
const SHORTEST = 50;

const Enrichment = v.object({
  aphiaID: v.number(),
  lang: v.picklist(['en', 'fr']),
  text: v.string(),
  timestamp: v.pipe(v.string(), v.isoTimestamp()),
});
type Enrichment = v.InferOutput<typeof Enrichment>;

const keyOf = (aphiaID: number, lang: ContentLanguage) => `${aphiaID}-${lang}`;

/** The stored ones that can be read and aren't too old. */
function currentOnes(stored: unknown, nowMs: number): [key: string, Enrichment][] {
  return Object.entries(stored ?? {}).filter(
    (entry): entry is [string, Enrichment] =>
      v.is(Enrichment, entry[1]) && nowMs - Date.parse(entry[1].timestamp) < KEPT_MS,
  );
}

export async function getEnrichment(aphiaID: number, lang: ContentLanguage, nowMs = Date.now()) {
  const all = new Map(currentOnes(await kvGet(KEY), nowMs));
  return all.get(keyOf(aphiaID, lang))?.text ?? null;
}

export async function setEnrichment(
  aphiaID: number,
  lang: ContentLanguage,
  text: string,
  nowMs = Date.now(),
): Promise<boolean> {
  if (text.trim().length < SHORTEST) return false;
  const timestamp = new Date(nowMs).toISOString();
  return kvUpdate(KEY, (stored) => {
    const all = new Map(currentOnes(stored, nowMs));
    all.set(keyOf(aphiaID, lang), { aphiaID, lang, text, timestamp });
    const newest = [...all].sort(([, a], [, b]) => b.timestamp.localeCompare(a.timestamp));
    return Object.fromEntries(newest.slice(0, MOST));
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

/** What the language model is asked about a species. */
export function enrichmentRequest(
  { scientificName, kind }: MarineSpecies,
  names: CommonNames,
  depths: string | null,
  lang: ContentLanguage,
): LlmChatRequest {
  const own = names[lang];
  const facts = [
    `Scientific name: ${scientificName}`,
    own && `Common name (${lang}): ${own}`,
    names.en && names.en !== own && `English name: ${names.en}`,
    `Kind: ${kind}`,
    depths && `Depth range: ${depths}`,
  ];
  return {
    systemPrompt: PROMPTS[lang],
    messages: [{ role: 'user', content: facts.filter(Boolean).join('\n') }],
    temperature: 0.4,
    maxTokens: 900,
    mustBeComplete: true, // "edible" may stand before the cut, and "but its liver is poisonous" behind it
  };
}
