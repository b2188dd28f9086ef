/*
 * Turns a place and its stored facts into a prompt and streams the language model's answer. A web
 * search runs first: its pictures go straight into the enrichment store, and its texts join the
 * stored facts as tagged sources. The tags in the message have to match those that the system
 * prompt explains, since the citations and the order of trust depend on them.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import { streamChatCompletion } from '../../core/net/languageModel';
import { setPoiWebImages } from './useEnrichments';
import { type SearchedPlace, searchWeb, type WebSearchResult } from './webSearch';

/** A place for the language model to describe, with the stored data about it. */
export interface PlaceToEnrich extends SearchedPlace {
  id: string;
  lat: number;
  lng: number;
  /** The place's notes or recorded facts; empty if there are none. */
  guide: string;
  /** Facts of places nearby, a line each. */
  nearby?: readonly string[];
}

/**
 * The languages' names as they are put into the prompts. The record type makes the compiler demand
 * an entry for each content language.
 */
const LANGUAGES: Record<ContentLanguage, string> = { en: 'English', fr: 'French (français)' };

const POI_AUGMENTATION_SYSTEM_PROMPT = (language: ContentLanguage) =>
  `You are a sailing-guide assistant. You summarise and cross-reference the data that you are given, and create no new knowledge.

Each source has a tag:
- [GUIDE] what is on board about the place: trust it most.
- [NEARBY] recorded facts of other places nearby.
- [WEB] results of a web search: they may be old, or about another place.

Rules:
- Cite the source of each claim, as "(guide)", "(nearby: place)" or "(web: site name)".
- Leave out what none of the sources says. Use no general knowledge.
- Never invent numbers, depths, distances, prices, phone numbers, opening hours, names or dates.
- When the sources are thin, answer briefly.
- Write conditionally ("il semblerait que", "d'après"), and mark what is unclear or contradictory with "à confirmer sur place", in the language of the answer.
- Say what serves a sailor who approaches the place: access, shelter, hazards, alternatives nearby.

Format: 1 to 3 short paragraphs, each with at least one citation. Do not repeat what [GUIDE] already says. Answer in ${LANGUAGES[language]}.`;

/**
 * The empty first string becomes a blank line before the block. Without results the block vanishes
 * entirely, heading included.
 */
const webBlock = (hits: readonly WebSearchResult[]) =>
  hits.length > 0
    ? [
        '',
        '[WEB] Search results:',
        ...hits.map(({ title, url, content }) => `[WEB: ${title}] (${url})\n${content}`),
      ]
    : [];

/** Streams the language model's text about a place. Ends without text if neither the data on board nor the web has a source. */
export async function* streamPOIAugmentation(
  place: PlaceToEnrich,
  language: ContentLanguage,
  signal: AbortSignal,
): AsyncGenerator<string> {
  const { id, name, kind, where, lat, lng, guide, nearby = [] } = place;
  // The search has to finish before the prompt can be built, because its results are part of it.
  const { texts, images } = await searchWeb(place, signal);
  // Stops here if the request was cancelled during the search, before pictures are stored for it.
  signal.throwIfAborted();
  // Comes before the test for sources, so pictures are kept even if no text follows. An empty
  // result leaves earlier pictures in place.
  if (images.length > 0) setPoiWebImages(id, images);
  // Nearby facts alone don't count as a source, as they say nothing about the place itself. The
  // model is then not called.
  if (!guide && texts.length === 0) return;
  // Coordinates are rounded to four decimals, so 16.88614 becomes 16.8861°. An empty guide is
  // replaced by a remark, so that its heading isn't followed by nothing.
  const content = [
    `POI: ${name}`,
    `Type: ${kind}`,
    `Coordinates: ${lat.toFixed(4)}° / ${lng.toFixed(4)}°`,
    `Region: ${where}`,
    '',
    '[GUIDE] What is on board:',
    guide || '(no description available)',
    ...(nearby.length > 0 ? ['', '[NEARBY] Other places:', ...nearby] : []),
    ...webBlock(texts),
    '',
    `Answer strictly from the tagged sources, with what is useful to sailors. Cite them. Be short when they are thin. Answer in ${LANGUAGES[language]}.`,
  ].join('\n');
  yield* streamChatCompletion({
    systemPrompt: POI_AUGMENTATION_SYSTEM_PROMPT(language),
    messages: [{ role: 'user', content }],
    temperature: 0.2,
    maxTokens: 600,
    signal,
  });
}
