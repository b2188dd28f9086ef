import {
  divIcon,
  type LatLngBounds,
  type LayerGroup,
  type Map as LeafletMap,
  marker,
  polyline,
} from 'leaflet';
import { memo, useCallback, useMemo } from 'react';
import { maxBy } from '../../../common/maxBy';
import type { LatLng, LatLngPair } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { useRestingView } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useLightChart } from '../../core/map/useLightChart';
import type { WeatherGrid } from '../passage/weatherGrid';
import { detectFronts, type FrontType } from './fronts';
import type { IsobarStyle } from './isobarStyle';
import { type Isobar, isobarsOf } from './isobars';
import styles from './pressure.module.css';
import { detectPressureCenters } from './pressureCenters';
import { finerPressureGrid, pressureGridOf } from './pressureGrid';

interface PressureChartProps {
  weather: WeatherGrid;
  /** The time to read from `weather`. For a whole day its noon: in a mean over the day a moving low would be smeared. */
  timeMs: number;
  colourOf: (hPa: number, isOnLightChart: boolean) => string;
  styleOf: (isobar: Isobar) => IsobarStyle;
  /** Whether the pressure is written below the letters of highs and lows. */
  hasNumbers?: boolean;
}

/** Colours of highs and lows on a dark and on a light chart. */
export const CENTRE_COLOURS = { L: ['#f87171', '#a8201a'], H: ['#60a5fa', '#1d4ed8'] } as const;
/** Symbol of each front, with its colours on a dark and on a light chart. */
export const FRONTS: Record<FrontType, { glyph: string; colours: readonly [string, string] }> = {
  cold: { glyph: '▼', colours: ['#60a5fa', '#1d4ed8'] },
  warm: { glyph: '▲', colours: ['#f87171', '#a8201a'] },
  occluded: { glyph: '◆', colours: ['#c084fc', '#7e22ce'] },
};

const REST_MS = 200;
/** Leaflet's `smoothFactor`. At the default of 1 lines have corners, with much less they show the rounding to pixels. */
const SMOOTH = 0.6;
/** Stacking order of the letters, all above the lines. */
const RANK = { number: 0, front: 1000, centre: 2000 };

/** Draws isobars, highs, lows and fronts on the chart. */
export const PressureChart = memo((props: PressureChartProps) => {
  const { weather, timeMs, colourOf, styleOf, hasNumbers } = props;
  const features = useMemo(() => {
    const grid = pressureGridOf(weather, timeMs);
    if (!grid) return null;
    return {
      isobars: isobarsOf(finerPressureGrid(grid)),
      centres: detectPressureCenters(grid),
      fronts: detectFronts(weather, timeMs) ?? [],
    };
  }, [weather, timeMs]);
  const isLight = useLightChart();
  const view = useRestingView(REST_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a move of the chart the numbers are placed anew
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (!features) return;
      const shade = isLight ? 1 : 0;
      const addLetter = (
        kind: keyof typeof RANK,
        position: LatLng | LatLngPair,
        html: string,
        colour: string,
      ) => {
        const halo = isLight ? '#ffffff' : '#0a1628';
        const icon = divIcon({
          className: LETS_MENU_THROUGH,
          iconSize: [0, 0],
          html: `<div class="${styles.mark} ${styles[kind]}" style="color:${colour};--halo:${halo};translate:-50% -50%;width:max-content">${html}</div>`,
        });
        marker(position, { icon, interactive: false, zIndexOffset: RANK[kind] }).addTo(group);
      };
      const visibleBounds = map.getBounds();
      for (const isobar of features.isobars) {
        const color = colourOf(isobar.hPa, isLight);
        for (const line of isobar.lines)
          polyline(line, { color, ...styleOf(isobar), interactive: false, smoothFactor: SMOOTH }).addTo(
            group,
          );
        const place = isobar.isMajor && placeForNumber(isobar, visibleBounds);
        if (place) addLetter('number', place, String(isobar.hPa), color);
      }
      // If no isobar is visible the pressure is written in the middle, otherwise the chart would look empty.
      const isEmpty = !features.isobars.some(({ lines }) =>
        lines.flat().some((place) => visibleBounds.contains(place)),
      );
      const { lat, lng } = visibleBounds.getCenter();
      const hPa = isEmpty ? weather.getAmountAt('pressure', lat, lng, timeMs) : null;
      if (hPa !== null)
        addLetter('number', [lat, lng], `${Math.round(hPa)}&nbsp;hPa`, colourOf(hPa, isLight));
      for (const { type, ...place } of features.fronts)
        addLetter('front', place, FRONTS[type].glyph, FRONTS[type].colours[shade]);
      for (const { type, pressure, ...place } of features.centres) {
        const number = hasNumbers ? `<small>${Math.round(pressure)}</small>` : '';
        addLetter('centre', place, type + number, CENTRE_COLOURS[type][shade]);
      }
    },
    [features, weather, timeMs, isLight, colourOf, styleOf, hasNumbers, view],
  );
  useLayerGroup(draw);
  return null;
});

/** Lines with fewer points get no number: a small ring around the letter of a low has no room for it. */
const MIN_POINTS_FOR_NUMBER = 16;

/** Position of an isobar's number: the middle of its longest visible piece. Null if only short lines are visible. */
function placeForNumber({ lines }: Isobar, visibleBounds: LatLngBounds): LatLngPair | null {
  const visibleLines = lines
    .filter((line) => line.length >= MIN_POINTS_FOR_NUMBER)
    .map((line) => line.filter((place) => visibleBounds.contains(place)));
  const longest = maxBy(visibleLines, ({ length }) => length) ?? [];
  return longest[Math.floor(longest.length / 2)] ?? null;
}
