import 'leaflet/dist/leaflet.css';
import './map.css';
import type { Map as LeafletMap } from 'leaflet';
import { type ReactNode, useContext, useEffect, useState } from 'react';
import { AttributionControl, MapContainer, useMap, useMapEvents } from 'react-leaflet';
import type { Box, LatLng } from '../../../common/sphere';
import { useWhenCleared } from '../kit/clearChart';
import { boxBetween } from './areaBox';
import { BaseLayer } from './BaseLayer';
import { baseMapFor, CLOSEST_ZOOM, type MapStyle } from './baseMaps';
import { ChartMenu, type ChartMenuEntry } from './ChartMenu';
import { RedrawLostTiles } from './canvas/lostCanvases';
import { setHighContrastMap, setRedNight } from './colourScales';
import { FlyToPulse } from './FlyToPulse';
import type { FlyToTarget } from './flyToTarget';
import { GeocodeHoverTooltip } from './GeocodeHoverTooltip';
import { isolateHandlers } from './isolateHandlers';
import { drawLegibly, LegiblePaths } from './LegiblePaths';
import { fillEdges, panAtOnce, showTilesAtOnce, zoomAtOnce } from './moveAtOnce';
import { PressMiddle } from './PressMiddle';
import { retryTiles } from './retryTiles';
import { TooltipsInside } from './TooltipsInside';
import { ChartGround, LightChart, RedNight } from './useLightChart';
import { WaterPopup } from './waterPopup';
import { ZoomControl } from './ZoomControl';

// Patches of Leaflet, for all charts.
isolateHandlers();
drawLegibly();
zoomAtOnce();
panAtOnce();
showTilesAtOnce();
fillEdges();
retryTiles();

interface MapViewProps {
  initialCenter?: LatLng;
  initialZoom?: number;
  mapStyle: MapStyle;
  shomKey: string;
  flyToTarget?: FlyToTarget | null;
  /** Called when the chart has moved, and once at the start. */
  onPlaceChange?: (center: LatLng, zoom: number, view: Box) => void;
  /** Can return a clean-up for when the map is removed. */
  onMapReady?: (map: LeafletMap) => undefined | (() => void);
  /** Entries of the context menu; without any there is no menu. */
  menu: readonly ChartMenuEntry[];
  /** The chart measures its size again when this changes. */
  sidebarOpen?: boolean;
  /** The layers, in drawing order. */
  children?: ReactNode;
}

/** The chart can't be dragged beyond the poles, but round the world without end. */
const WORLD: [[number, number], [number, number]] = [
  [-90, Number.NEGATIVE_INFINITY],
  [90, Number.POSITIVE_INFINITY],
];

/** Scroll distance of one notch of a mouse wheel, which changes the zoom by one level. */
const WHEEL_PX = 120;

/** The chart: a Leaflet map with its base map and controls. Whatever else is drawn on it is a layer in `children`. */
export function MapView(props: MapViewProps) {
  const { initialCenter = { lat: 20, lng: 0 }, initialZoom = 3 } = props;
  const isNight = useContext(RedNight);
  const isLight = !isNight && baseMapFor(props.mapStyle).light;
  setHighContrastMap(isLight); // during rendering, so that the layers get the right colours
  setRedNight(isNight);
  return (
    <MapContainer
      className="chart"
      center={initialCenter}
      zoom={initialZoom}
      minZoom={2}
      maxZoom={CLOSEST_ZOOM}
      zoomControl={false}
      wheelPxPerZoomLevel={WHEEL_PX}
      maxBounds={WORLD}
      maxBoundsViscosity={0.5}
      worldCopyJump
      attributionControl={false}
    >
      <BaseLayer style={props.mapStyle} shomKey={props.shomKey} isNight={isNight} />
      <MapClickBroadcaster />
      <PopupsGiveWay />
      <WaterPopup />
      <PressMiddle />
      {props.menu.length > 0 && <ChartMenu entries={props.menu} />}
      <FlyToPulse target={props.flyToTarget ?? null} />
      <RedrawLostTiles />
      <MapCenterWatcher onChange={props.onPlaceChange} />
      <MapSizeRefresher trigger={props.sidebarOpen} />
      {props.onMapReady && <MapReadyBinder onReady={props.onMapReady} />}
      <AttributionControl prefix="" />
      <ZoomControl />
      <GeocodeHoverTooltip />
      <TooltipsInside />
      <LightChart value={isLight}>
        <LegiblePaths />
        <ChartGround value={props.mapStyle}>{props.children}</ChartGround>
      </LightChart>
    </MapContainer>
  );
}

/** Dispatches an event on the window for each click on the chart. */
function MapClickBroadcaster() {
  useMapEvents({
    click({ latlng }) {
      const detail = { lat: latlng.lat, lng: latlng.lng };
      window.dispatchEvent(new CustomEvent('map-click-latlng', { detail }));
    },
  });
  return null;
}

/** Closes Leaflet's popup when the chart is cleared for something urgent. */
function PopupsGiveWay() {
  const map = useMap();
  useWhenCleared(() => map.closePopup());
  return null;
}

function MapCenterWatcher({ onChange }: { onChange: MapViewProps['onPlaceChange'] }) {
  const map = useMap();
  useEffect(() => {
    const report = () => {
      const bounds = map.getBounds();
      onChange?.(map.getCenter(), map.getZoom(), boxBetween(bounds.getSouthWest(), bounds.getNorthEast()));
    };
    report();
    map.on('moveend', report);
    return () => {
      map.off('moveend', report);
    };
  }, [map, onChange]);
  return null;
}

function MapReadyBinder({ onReady }: { onReady: (map: LeafletMap) => undefined | (() => void) }) {
  const map = useMap();
  useEffect(() => onReady(map), [map, onReady]);
  return null;
}

/** Makes Leaflet measure its container again when the container was resized or `trigger` has changed. */
function MapSizeRefresher({ trigger }: { trigger: unknown }) {
  const map = useMap();
  const [size, setSize] = useState('');
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSize(`${entry.contentRect.width}x${entry.contentRect.height}`);
    });
    observer.observe(map.getContainer());
    return () => observer.disconnect();
  }, [map]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of either means a new size
  useEffect(() => {
    const timer = setTimeout(() => map.invalidateSize(), 100);
    return () => clearTimeout(timer);
  }, [map, trigger, size]);
  return null;
}
