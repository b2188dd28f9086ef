import type { LatLng } from '../../../common/sphere';
import { ROUTES } from '../../catalogue/passages';
import { parseCoordinatePair } from '../../core/map/coordinates';

export interface ProposedStop extends LatLng {
  name: string;
}

/** A route as a language model wrote it, unchecked. */
export interface ProposedRoute {
  /** Empty where the model gave none. */
  name: string;
  waypoints: readonly ProposedStop[];
  /** The stops without a valid position: their names, or their text if they have none. */
  unreadable: readonly string[];
}

/** The block in which the agent writes a route; see `ROUTE_AGENT_SYSTEM_PROMPT`. */
const BLOCK = /```brvroute[^\S\n]*\r?\n([\s\S]*?)```/gi;
/**
 * The same block with the blanks before it, also while it is still being written. The lookbehind avoids quadratic time on a
 * long run of line breaks.
 */
const HIDDEN_BLOCK = /(?<!\s)\s*```brvroute[^\S\n]*(?:\r?\n[\s\S]*?(?:```|$)|$)/gi;
/** The first characters of such a block, at the end of an unfinished answer. */
const BLOCK_START = /(?<!\s)\s*```[brvoute]*$/i;

const isOnEarth = ({ lat, lng }: LatLng) => Math.abs(lat) <= 90 && Math.abs(lng) <= 180;

function readBlock(body: string): ProposedRoute {
  let name = '';
  const waypoints: ProposedStop[] = [];
  const unreadable: string[] = [];
  for (const line of body.split('\n')) {
    const parts = line.split('|').map((part) => part.trim());
    const [stop = '', ...position] = parts;
    if (parts.length === 1 && stop && waypoints.length + unreadable.length === 0) name = stop;
    if (position.length === 0) continue;
    const latLng = parseCoordinatePair(position.slice(0, 2).join('; ')); // also reads "60.87 W" as -60.87
    if (latLng) waypoints.push({ name: stop || `WP${waypoints.length + 1}`, ...latLng });
    else unreadable.push(stop || line.trim());
  }
  return { name, waypoints, unreadable };
}

/**
 * Closes the last block of a complete answer, which small models often leave open. Don't use it for an interrupted answer,
 * which can end in the middle of a number.
 */
export const closeLastBlock = (answer: string): string =>
  answer.split('```').length % 2 === 0 ? `${answer}\n\`\`\`` : answer;

/** Returns the routes that an answer of the agent proposes. */
export const parseRouteBlocks = (answer: string): ProposedRoute[] =>
  [...answer.matchAll(BLOCK)].map(([, body = '']) => readBlock(body));

/** Removes the route blocks from an answer: the sailor sees their routes as buttons. */
export const stripRoutePlanBlock = (answer: string): string =>
  answer.replace(HIDDEN_BLOCK, '').replace(BLOCK_START, '').trimEnd();

const ROUTE_LINE = /ROUTE:([^|\n]{1,200})\|([\d.,\-| ]+)/g;

/** Returns the routes that a route analysis proposes, each in a line "ROUTE:Name|43.29,-2.00|42.50,-3.50". */
export const parseProposedRoutes = (analysis: string): ProposedRoute[] =>
  [...analysis.matchAll(ROUTE_LINE)].flatMap(([, name = '', points = '']) => {
    const unreadable: string[] = [];
    const places = points.split('|').flatMap((point) => {
      const [lat = Number.NaN, lng = Number.NaN] = point.split(',').map(Number.parseFloat);
      if (isOnEarth({ lat, lng })) return [{ lat, lng }];
      if (/\d/.test(point)) unreadable.push(point.trim());
      return [];
    });
    const nameOf = (i: number) => (i === 0 ? 'Dep' : i === places.length - 1 ? 'Arr' : `WPT ${i + 1}`);
    const waypoints = places.map((place, i) => ({ name: nameOf(i), ...place }));
    return places.length > 1 ? [{ name: name.trim(), waypoints, unreadable }] : [];
  });

const catalogueIds = new Set(
  ROUTES.flatMap(({ id, variants }) => [id, ...variants.map((variant) => variant.id)]),
);

/** Returns the ids of the catalogue's passages and variants that a text names, without repeats. */
export const findRouteIdsInText = (text: string): string[] => [
  ...new Set((text.match(/\b[A-Z]{2}\d{1,4}[A-Z]?\b/g) ?? []).filter((id) => catalogueIds.has(id))),
];

/** Removes the proposed routes from an analysis, also while one is still being written. */
export const stripRouteLines = (analysis: string): string =>
  analysis
    .split('\n')
    .filter((line, i, lines) => {
      const text = line.replace(/^[\s`*\-•]+/, '');
      const isUnfinishedStart = i === lines.length - 1 && text !== '' && 'ROUTE:'.startsWith(text);
      return !text.startsWith('ROUTE:') && !isUnfinishedStart;
    })
    .join('\n')
    .trimEnd();
