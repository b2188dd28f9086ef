import * as v from 'valibot';
import type { LatLng } from '../../../common/sphere';
import { DAY_MS, HOUR_MS, utcDate } from '../../../common/utcTime';
import type { LlmToolCall } from '../../core/net/languageModel';
import { fetchPointForecast } from '../../core/net/pointForecast';
import { type LlmToolDefinition, runToolRounds } from '../../core/net/toolRounds';
import { getLoadedWeather } from '../../weather/at/getLoadedWeather';
import {
  hourlyWeather,
  loadedWeatherForWarnings,
  oldestOf,
  type WeatherHour,
} from '../../weather/at/weatherAt';
import { distanceByWaterNm } from './distanceByWater';
import { harbourLine, harboursAround } from './nearbyHarbours';

/** The JSON schema of a tool whose parameters are all numbers. */
const numberParameters = (...names: string[]) => ({
  type: 'object' as const,
  properties: Object.fromEntries(names.map((name) => [name, { type: 'number' as const }])),
  required: names,
});

const tool = (
  name: string,
  description: string,
  parameters: LlmToolDefinition['function']['parameters'],
): LlmToolDefinition => ({ type: 'function', function: { name, description, parameters } });

/** The tools that the language model can call. */
export const ROUTE_AGENT_TOOLS: readonly LlmToolDefinition[] = [
  tool(
    'compute_distance',
    'Distance by water in nautical miles between two lat/lng points, round land. Use it to verify a leg or total distance instead of estimating.',
    numberParameters('fromLat', 'fromLng', 'toLat', 'toLng'),
  ),
  tool(
    'search_pois',
    'Find real ports, marinas and anchorages that a boat can reach near a point, in the pilot guide. Use it to pick concrete stops or find a shelter.',
    numberParameters('lat', 'lng'),
  ),
  tool(
    'get_forecast',
    'Daily wind & wave forecast for the next 7 days at a lat/lng. Use it to check the real conditions for a leg or a stopover.',
    numberParameters('lat', 'lng'),
  ),
];

/** A latitude or longitude. Accepts text as well, because some models send numbers as text. */
const Coordinate = (limit: number) =>
  v.pipe(
    v.union([v.number(), v.pipe(v.string(), v.trim(), v.nonEmpty(), v.transform(Number))]),
    v.number(),
    v.minValue(-limit),
    v.maxValue(limit),
  );
const Lat = Coordinate(90);
const Lng = Coordinate(180);
const TwoPlaces = v.object({ fromLat: Lat, fromLng: Lng, toLat: Lat, toLng: Lng });
const Place = v.object({ lat: Lat, lng: Lng });

const FORECAST_DAYS = 7;

/** Returns the lowest and the highest value: "12 to 18"; null without any. */
function rangeOf(values: readonly number[]): string | null {
  if (values.length === 0) return null;
  const lowest = Math.round(Math.min(...values));
  const highest = Math.round(Math.max(...values));
  return lowest === highest ? `${highest}` : `${lowest} to ${highest}`;
}

/** Summarises the wind and waves of a day's hours in a line. */
function dayText(hours: readonly WeatherHour[]): string {
  const winds = hours.flatMap(({ wind }) => wind?.value ?? []);
  const gusts = winds.flatMap(({ gust }) => gust ?? []);
  const seas = hours.flatMap(({ sea }) => sea?.value.height ?? []);
  const strongest = winds.toSorted((a, b) => b.speed - a.speed)[0];
  const unknownHours = hours.length - winds.length;
  return [
    strongest
      ? `wind ${rangeOf(winds.map(({ speed }) => speed))} kts, the strongest from ${Math.round(strongest.direction)}°`
      : 'wind unknown',
    gusts.length > 0 ? `gusts to ${Math.round(Math.max(...gusts))} kts` : 'gusts unknown',
    seas.length > 0 ? `waves to ${Math.max(...seas).toFixed(1)} m` : 'sea unknown',
    ...(strongest && unknownHours > 0 ? [`${unknownHours} of ${hours.length} hours unknown`] : []),
  ].join(', ');
}

/** Fetches the forecast for a position and returns a line for each day. */
async function forecastText(position: LatLng, nowMs: number): Promise<string> {
  await fetchPointForecast(position.lat, position.lng);
  const onHand = loadedWeatherForWarnings(getLoadedWeather(), nowMs);
  const firstMs = Math.ceil(nowMs / HOUR_MS) * HOUR_MS;
  const hours = hourlyWeather(onHand, position, firstMs, (FORECAST_DAYS * DAY_MS) / HOUR_MS);
  const lastKnown = hours.findLastIndex(({ wind, sea }) => wind !== null || sea !== null);
  if (lastKnown < 0) return 'Forecast unavailable for this point: the weather there is unknown.';
  const days = new Map<string, WeatherHour[]>();
  for (const hour of hours.slice(0, lastKnown + 1)) {
    const date = utcDate(hour.timeMs);
    days.set(date, [...(days.get(date) ?? []), hour]);
  }
  const forecastTimeMs = oldestOf(hours.flatMap(({ wind, sea }) => [wind, sea]));
  const age =
    forecastTimeMs === null
      ? ''
      : `Forecast of ${Math.round((nowMs - forecastTimeMs) / HOUR_MS)} hours ago. `;
  return age + [...days].map(([date, dayHours]) => `${date} (UTC): ${dayText(dayHours)}`).join('\n');
}

const INVALID = 'Invalid coordinates.';

const toolHandlers: Readonly<Record<string, (args: unknown) => Promise<string>>> = {
  async compute_distance(args) {
    const ends = v.safeParse(TwoPlaces, args);
    if (!ends.success) return INVALID;
    const { fromLat, fromLng, toLat, toLng } = ends.output;
    const distanceNm = await distanceByWaterNm({ lat: fromLat, lng: fromLng }, { lat: toLat, lng: toLng });
    return distanceNm === null
      ? 'No way by water between these points.'
      : `${distanceNm.toFixed(1)} NM by water`;
  },
  async search_pois(args) {
    const place = v.safeParse(Place, args);
    if (!place.success) return INVALID;
    const harbours = await harboursAround(place.output);
    if (harbours.length > 0) return harbours.map(harbourLine).join('\n');
    return 'No port, marina or anchorage is known here. The list is incomplete: there may still be one.';
  },
  async get_forecast(args) {
    const place = v.safeParse(Place, args);
    return place.success ? forecastText(place.output, Date.now()) : INVALID;
  },
};

/** Runs a tool call of the model and returns the result as text. Never throws: errors are returned to the model as text. */
export async function executeRouteAgentTool({
  function: { name, arguments: text },
}: LlmToolCall): Promise<string> {
  const handler = Object.hasOwn(toolHandlers, name) ? toolHandlers[name] : undefined;
  if (!handler) return `Unknown tool: ${name}`;
  try {
    return await handler(JSON.parse(text || '{}'));
  } catch (error) {
    if (error instanceof SyntaxError) return INVALID;
    return `Tool error: ${error instanceof Error ? error.message : String(error)}`;
  }
}

const MAX_TOOL_ROUNDS = 2;
const TOOL_PROMPT =
  'You gather facts for a sailing route assistant by calling tools. Use them to VERIFY distances by water (compute_distance), find real ports/marinas/anchorages or a shelter near a point (search_pois), and check the wind/wave forecast for a leg or stopover (get_forecast). Call the tools you need for the user’s request, then stop. Do NOT write prose — only make tool calls. If no tool would help, reply with an empty message.';
/** Shorter questions ("thanks") are answered without tool calls. */
const MIN_QUESTION_CHARS = 12;

/**
 * Lets the model call tools for facts that it would otherwise guess. Returns the results as a section of the prompt; empty
 * without any.
 */
export async function gatherVerifiedFacts(
  query: string,
  near: { what: 'Boat' | 'Map center'; place: LatLng },
  signal: AbortSignal,
): Promise<string> {
  if (query.trim().length < MIN_QUESTION_CHARS) return '';
  const { what, place } = near;
  const request = {
    systemPrompt: TOOL_PROMPT,
    messages: [
      {
        role: 'user' as const,
        content: `${query}\n(${what}: ${place.lat.toFixed(3)},${place.lng.toFixed(3)})`,
      },
    ],
    tools: ROUTE_AGENT_TOOLS,
    temperature: 0.2,
    maxTokens: 400,
    signal,
  };
  const facts: string[] = [];
  for await (const { name, args, result } of runToolRounds(request, MAX_TOOL_ROUNDS, executeRouteAgentTool))
    facts.push(`- ${name}(${args}) → ${result.replaceAll('\n', ' | ')}`);
  if (facts.length === 0) return '';
  return ['## Verified facts (from tools — trust these over your own estimates)', ...facts].join('\n');
}
