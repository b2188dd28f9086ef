import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../../common/sphere';
import { useText } from '../../i18n/texts';
import { LETS_MENU_THROUGH } from '../ChartMenu';
import { ChartPopup } from '../ChartPopup';
import { useChartCanvas } from '../canvas/ChartCanvas';
import { type Mark, marksAt } from '../canvas/mark';
import { boxOfFrame, type Frame } from '../canvas/mercator';
import { usePointed } from '../canvas/usePointed';
import { mapTools as texts } from '../mapTexts';
import { escapeHtml } from '../markup';
import { rulesAt, useWaterAnswer, type WaterAnswer, WaterSections, waterAnswersAt } from '../pressedWater';
import { useZoom } from '../useChartView';
import { useZoomNote } from '../useZoomNote';
import { PlaceCard } from './PlaceCard';
import { outlinesAt, paintClusters, paintMarks, paintOutlines, writeLabels } from './paintPlaces';
import { type Place, type PlaceTable, UNKNOWN_COLOUR } from './place';
import { type Cluster, indexPlaces, type PlacesInView } from './placeIndex';
import {
  entriesInOtherLayers,
  joinChart,
  type PlaceEntry,
  type SharedLayer,
  writeAmongOthers,
} from './sharedChart';
import { useKeyboardStop } from './useKeyboardStop';
import { useSymbols } from './useSymbols';

interface PlacesLayerProps<T extends Place> {
  table: PlaceTable<T>;
  /** Keep the list the same until it changes. */
  places: readonly T[];
  /** The kinds that are shown; all, without it. */
  visible?: ReadonlySet<string>;
  addToRoute?: (place: T) => void;
  /** What the popup says below the name. */
  children: (place: T, close: () => void) => ReactNode;
}

const MOST = 2000;
const SIZE_PX = 30;
/** A right-click on a place means the water there: a waypoint can be set beside a quay. */
const OPEN_TO_MENU = { className: LETS_MENU_THROUGH };

/** Thousands of places on the chart, as marks, lines and areas, with one popup. */
export function PlacesLayer<T extends Place>(props: PlacesLayerProps<T>) {
  const { table, places, visible, addToRoute, children } = props;
  const { kinds } = table;
  const t = useText();
  const { outlined, marked } = useMemo(() => {
    const shown = visible ? places.filter(({ kind }) => visible.has(kind)) : places;
    const hasOutline = ({ line, area, shape }: T) => (line ?? area ?? shape) !== undefined;
    return {
      outlined: shown.filter(hasOutline),
      marked: shown.filter((place) => {
        const { icon, iconOnlyAtPoints = false } = kinds[place.kind] ?? {};
        return !hasOutline(place) || (icon && !iconOnlyAtPoints);
      }),
    };
  }, [places, visible, kinds]);

  const [open, setOpen] = useState<Opened<T> | null>(null);
  const close = useCallback(() => setOpen(null), []);
  // Answers that arrive meanwhile may bring the place anew, or leave it out.
  const newest = (place: T) => places.find(({ id }) => id === place.id) ?? place;
  const entryOf = (opened: T): PlaceEntry => {
    const place = newest(opened);
    const { id, name, kind, isDanger } = place;
    return {
      id,
      name,
      kind: kinds[kind],
      addToRoute: addToRoute && !isDanger ? () => addToRoute(place) : undefined,
      about: (closePopup) => children(place, closePopup),
    };
  };

  const tell = (place: T) => {
    const { label, colour = UNKNOWN_COLOUR } = kinds[place.kind] ?? {};
    const kind = label ? t(label) : '';
    const name = `<b class="scaled" style="--scale: ${colour}">${escapeHtml(place.name || kind)}</b>`;
    const title = place.name && kind ? `${name} · ${escapeHtml(kind)}` : name;
    return [title, ...(table.facts?.(place, t) ?? []).map(escapeHtml)].join('<br>');
  };

  const drawn = { table, tell, entryOf, onOpen: setOpen };
  const name = open?.places[0]?.name || t(table.title);
  return (
    <>
      {outlined.length > 0 && <Outlines {...drawn} places={outlined} />}
      <Marks {...drawn} places={marked} />
      {open && (
        <ChartPopup at={open.at} above={open.above} title={name} onClose={close}>
          <PlaceCard
            key={`${open.at.lat} ${open.at.lng}`}
            places={[...open.places.map(entryOf), ...(open.others ?? [])]}
            onClose={close}
          />
          <WaterSections answers={open.water ?? []} />
        </ChartPopup>
      )}
    </>
  );
}

/** The places that one press has met, and where. */
interface Opened<T> {
  places: readonly T[];
  /** Those of other layers. */
  others?: readonly PlaceEntry[];
  at: LatLng;
  /** Half the height of their mark. */
  above: number;
  /** What other layers say of the water there. */
  water?: readonly WaterAnswer[];
}

interface DrawnProps<T extends Place> {
  table: PlaceTable<T>;
  places: readonly T[];
  /** The tooltip's markup. */
  tell: (place: T) => string;
  /** For a popup. */
  entryOf: (place: T) => PlaceEntry;
  onOpen: (opened: Opened<T>) => void;
}

/** What of the places a frame shows; says so when that isn't all. */
function useInView<T extends Place>(
  { title, minZoom = 0, atMost, clusters = false }: PlaceTable<T>,
  places: readonly T[],
) {
  const t = useText();
  const [isIncomplete, setIsIncomplete] = useState(false);
  useZoomNote(t(title), isIncomplete);
  const index = useMemo(() => indexPlaces(places, clusters), [places, clusters]);
  const own = useMemo(() => places.filter(({ isOwn }) => isOwn), [places]);
  const ownIndex = useMemo(() => indexPlaces(own, false), [own]);
  const inView = useCallback(
    (frame: Frame): PlacesInView<T> => {
      const isFar = frame.zoom < minZoom;
      const most = atMost?.(frame.zoom) ?? MOST;
      const seen = (isFar ? ownIndex : index).inView(boxOfFrame(frame), Math.floor(frame.zoom), most);
      setIsIncomplete((isFar ? places.length - own.length : seen.leftOut) > 0);
      return seen;
    },
    [index, places, own, ownIndex, minZoom, atMost],
  );
  return { inView, apartAtZoom: index.apartAtZoom };
}

/** Lines and areas lie with those of other layers, below all marks. */
function Outlines<T extends Place>({ table, places, tell, entryOf, onOpen }: DrawnProps<T>) {
  const t = useText();
  const map = useMap();
  const { inView } = useInView(table, places);
  const painter = useMemo(() => {
    let frame: Frame | null = null;
    let shown: readonly T[] = [];
    const { rank = () => 0 } = table;
    const at = (x: number, y: number) =>
      frame ? outlinesAt(frame, shown, x, y).sort((a, b) => rank(a) - rank(b)) : [];
    return {
      at,
      paint(context: CanvasRenderingContext2D, on: Frame) {
        frame = on;
        shown = inView(on).places;
        paintOutlines(context, on, shown, table.kinds);
        return shown.length > 0;
      },
      isHit: (x: number, y: number) => at(x, y).length > 0,
    };
  }, [inView, table]);
  const canvas = useChartCanvas(painter, 'overlayPane', OPEN_TO_MENU);
  const answerer = useWaterAnswer(15, (at, told) => {
    const point = canvas.current?.pointAt(map.latLngToLayerPoint(at));
    const here = point ? painter.at(point.x, point.y) : [];
    if (here.length === 0) return null;
    for (const { id } of here) told.add(id);
    const content = <PlaceCard places={here.map(entryOf)} onClose={() => map.closePopup()} />;
    return { title: t(table.title), content };
  });
  usePointed<T>(canvas, {
    find(x, y) {
      const [of] = painter.at(x, y);
      return of ? { of, x, y, radius: 4 } : null;
    },
    tell,
    choose({ x, y }, at) {
      const here = painter.at(x, y);
      const water = waterAnswersAt(map, at, new Set(here.map(({ id }) => id)), answerer);
      onOpen({ at, above: 0, places: here, water });
    },
  });
  return null;
}

type PlaceOrCluster<T> = T | Cluster;
const isCluster = (of: object): of is Cluster => 'clusterId' in of;

function Marks<T extends Place>({ table, places, tell, entryOf, onOpen }: DrawnProps<T>) {
  const { inView, apartAtZoom } = useInView(table, places);
  const t = useText();
  const map = useMap();
  const sizeOf = table.sizePx ?? (() => SIZE_PX);
  const { symbols, drawings } = useSymbols(table.kinds, sizeOf(useZoom()));

  const marks = useRef<readonly Mark<PlaceOrCluster<T>>[]>([]);
  const at = useCallback((x: number, y: number) => marksAt(marks.current, x, y), []);
  const placesAt = (x: number, y: number) => at(x, y).flatMap(({ of }) => (isCluster(of) ? [] : [of]));
  const [layer] = useState<SharedLayer>(() => ({ drawing: null, entriesAt: () => [], paintAgain: () => {} }));
  const choose = ({ of, x, y, radius }: Mark<PlaceOrCluster<T>>, place: LatLng) => {
    if (isCluster(of)) return void map.setView(place, apartAtZoom(of));
    const others = entriesInOtherLayers(map, layer, place);
    const here = placesAt(x, y);
    const water = table.tellsRules ? rulesAt(map, place, new Set(here.map(({ id }) => id))) : [];
    onOpen({ at: place, above: radius, places: here, others, water });
  };
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const seen = inView(frame);
        const crowds = paintClusters(context, frame, seen.clusters);
        const sizePx = table.sizePx?.(frame.zoom) ?? SIZE_PX;
        const alone = paintMarks(context, frame, seen.places, { kinds: table.kinds, sizePx, symbols });
        marks.current = [...alone, ...crowds];
        const label = (place: T) => table.label?.(place, t) ?? null;
        writeAmongOthers(map, layer, frame, marks.current, (room) =>
          writeLabels(context, room, alone, label),
        );
        return marks.current.length > 0;
      },
      isHit: (x: number, y: number) => at(x, y).length > 0,
    }),
    [inView, table, symbols, t, at, map, layer],
  );
  const canvas = useChartCanvas(painter, 'markerPane', OPEN_TO_MENU);
  useEffect(() => {
    layer.paintAgain = () => canvas.current?.show(painter);
  }, [layer, canvas, painter]);
  useEffect(() => {
    layer.entriesAt = (place) => {
      const point = canvas.current?.pointAt(map.latLngToLayerPoint(place));
      return point ? placesAt(point.x, point.y).map(entryOf) : [];
    };
  });
  useEffect(() => joinChart(map, layer), [map, layer]);
  useKeyboardStop<PlaceOrCluster<T>>(canvas, {
    marks: () => marks.current,
    nameOf: (of) => (isCluster(of) ? t(texts.closePlaces, { count: of.count }) : of.name || t(table.title)),
    choose,
  });
  usePointed<PlaceOrCluster<T>>(canvas, {
    find: (x, y) => at(x, y)[0] ?? null,
    tell: (of) => (isCluster(of) ? t(texts.closePlaces, { count: of.count }) : tell(of)),
    choose,
  });
  return drawings;
}
