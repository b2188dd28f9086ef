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
import { useZoom } from '../useChartView';
import { useZoomNote } from '../useZoomNote';
import { rulesAt, useWaterSection, type WaterSection, WaterSections, waterSectionsAt } from '../waterPopup';
import { PlaceCard } from './PlaceCard';
import { outlinesAt, paintClusters, paintMarks, paintOutlines, writeLabels } from './paintPlaces';
import { type Place, type PlaceTable, UNKNOWN_COLOUR } from './place';
import { type Cluster, indexPlaces, type PlacesInView } from './placeIndex';
import { entriesInOtherLayers, type PlaceEntry, writeAmongOthers } from './sharedChart';
import { useKeyboardStop } from './useKeyboardStop';
import { useSharedLayer } from './useSharedLayer';
import { useSymbols } from './useSymbols';

interface PlacesLayerProps<T extends Place> {
  table: PlaceTable<T>;
  /** Memoise it: a new list is indexed and redrawn. */
  places: readonly T[];
  /** The kinds to show; all if absent. */
  visible?: ReadonlySet<string>;
  addToRoute?: (place: T) => void;
  /** Content of the popup below the name. */
  children: (place: T, close: () => void) => ReactNode;
}

/** Maximum number of places drawn at once, unless the table's `atMost` sets another. */
const MAX_PLACES = 2000;
/** Default size of the marks. */
const SIZE_PX = 30;
/** A right-click on a place opens the chart's menu, so that a waypoint can be set right beside a quay. */
const CANVAS_OPTIONS = { className: LETS_MENU_THROUGH };

/** Draws thousands of places on the chart, as marks, lines and areas, with tooltips and a popup. */
export function PlacesLayer<T extends Place>(props: PlacesLayerProps<T>) {
  const { table, places, visible, addToRoute, children } = props;
  const { kinds } = table;
  const t = useText();
  const { outlined, marked } = useMemo(() => {
    const visiblePlaces = visible ? places.filter(({ kind }) => visible.has(kind)) : places;
    const hasOutline = ({ line, area, shape }: T) => (line ?? area ?? shape) !== undefined;
    return {
      outlined: visiblePlaces.filter(hasOutline),
      marked: visiblePlaces.filter((place) => {
        const { icon, iconOnlyAtPoints = false } = kinds[place.kind] ?? {};
        return !hasOutline(place) || (icon && !iconOnlyAtPoints);
      }),
    };
  }, [places, visible, kinds]);

  const [opened, setOpened] = useState<OpenedPlaces<T> | null>(null);
  const close = useCallback(() => setOpened(null), []);
  const entryOf = (openedPlace: T): PlaceEntry => {
    // While the popup is open, the list can be replaced, with a newer record of the place or without it.
    const place = places.find(({ id }) => id === openedPlace.id) ?? openedPlace;
    const { id, name, kind, isDanger } = place;
    return {
      id,
      name,
      kind: kinds[kind],
      addToRoute: addToRoute && !isDanger ? () => addToRoute(place) : undefined,
      about: (closePopup) => children(place, closePopup),
    };
  };

  const tooltipHtml = (place: T) => {
    const { label, colour = UNKNOWN_COLOUR } = kinds[place.kind] ?? {};
    const kind = label ? t(label) : '';
    const name = `<b class="scaled" style="--scale: ${colour}">${escapeHtml(place.name || kind)}</b>`;
    const title = place.name && kind ? `${name} · ${escapeHtml(kind)}` : name;
    return [title, ...(table.facts?.(place, t) ?? []).map(escapeHtml)].join('<br>');
  };

  const common = { table, tooltipHtml, entryOf, onOpen: setOpened };
  const name = opened?.places[0]?.name || t(table.title);
  return (
    <>
      {outlined.length > 0 && <Outlines {...common} places={outlined} />}
      <Marks {...common} places={marked} />
      {opened && (
        <ChartPopup
          position={opened.position}
          markHalfHeightPx={opened.markHalfHeightPx}
          title={name}
          onClose={close}
        >
          <PlaceCard
            key={`${opened.position.lat} ${opened.position.lng}`}
            places={[...opened.places.map(entryOf), ...(opened.others ?? [])]}
            onClose={close}
          />
          <WaterSections sections={opened.water ?? []} />
        </ChartPopup>
      )}
    </>
  );
}

/** What the popup shows after a click. */
interface OpenedPlaces<T> {
  /** This layer's places at the point that was clicked. */
  places: readonly T[];
  /** Places of other layers there. */
  others?: readonly PlaceEntry[];
  position: LatLng;
  /** Half the height of the mark. */
  markHalfHeightPx: number;
  /** Sections of other layers for the water there. */
  water?: readonly WaterSection[];
}

interface DrawnProps<T extends Place> {
  table: PlaceTable<T>;
  places: readonly T[];
  /** The tooltip, as HTML. */
  tooltipHtml: (place: T) => string;
  /** The place as the popup shows it. */
  entryOf: (place: T) => PlaceEntry;
  onOpen: (opened: OpenedPlaces<T>) => void;
}

/** Indexes places and finds those in a frame. Shows the hint "Zoom in to see all" if some are left out. */
function useInView<T extends Place>(
  { title, minZoom = 0, atMost, clusters = false }: PlaceTable<T>,
  places: readonly T[],
) {
  const t = useText();
  const [isIncomplete, setIsIncomplete] = useState(false);
  useZoomNote(t(title), isIncomplete);
  const index = useMemo(() => indexPlaces(places, clusters), [places, clusters]);
  const ownPlaces = useMemo(() => places.filter(({ isOwn }) => isOwn), [places]);
  const ownIndex = useMemo(() => indexPlaces(ownPlaces, false), [ownPlaces]);
  const inView = useCallback(
    (frame: Frame): PlacesInView<T> => {
      const isFar = frame.zoom < minZoom; // only the sailor's own places are drawn
      const maxCount = atMost?.(frame.zoom) ?? MAX_PLACES;
      const usedIndex = isFar ? ownIndex : index;
      const visiblePlaces = usedIndex.inView(boxOfFrame(frame), Math.floor(frame.zoom), maxCount);
      setIsIncomplete((isFar ? places.length - ownPlaces.length : visiblePlaces.leftOut) > 0);
      return visiblePlaces;
    },
    [index, places, ownPlaces, ownIndex, minZoom, atMost],
  );
  return { inView, apartAtZoom: index.apartAtZoom };
}

/** Draws the lines and areas of places, on a canvas below the marks of all layers. */
function Outlines<T extends Place>({ table, places, tooltipHtml, entryOf, onOpen }: DrawnProps<T>) {
  const t = useText();
  const map = useMap();
  const { inView } = useInView(table, places);
  const painter = useMemo(() => {
    let paintedFrame: Frame | null = null;
    let paintedPlaces: readonly T[] = [];
    const { overlapOrder = () => 0 } = table;
    const placesAt = (x: number, y: number) =>
      paintedFrame
        ? outlinesAt(paintedFrame, paintedPlaces, x, y).sort((a, b) => overlapOrder(a) - overlapOrder(b))
        : [];
    return {
      placesAt,
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        paintedFrame = frame;
        paintedPlaces = inView(frame).places;
        paintOutlines(context, frame, paintedPlaces, table.kinds);
        return paintedPlaces.length > 0;
      },
      isHit: (x: number, y: number) => placesAt(x, y).length > 0,
    };
  }, [inView, table]);
  const canvas = useChartCanvas(painter, 'overlayPane', CANVAS_OPTIONS);
  const waterSource = useWaterSection(15, (position, mentioned) => {
    const point = canvas.current?.pointAt(map.latLngToLayerPoint(position));
    const placesHere = point ? painter.placesAt(point.x, point.y) : [];
    if (placesHere.length === 0) return null;
    for (const { id } of placesHere) mentioned.add(id);
    const content = <PlaceCard places={placesHere.map(entryOf)} onClose={() => map.closePopup()} />;
    return { title: t(table.title), content };
  });
  usePointed<T>(canvas, {
    find(x, y) {
      const [item] = painter.placesAt(x, y);
      return item ? { item, x, y, radius: 4 } : null;
    },
    tooltipHtml,
    choose({ x, y }, position) {
      const placesHere = painter.placesAt(x, y);
      const water = waterSectionsAt(map, position, new Set(placesHere.map(({ id }) => id)), waterSource);
      onOpen({ position, markHalfHeightPx: 0, places: placesHere, water });
    },
  });
  return null;
}

type PlaceOrCluster<T> = T | Cluster;
const isCluster = (item: object): item is Cluster => 'clusterId' in item;

/** Draws the marks, clusters and labels of places, and makes them usable with pointer and keyboard. */
function Marks<T extends Place>({ table, places, tooltipHtml, entryOf, onOpen }: DrawnProps<T>) {
  const { inView, apartAtZoom } = useInView(table, places);
  const t = useText();
  const map = useMap();
  const sizeOf = table.sizePx ?? (() => SIZE_PX);
  const { symbols, drawings } = useSymbols(table.kinds, sizeOf(useZoom()));

  /** The marks of the last painting, for hit tests. */
  const marks = useRef<readonly Mark<PlaceOrCluster<T>>[]>([]);
  const paintedMarksAt = useCallback((x: number, y: number) => marksAt(marks.current, x, y), []);
  const placesAt = (x: number, y: number) =>
    paintedMarksAt(x, y).flatMap(({ item }) => (isCluster(item) ? [] : [item]));
  const layer = useSharedLayer('place');
  const choose = ({ item, x, y, radius }: Mark<PlaceOrCluster<T>>, position: LatLng) => {
    if (isCluster(item)) {
      map.setView(position, apartAtZoom(item));
      return;
    }
    const others = entriesInOtherLayers(map, layer, position);
    const placesHere = placesAt(x, y);
    const water = table.showsRules ? rulesAt(map, position, new Set(placesHere.map(({ id }) => id))) : [];
    onOpen({ position, markHalfHeightPx: radius, places: placesHere, others, water });
  };
  const painter = useMemo(
    () => ({
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const visible = inView(frame);
        const clusterMarks = paintClusters(context, frame, visible.clusters);
        const sizePx = table.sizePx?.(frame.zoom) ?? SIZE_PX;
        const look = { kinds: table.kinds, sizePx, symbols };
        const placeMarks = paintMarks(context, frame, visible.places, look);
        marks.current = [...placeMarks, ...clusterMarks];
        const label = (place: T) => table.label?.(place, t) ?? null;
        writeAmongOthers(map, layer, frame, marks.current, (room) =>
          writeLabels(context, room, placeMarks, label),
        );
        return marks.current.length > 0;
      },
      isHit: (x: number, y: number) => paintedMarksAt(x, y).length > 0,
    }),
    [inView, table, symbols, t, paintedMarksAt, map, layer],
  );
  const canvas = useChartCanvas(painter, 'markerPane', CANVAS_OPTIONS);
  useEffect(() => {
    layer.paintAgain = () => canvas.current?.show(painter);
  }, [layer, canvas, painter]);
  useEffect(() => {
    layer.entriesAt = (position) => {
      const point = canvas.current?.pointAt(map.latLngToLayerPoint(position));
      return point ? placesAt(point.x, point.y).map(entryOf) : [];
    };
  });
  useKeyboardStop<PlaceOrCluster<T>>(canvas, {
    marks: () => marks.current,
    nameOf: (item) =>
      isCluster(item) ? t(texts.closePlaces, { count: item.count }) : item.name || t(table.title),
    choose,
  });
  usePointed<PlaceOrCluster<T>>(canvas, {
    find: (x, y) => paintedMarksAt(x, y)[0] ?? null,
    tooltipHtml: (item) =>
      isCluster(item) ? t(texts.closePlaces, { count: item.count }) : tooltipHtml(item),
    choose,
  });
  return drawings;
}
