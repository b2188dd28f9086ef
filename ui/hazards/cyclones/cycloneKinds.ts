import { Tornado, TriangleAlert } from 'lucide-react';
import type { PlaceKind } from '../../core/map/places/place';
import { CYCLONE_CATEGORIES, type CycloneCategory } from '../../weather/cyclones/cyclone';
import { cyclones as texts } from '../../weather/cyclones/cycloneTexts';

export const CYCLONE_COLOURS: Readonly<Record<CycloneCategory, string>> = {
  TD: '#60a5fa',
  TS: '#22d3ee',
  1: '#facc15',
  2: '#fb923c',
  3: '#f87171',
  4: '#ef4444',
  5: '#c026d3',
};
const UNKNOWN_COLOUR = '#94a3b8';
export const cycloneColour = (category: CycloneCategory | null) =>
  category ? CYCLONE_COLOURS[category] : UNKNOWN_COLOUR;

/** "TS" or "Cat 3"; a dash when unknown. */
export const categoryText = (category: CycloneCategory | null) =>
  category === null ? '—' : category.startsWith('T') ? category : `Cat ${category}`;

/** Marks of a cyclone that are coloured by its category. */
type Part = 'now' | 'later' | 'cone' | 'track';
/** Key into `CYCLONE_KINDS`, such as "cone 3". */
export const kindOf = (part: Part, category: CycloneCategory | null) => `${part} ${category}`;

const kindsOf = (category: CycloneCategory | null): [string, PlaceKind][] => {
  const colour = cycloneColour(category);
  return [
    [kindOf('cone', category), { label: texts.cone, colour, fillOpacity: 0.12, dash: [5, 5] }],
    [kindOf('track', category), { label: texts.forecastTrack, colour, dash: [2, 6] }],
    [kindOf('later', category), { label: texts.position, colour }],
    [kindOf('now', category), { label: texts.position, colour, icon: Tornado }],
  ];
};

/** How each kind of mark in the cyclone layer is drawn. The keys in capitals are the codes of coastal watches and warnings. */
export const CYCLONE_KINDS: Readonly<Record<string, PlaceKind>> = {
  ...Object.fromEntries([...CYCLONE_CATEGORIES, null].flatMap(kindsOf)),
  pastTrack: { label: texts.pastTrack, colour: '#64748b' },
  crossed: { label: texts.cone, colour: '#ef4444', fillOpacity: 0.22, dash: [4, 4] },
  crossing: { label: texts.onRoute, colour: '#ef4444', icon: TriangleAlert },
  HWR: { label: texts.hurricaneWarning, colour: '#dc2626' },
  HWA: { label: texts.hurricaneWatch, colour: '#f87171' },
  TWR: { label: texts.stormWarning, colour: '#2563eb' },
  TWA: { label: texts.stormWatch, colour: '#60a5fa' },
  advice: { label: texts.advice, colour: UNKNOWN_COLOUR },
};
