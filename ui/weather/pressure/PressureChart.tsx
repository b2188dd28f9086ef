import {
  divIcon,
  type LatLngBounds,
  type LayerGroup,
  type Map as LeafletMap,
  marker,
  polyline,
} from 'leaflet';
import { memo, useCallback, useMemo } from 'react';
import type { LatLng, LatLngPair } from '../../../common/sphere';
import { LETS_MENU_THROUGH } from '../../core/map/ChartMenu';
import { useRestingView } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useLightChart } from '../../core/map/useLightChart';
import type { WeatherGrid } from '../passage/weatherGrid';
import type { Moment } from '../view/moment';
import { detectFronts, type FrontType } from './fronts';
import type { IsobarStyle } from './isobarStyle';
import { type Isobar, isobarsOf } from './isobars';
import styles from './pressure.module.css';
import { detectPressureCenters } from './pressureCenters';
import { finerPressureGrid, pressureGridOf } from './pressureGrid';

interface PressureChartProps {
  weather: WeatherGrid;
  moment: Moment;
  /** The time to ask the weather for. */
  at: number;
  colourOf: (hPa: number, dark: boolean) => string;
  styleOf: (isobar: Isobar) => IsobarStyle;
  /** Whether highs and lows have their pressure below the letter. */
  hasNumbers?: boolean;
}

export const CENTRE_COLOURS = { L: ['#f87171', '#a8201a'], H: ['#60a5fa', '#1d4ed8'] } as const;
export const FRONTS: Record<FrontType, { glyph: string; colours: readonly [string, string] }> = {
  cold: { glyph: '▼', colours: ['#60a5fa', '#1d4ed8'] },
  warm: { glyph: '▲', colours: ['#f87171', '#a8201a'] },
  occluded: { glyph: '◆', colours: ['#c084fc', '#7e22ce'] },
};

const REST_MS = 200;
/** At Leaflet's own factor of 1 the lines have corners, well below it they show the pixels that it rounds to. */
const SMOOTH = 0.6;
/** What is lettered lies above all lines, and the highs and lows above the rest. */
const RANK = { number: 0, front: 1000, centre: 2000 };

/** Isobars with their highs, lows and fronts. */
export const PressureChart = memo((props: PressureChartProps) => {
  const { weather, moment, at, colourOf, styleOf, hasNumbers } = props;
  const { span } = moment;
  const found = useMemo(() => {
    const grid = pressureGridOf(weather, moment);
    if (!grid) return null;
    return {
      isobars: isobarsOf(finerPressureGrid(grid)),
      centres: detectPressureCenters(grid),
      // The mean of a day has no fronts: they travel hundreds of miles in it.
      fronts: (span === 'hour' && detectFronts(weather, at)) || [],
    };
  }, [weather, moment, span, at]);
  const isLight = useLightChart();
  const view = useRestingView(REST_MS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: numbers stand where the chart shows their isobar
  const draw = useCallback(
    (group: LayerGroup, map: LeafletMap) => {
      if (!found) return;
      const shade = isLight ? 1 : 0;
      const letter = (kind: keyof typeof RANK, at: LatLng | LatLngPair, html: string, colour: string) => {
        const halo = isLight ? '#ffffff' : '#0a1628';
        const icon = divIcon({
          className: LETS_MENU_THROUGH,
          iconSize: [0, 0],
          html: `<div class="${styles.mark} ${styles[kind]}" style="color:${colour};--halo:${halo};translate:-50% -50%;width:max-content">${html}</div>`,
        });
        marker(at, { icon, interactive: false, zIndexOffset: RANK[kind] }).addTo(group);
      };
      const inSight = map.getBounds();
      for (const isobar of found.isobars) {
        const color = colourOf(isobar.hPa, isLight);
        for (const line of isobar.lines)
          polyline(line, { color, ...styleOf(isobar), interactive: false, smoothFactor: SMOOTH }).addTo(
            group,
          );
        const place = isobar.isMajor && placeForNumber(isobar, inSight);
        if (place) letter('number', place, String(isobar.hPa), color);
      }
      // A chart between two isobars would look as if nothing were known.
      const isEmpty = !found.isobars.some(({ lines }) =>
        lines.flat().some((place) => inSight.contains(place)),
      );
      const { lat, lng } = inSight.getCenter();
      const hPa = isEmpty ? weather.getAmountAt('pressure', lat, lng, at) : null;
      if (hPa !== null) letter('number', [lat, lng], `${Math.round(hPa)}&nbsp;hPa`, colourOf(hPa, isLight));
      for (const { type, ...place } of found.fronts)
        letter('front', place, FRONTS[type].glyph, FRONTS[type].colours[shade]);
      for (const { type, pressure, ...place } of found.centres) {
        const number = hasNumbers ? `<small>${Math.round(pressure)}</small>` : '';
        letter('centre', place, type + number, CENTRE_COLOURS[type][shade]);
      }
    },
    [found, weather, at, isLight, colourOf, styleOf, hasNumbers, view],
  );
  useLayerGroup(draw);
  return null;
});

/** A ring of fewer points, around the letter of a low, has no room for a number. */
const LEAST_FOR_NUMBER = 16;

/** The middle of the longest piece in sight. */
function placeForNumber({ lines }: Isobar, inSight: LatLngBounds): LatLngPair | null {
  const seen = lines
    .filter((line) => line.length >= LEAST_FOR_NUMBER)
    .map((line) => line.filter((place) => inSight.contains(place)));
  const longest = seen.reduce<LatLngPair[]>((best, line) => (line.length > best.length ? line : best), []);
  return longest[Math.floor(longest.length / 2)] ?? null;
}
