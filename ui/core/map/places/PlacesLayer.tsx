import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import type { LatLng } from '../../../../common/sphere';
import { useText } from '../../i18n/texts';
import { ChartPopup } from '../ChartPopup';
import { useChartCanvas } from '../canvas/ChartCanvas';
import { type Mark, marksAt } from '../canvas/mark';
import { boxOfFrame, type Frame } from '../canvas/mercator';
import { usePointed } from '../canvas/usePointed';
import { escapeHtml } from '../markup';
import { map as texts } from '../texts';
import { useZoom } from '../useChartView';
import { useZoomNote } from '../useZoomNote';
import { PlaceCard } from './PlaceCard';
import { outlinesAt, paintClusters, paintMarks, paintOutlines } from './paintPlaces';
import { type Place, type PlaceTable, UNKNOWN_COLOUR } from './place';
import { type Cluster, indexPlaces, type PlacesInView } from './placeIndex';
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

/** Thousands of places on the chart, as marks, lines and areas, with one popup. */
export function PlacesLayer<T extends Place>(props: PlacesLayerProps<T>) {
  const { table, places, visible, addToRoute, children } = props;
  const { kinds, minZoom = 0, clusters = false } = table;
  const t = useText();
  const isTooFar = useZoom() < minZoom;
  const [isCut, setIsCut] = useState(false);
  useZoomNote(t(table.title), places.length > 0 && (isTooFar || isCut));

  const shown = useMemo(
    () => (visible ? places.filter(({ kind }) => visible.has(kind)) : places),
    [places, visible],
  );
  const index = useMemo(() => indexPlaces(shown, clusters), [shown, clusters]);
  const look = useCallback(
    (frame: Frame): PlacesInView<T> => {
      if (frame.zoom < minZoom) return { places: [], clusters: [], leftOut: 0 };
      return index.inView(boxOfFrame(frame), Math.floor(frame.zoom), table.atMost?.(frame.zoom) ?? MOST);
    },
    [index, table, minZoom],
  );

  const [open, setOpen] = useState<Opened<T> | null>(null);
  const close = useCallback(() => setOpen(null), []);
  // Answers that arrive meanwhile may bring the place anew, or leave it out.
  const newest = (place: T) => places.find(({ id }) => id === place.id) ?? place;

  const tell = (place: T) => {
    const { label, colour = UNKNOWN_COLOUR } = kinds[place.kind] ?? {};
    const kind = label ? t(label) : '';
    const name = `<b class="scaled" style="--scale: ${colour}">${escapeHtml(place.name || kind)}</b>`;
    const title = place.name && kind ? `${name} · ${escapeHtml(kind)}` : name;
    return [title, ...(table.facts?.(place, t) ?? []).map(escapeHtml)].join('<br>');
  };

  const drawn = { table, look, tell, onOpen: setOpen };
  return (
    <>
      {places.some(({ line, area }) => line ?? area) && <Outlines {...drawn} />}
      <Marks {...drawn} onCut={setIsCut} />
      {open && (
        <ChartPopup at={open.at} above={open.above} onClose={close}>
          <PlaceCard places={open.places.map(newest)} kinds={kinds} addToRoute={addToRoute}>
            {(place) => children(place, close)}
          </PlaceCard>
        </ChartPopup>
      )}
    </>
  );
}

/** The places that one press has met, and where. */
interface Opened<T> {
  places: readonly T[];
  at: LatLng;
  /** Half the height of their mark. */
  above: number;
}

interface DrawnProps<T extends Place> {
  table: PlaceTable<T>;
  look: (frame: Frame) => PlacesInView<T>;
  /** The tooltip's markup. */
  tell: (place: T) => string;
  onOpen: (opened: Opened<T>) => void;
}

/** Lines and areas lie with those of other layers, below all marks. */
function Outlines<T extends Place>({ table, look, tell, onOpen }: DrawnProps<T>) {
  const painter = useMemo(() => {
    let frame: Frame | null = null;
    let places: readonly T[] = [];
    const at = (x: number, y: number) => (frame ? outlinesAt(frame, places, x, y) : []);
    return {
      at,
      paint(context: CanvasRenderingContext2D, on: Frame) {
        frame = on;
        places = look(on).places;
        paintOutlines(context, on, places, table.kinds);
      },
      isHit: (x: number, y: number) => at(x, y).length > 0,
    };
  }, [look, table]);
  const canvas = useChartCanvas(painter, 'overlayPane');
  usePointed<T>(canvas, {
    find(x, y) {
      const [of] = painter.at(x, y);
      return of ? { of, x, y, radius: 4 } : null;
    },
    tell,
    choose: ({ x, y }, at) => onOpen({ at, above: 0, places: painter.at(x, y) }),
  });
  return null;
}

type PlaceOrCluster<T> = T | Cluster;
const isCluster = (of: object): of is Cluster => 'apartAtZoom' in of;

function Marks<T extends Place>(props: DrawnProps<T> & { onCut: (isCut: boolean) => void }) {
  const { table, look, tell, onOpen, onCut } = props;
  const t = useText();
  const map = useMap();
  const sizeOf = table.sizePx ?? (() => SIZE_PX);
  const { symbols, drawings } = useSymbols(table.kinds, sizeOf(useZoom()));

  const marks = useRef<readonly Mark<PlaceOrCluster<T>>[]>([]);
  const at = useCallback((x: number, y: number) => marksAt(marks.current, x, y), []);
  const choose = ({ of, x, y, radius }: Mark<PlaceOrCluster<T>>, place: LatLng) => {
    if (isCluster(of)) return void map.setView(place, of.apartAtZoom);
    const places = at(x, y).flatMap((mark) => (isCluster(mark.of) ? [] : [mark.of]));
    onOpen({ at: place, above: radius, places });
  };
  const painter = useMemo(() => {
    return {
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        const { places, clusters, leftOut } = look(frame);
        const crowds = paintClusters(context, frame, clusters);
        const label = table.label && ((place: T) => table.label?.(place, t) ?? null);
        const sizePx = table.sizePx?.(frame.zoom) ?? SIZE_PX;
        marks.current = [
          ...paintMarks(context, frame, places, { kinds: table.kinds, sizePx, symbols, label }),
          ...crowds,
        ];
        onCut(leftOut > 0);
      },
      isHit: (x: number, y: number) => at(x, y).length > 0,
    };
  }, [look, table, symbols, t, onCut, at]);
  const canvas = useChartCanvas(painter, 'markerPane');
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
