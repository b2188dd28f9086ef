import type { Map as LeafletMap } from 'leaflet';
import { useContext, useEffect, useMemo, useRef, useState } from 'react';
import { useMap } from 'react-leaflet';
import { useText } from '../../core/i18n/texts';
import { ChartGround, RedNight } from '../../core/map/useLightChart';
import { useWaterSection } from '../../core/map/waterPopup';
import { getMountedTile, getTile } from '../MbtilesChartStore';
import { useChartTiles } from '../useChartTiles';
import type { EncFeature } from './decodeEncTile';
import { EncFeatures } from './EncFeatures';
import { CHART_DRAWN, type EncChart, EncGridLayer, EncMarksLayer } from './EncGridLayer';
import styles from './enc.module.css';
import type { EncFeaturesAt } from './encFeaturesAt';
import { encClassName } from './encNames';
import { encPalette, RED_NIGHT } from './portrayal/palettes';
import type { CellOnMap } from './sharedCells';
import { enc } from './texts';
import { paletteModeFor, useEncChartDisplay } from './useEncChartDisplay';

interface EncChartLayerProps {
  chart: EncChart;
  /** True for a converted chart. It isn't in the library of charts, and its tiles always come from the host. */
  isMounted?: boolean;
  opacity?: number;
  zIndex: number;
  /** The cells of all charts on the map, if there are several. Where they overlap, only the finest that suits the zoom is drawn. */
  cells?: readonly CellOnMap[];
  /** With several charts, the z-index of this chart's marks, which is above the areas of all charts. */
  marksZIndex?: number;
}

const NO_CELLS: readonly CellOnMap[] = [];

/**
 * Draws a vector chart with the sailor's settings for colours and depths. A press on the water shows what the chart has there.
 */
export function EncChartLayer({
  chart,
  isMounted = false,
  opacity = 1,
  zIndex,
  cells = NO_CELLS,
  marksZIndex,
}: EncChartLayerProps) {
  const { id, name, minZoom, maxZoom } = chart;
  const bounds = chart.bounds?.join();
  const settings = useEncChartDisplay((s) => s.settings);
  const mode = paletteModeFor(settings, useContext(ChartGround));
  const isRedNight = useContext(RedNight);
  const layer = useMemo(() => {
    const [west = -180, south = -90, east = 180, north = 90] = bounds?.split(',').map(Number) ?? [];
    const drawOptions = { ...settings, palette: isRedNight ? RED_NIGHT : encPalette(mode) };
    return new EncGridLayer(
      { id, name, minZoom, maxZoom, bounds: [west, south, east, north] },
      drawOptions,
      isMounted ? getMountedTile : getTile,
      cells,
    );
  }, [id, name, minZoom, maxZoom, bounds, settings, mode, isRedNight, isMounted, cells]);
  useChartTiles(layer, opacity, zIndex);
  useFeaturesPopup(layer, name);
  return marksZIndex === undefined ? null : (
    <Marks areasLayer={layer} opacity={opacity} zIndex={marksZIndex} />
  );
}

interface MarksProps {
  areasLayer: EncGridLayer;
  opacity: number;
  zIndex: number;
}

function Marks({ areasLayer, opacity, zIndex }: MarksProps) {
  const layer = useMemo(() => new EncMarksLayer(areasLayer), [areasLayer]);
  useChartTiles(layer, opacity, zIndex);
  return null;
}

/** Returns the areas and lines at a position, without areas whose class another section of the popup already shows. */
const areasAndLines = ({ areas, lines }: EncFeaturesAt, shownClasses: ReadonlySet<string>) => [
  ...areas.filter(({ objectClass }) => !shownClasses.has(objectClass)),
  ...lines,
];

/** Adds the chart's features to the popup of a press on the water: marks at its top, areas and lines farther down. */
function useFeaturesPopup(layer: EncGridLayer, chartName: string) {
  const t = useText();
  const map = useMap();
  /** The layer that is drawn now. A changed setting replaces it, while an open popup may still wait for a tile. */
  const currentLayer = useRef(layer);
  useEffect(() => {
    currentLayer.current = layer;
  }, [layer]);
  const sectionOf = (features: readonly EncFeature[]) =>
    features.length === 0
      ? null
      : {
          title: features.map(({ objectClass }) => t(encClassName(objectClass))).join(', '),
          content: <EncFeatures features={features} />,
        };
  useWaterSection(10, (position) => sectionOf(layer.featuresAt(position)?.objects ?? []));
  useWaterSection(30, (position, shownClasses) => {
    const features = layer.featuresAt(position);
    if (features) return sectionOf(areasAndLines(features, shownClasses));
    const find = () => {
      const drawnFeatures = currentLayer.current.featuresAt(position);
      return drawnFeatures && [...drawnFeatures.objects, ...areasAndLines(drawnFeatures, shownClasses)];
    };
    return { title: chartName, content: <FeaturesOnceDrawn map={map} find={find} /> };
  });
}

/**
 * Popup section for a tile that is still being drawn: says so, then shows its features. The first result stays, so that later
 * zooming doesn't change the popup.
 */
function FeaturesOnceDrawn({ map, find }: { map: LeafletMap; find: () => readonly EncFeature[] | null }) {
  const t = useText();
  const [features, setFeatures] = useState<readonly EncFeature[] | null>(null);
  const firstFind = useRef(find);
  useEffect(() => {
    const update = () => setFeatures((previous) => previous ?? firstFind.current());
    update(); // the tile can have been drawn since the press
    map.on(CHART_DRAWN, update);
    return () => void map.off(CHART_DRAWN, update);
  }, [map]);
  if (features && features.length > 0) return <EncFeatures features={features} />;
  return <p className={styles.pending}>{t(features ? enc.nothingHere : enc.drawing)}</p>;
}
