/*
 * Asks the language model for search terms, passage ids and a reworded question, and reduces its
 * free text to a checked object. The streamed pieces are joined, the JSON is cut out and parsed,
 * and the schema repairs single fields. A failure on the way gives null instead of an error, so
 * callers need no handling of their own.
 */
import * as v from 'valibot';
import type { ContentLanguage } from '../../core/i18n/language';
import { streamChatCompletion } from '../../core/net/languageModel';

const SEARCH_CLASSIFIER_PROMPT = `You are a search classifier for Brivanta, a sailing route planner.

Given a natural language query, classify it and extract search terms.
Respond in JSON only (no markdown):
{
  "type": "route" | "destination" | "weather" | "agent",
  "keywords": ["extracted", "search", "terms"],
  "routeIds": ["AN37"],
  "region": "caribbean" | "mediterranean" | "north-atlantic" | "south-atlantic" | "north-pacific" | "south-pacific" | "indian-ocean" | "red-sea-gulf" | null,
  "month": 1-12 | null,
  "agentQuery": "reformulated question for the navigation agent" | null
}

Types:
- "route": searching for specific sailing routes or passages
- "destination": searching for cruising destinations, ports, or countries
- "weather": asking about conditions, forecasts, seasons
- "agent": complex question needing the AI navigation agent

Examples:
- "ports with fuel in Brittany" → destination, keywords: ["fuel", "Brittany"]
- "routes to Canaries in November" → route, keywords: ["Canaries"], month: 11
- "current conditions Bay of Biscay" → weather, keywords: ["Bay of Biscay"]
- "best time to cross the Atlantic" → agent`;

/**
 * Each field falls back by itself: a missing or malformed one becomes empty and the others
 * survive. A single keyword that isn't a string empties the whole list, and a blank question
 * becomes null. Other fields of the reply, such as `type` or `month`, are dropped.
 */
const SearchClassification = v.object({
  keywords: v.fallback(v.array(v.string()), []),
  /** Ids of passages that answer the query. */
  routeIds: v.fallback(v.array(v.string()), []),
  /** The question for the agent, reworded. */
  agentQuery: v.fallback(v.nullable(v.pipe(v.string(), v.trim(), v.nonEmpty())), null),
});
export type SearchClassification = v.InferOutput<typeof SearchClassification>;

/** Lets the language model classify a search query. Returns null if it fails or its reply isn't valid. */
export async function classifySearchQuery(
  query: string,
  language: ContentLanguage,
  signal: AbortSignal,
): Promise<SearchClassification | null> {
  try {
    let text = '';
    for await (const piece of streamChatCompletion({
      systemPrompt: SEARCH_CLASSIFIER_PROMPT,
      messages: [{ role: 'user', content: `Query (${language}): "${query}"` }],
      temperature: 0.1,
      maxTokens: 200,
      signal,
    }))
      text += piece;
    // Cutting from the first to the last brace removes a Markdown fence or words around the JSON.
    // A reply without braces leaves an empty string, which `JSON.parse` rejects, and so ends in
    // null.
    return v.parse(
      SearchClassification,
      JSON.parse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)),
    );
  } catch {
    return null; // the search still shows the results for the query itself
  }
}
