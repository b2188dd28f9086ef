/*
 * Draws seamarks on the map as pictures and gives each a card with its facts. Unlike layers with a
 * fixed list of kinds, this one builds its kinds from the marks at hand: each distinct appearance,
 * held as JSON in a place's `kind`, becomes one entry in the table. `PlacesLayer` gets that table
 * with the places and asks for a card by mark. The table's facts and the card's light lines use
 * the same description of a light.
 */
import { memo, useMemo } from 'react';
import { s57List, s57Words } from '../../../common/s57Words';
import { formatNumber } from '../../core/i18n/format';
import { type Text, useText } from '../../core/i18n/texts';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { Place, PlaceKind, PlaceTable } from '../../core/map/places/place';
import { AssetPicture } from '../../harbours/card/AssetPicture';
import type { FactRow } from '../../harbours/card/FactRows';
import { metres, ObjectCard } from './ObjectCard';
import { seamarks as texts } from './objectTexts';
import { type Seamark, type SeamarkSign, seamarkIconSize, seamarkLightDescription } from './seamark';
import { colourOfCode, SeamarkPicture } from './seamarkSigns';
import { layers } from './texts';
import { useObjects } from './useChartObjects';

type SeamarkPlace = Seamark & Place;

/**
 * Leaves out `kinds`, which the component adds once it has the marks.
 */
const TABLE: Omit<PlaceTable<SeamarkPlace>, 'kinds'> = {
  showsRules: true,
  title: layers.buoyage,
  minZoom: 11,
  // The limits are exclusive: zoom 11.5 allows 300 marks, 12 allows 800 and 14 allows 2000.
  atMost: (zoom) => (zoom < 12 ? 300 : zoom < 14 ? 800 : 2000),
  sizePx: seamarkIconSize,
  facts: ({ lights }, t) => lights.map((light) => seamarkLightDescription(light, t)),
};

/**
 * Keyed by the part of a mark's type after its last underscore, so types that differ only before
 * it share a colour.
 */
const TYPE_COLOURS: Readonly<Record<string, string>> = {
  cardinal: '#fbbf24',
  isolated: '#f87171',
  safewater: '#60a5fa',
  special: '#c084fc',
  light: '#fef08a',
  landmark: '#94a3b8',
};

/** Returns how a mark is drawn. Marks that look the same share one kind, of which there are a few dozen. */
function kindOf(sign: SeamarkSign): PlaceKind {
  const { type, colours } = sign;
  // The greedy pattern cuts up to the last underscore: a type ending in `_cardinal` is looked up
  // as `cardinal`, and `light` stays whole. A type without an entry takes the colour of the sign's
  // first colour code.
  return {
    label: texts[type],
    colour: TYPE_COLOURS[type.replace(/^.*_/, '')] ?? colourOfCode(colours[0]),
    icon: () => <SeamarkPicture sign={sign} />,
    isPicture: true,
  };
}

/** Draws the buoys, beacons, lights and landmarks of the sailor's ENC cells. */
export const SeamarksLayer = memo(() => {
  const places = useObjects('marks');
  // Rebuilt only when the places change, so other renders pass on the same table and the same icon
  // functions.
  const table = useMemo(() => {
    const kinds: Record<string, PlaceKind> = {};
    // The kind of a place is the mark's appearance as JSON: see `markPlaces`.
    for (const { kind } of places) kinds[kind] ??= kindOf(JSON.parse(kind));
    // `??=` skips its right side for a known key, so 500 marks with 30 appearances are parsed 30
    // times, not 500. The shared `TABLE` is copied and not changed.
    return { ...TABLE, kinds };
  }, [places]);
  return (
    <PlacesLayer table={table} places={places}>
      {(mark) => <SeamarkCard mark={mark} />}
    </PlacesLayer>
  );
});

function SeamarkCard({ mark }: { mark: SeamarkPlace }) {
  const t = useText();
  // A missing code becomes 0 for the word lookups below. `translate` passes null and undefined
  // through, so a code without words needs no check of its own.
  const { catcam = 0, catlam = 0, boyshp = 0, bcnshp = 0, category, lights } = mark;
  const translate = (text: Text | null | undefined) => text && t(text);
  const ranges = lights.flatMap(({ valnmr }) => valnmr ?? []);
  // The shape falls back to the beacon's if there are no words for a buoy's. Equal ranges are told
  // once: lights of 5, 5 and 9 give "5, 9 NM". A mark of type `light` gets no colour row.
  const rows: FactRow[] = [
    [texts.category, translate(category)],
    [texts.cardinal, translate(s57Words('CATCAM', catcam))],
    [texts.lateral, translate(s57Words('CATLAM', catlam))],
    [texts.colour, mark.type !== 'light' && translate(s57List('COLOUR', mark.colour))],
    [texts.shape, translate(s57Words('BOYSHP', boyshp) ?? s57Words('BCNSHP', bcnshp))],
    [texts.height, mark.height && metres(mark.height)],
    [texts.light, lights.length > 0 && <Lights lights={lights} />],
    [texts.range, ranges.length > 0 && `${[...new Set(ranges)].map((nm) => formatNumber(nm)).join(', ')} NM`],
  ];
  // The photo is found by the mark's id. A mark without a name lends the picture the name of its
  // type.
  return (
    <ObjectCard object={mark} rows={rows}>
      <AssetPicture path={`seamark-photos/${mark.id}.jpg`} name={mark.name || t(texts[mark.type])} />
    </ObjectCard>
  );
}

/** One line for each light or sector. */
function Lights({ lights }: Pick<Seamark, 'lights'>) {
  // The index serves as key because two sectors can have the same description.
  const t = useText();
  return lights.map((light, i) => <div key={i}>{seamarkLightDescription(light, t)}</div>);
}
