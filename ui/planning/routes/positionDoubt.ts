import { type TextLookup, textsIn } from '../../core/i18n/texts';
import { doubtfulPlaces, positionDoubts } from './texts';

/** Why a waypoint's position may be wrong: "approximate" is often that of the town, "unchecked" was written by a language model. */
export type PositionDoubt = keyof typeof positionDoubts;

export interface Doubtful {
  name?: string;
  note?: string;
  doubt?: PositionDoubt;
}

/** Puts the doubt about a position before the sailor's note. */
export function withFullNote<T extends Doubtful>({ doubt, ...waypoint }: T, t: TextLookup) {
  const note = [doubt && t(positionDoubts[doubt]), waypoint.note].filter(Boolean).join('. ');
  return { ...waypoint, ...(note && { note }) };
}

const DOUBTS = ['approximate', 'unchecked'] as const;

/** Lists the named waypoints whose position may be wrong: a line for each reason. */
export const doubtLines = (waypoints: readonly Doubtful[], t: TextLookup): string[] =>
  DOUBTS.flatMap((doubt) => {
    const names = waypoints.flatMap((waypoint) => (waypoint.doubt === doubt && waypoint.name) || []);
    return names.length > 0 ? [t(doubtfulPlaces[doubt], { names: [...new Set(names)].join(' · ') })] : [];
  });

const wordings = DOUBTS.flatMap((doubt) =>
  (['en', 'fr'] as const).map((language) => ({ doubt, text: textsIn(language)(positionDoubts[doubt]) })),
);

/**
 * Recognises the doubt in the words of a waypoint, and removes them: older routes have them in the name, "Camaret (approximate
 * position)", files and links in the note.
 */
export function readDoubt<T extends Doubtful>(waypoint: T): T {
  for (const { doubt, text } of wordings) {
    const { name = '', note = '' } = waypoint;
    const inName = ` (${text.toLowerCase()})`;
    if (name.endsWith(inName)) return { ...waypoint, name: name.slice(0, -inName.length), doubt };
    if (note === text) return { ...waypoint, note: undefined, doubt };
    if (note.startsWith(`${text}. `)) return { ...waypoint, note: note.slice(text.length + 2), doubt };
  }
  return waypoint;
}
