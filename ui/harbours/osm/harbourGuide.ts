/*
 * Turns a harbour's record into the source text for a language model, streams the model's answer,
 * and keeps finished guides in the key-value store. `PortGuide` hands these functions to
 * `useModelText`: one reads a saved guide, one streams a new one, one stores it. The streaming
 * function neither reads nor writes the store. Saved guides are separate for each language.
 */
import type { ContentLanguage } from '../../core/i18n/language';
import { textsIn } from '../../core/i18n/texts';
import { streamChatCompletion } from '../../core/net/languageModel';
import { kvGet, kvSet } from '../../core/store/keyValueStore';
import { harbourServices, harbourTypes } from '../harbourTexts';
import { type OsmHarbour, otherTags } from './osmHarbour';

/** A harbour's facts and remaining tags as the source for the language model, in English. */
export function harbourOsmSummary(harbour: OsmHarbour): string {
  const t = textsIn('en');
  const { name, kind, lat, lng, capacity, depth, vhf, services } = harbour;
  // Every value ends up as text or as something falsy that is dropped below. Capacity and depth
  // are compared with null, so that a 0 is still listed as "0 berths". A western longitude stays a
  // negative number of degrees east: "-4.5000°E".
  const facts: [string, string | null | false][] = [
    ['Name', name],
    ['Type', t(harbourTypes[kind])],
    ['Position', `${lat.toFixed(4)}°N, ${lng.toFixed(4)}°E`],
    ['VHF', vhf && `Ch ${vhf}`],
    ['Phone', harbour.phone],
    ['Website', harbour.website],
    ['Operator', harbour.operator],
    ['Capacity', capacity !== null && `${capacity} berths`],
    ['Depth', depth !== null && `${depth}m`],
    ['Hours', harbour.openingHours],
    ['Category', harbour.category],
    ['Services', services.map((service) => t(harbourServices[service])).join(' · ')],
    ['Description', harbour.description],
  ];
  const lines = facts.flatMap(([label, value]) => (value ? [`${label}: ${value}`] : []));
  const tagLines = otherTags(harbour).map(([tag, value]) => `  ${tag} = ${value}`);
  // The heading appears only if tags are left over, so the model never sees an empty section.
  return [...lines, ...(tagLines.length > 0 ? ['Additional OSM tags:', ...tagLines] : [])].join('\n');
}

/**
 * The source text is in English for every reader, so this prompt alone sets the language of the
 * answer.
 */
export const harbourGuideSystemPrompt = (language: ContentLanguage) =>
  [
    'You are a concise nautical guide for a sailor who wants practical information on a port, from its OpenStreetMap data.',
    'Answer in short bullet points, grouped by category.',
    'Focus on the approach, facilities, services nearby and local tips.',
    'Skip what you have no reliable information about. Never invent VHF channels, depths, phone numbers or other specific details.',
    language === 'fr' ? 'Réponds TOUJOURS en français.' : 'ALWAYS answer in English.',
    'Do not repeat what the OpenStreetMap data already says.',
  ].join('\n');

/** Streams the language model's guide to a harbour. Throws when the model fails. */
export const streamHarbourGuide = (harbour: OsmHarbour, language: ContentLanguage, signal: AbortSignal) =>
  streamChatCompletion({
    systemPrompt: harbourGuideSystemPrompt(language),
    messages: [
      {
        role: 'user',
        content: `OpenStreetMap data of the port:\n\n${harbourOsmSummary(harbour)}\n\nGive practical sailing information for approaching this port and staying there.`,
      },
    ],
    temperature: 0.3,
    maxTokens: 1500,
    signal,
  });

/**
 * The id includes the element type, as in "port-guide:fr:way/1", so a node and a way with the same
 * number don't share a guide.
 */
const keyOf = ({ id }: OsmHarbour, language: ContentLanguage) => `port-guide:${language}:${id}`;

/** Returns the saved guide to a harbour, or null. */
export const getHarbourLlmText = (harbour: OsmHarbour, language: ContentLanguage) =>
  kvGet<string>(keyOf(harbour, language));

export const setHarbourLlmText = (harbour: OsmHarbour, language: ContentLanguage, text: string) =>
  kvSet(keyOf(harbour, language), text);
