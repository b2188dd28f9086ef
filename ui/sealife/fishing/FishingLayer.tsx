/*
 * Draws fishing scores on the Leaflet chart and adds a section to the popup of a click on water. A
 * zone in the `useFishing` store starts a scan, and the cells in that store are drawn as coloured
 * rectangles. A click on a cell shows the conditions already gathered, while a click without a
 * zone gathers them for that position. Longitudes are folded for land tests and texts, but boxes
 * are moved near the chart's centre for drawing.
 */
import { type LayerGroup, rectangle } from 'leaflet';
import { useCallback, useEffect } from 'react';
import { isLand } from '../../../common/land/landTest';
import { type Box, foldLongitude } from '../../../common/sphere';
import { asyncEffect } from '../../core/asyncEffect';
import { formatLatLng } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { AreaSelectLayer } from '../../core/map/AreaSelectLayer';
import { boxNear } from '../../core/map/areaBox';
import { useCentreLongitude } from '../../core/map/useChartView';
import { useLayerGroup } from '../../core/map/useLayerGroup';
import { useWaterSection } from '../../core/map/waterPopup';
import { useLandReady } from '../../geo/land/useLandReady';
import { fishingLayer } from '../texts';
import { FishingHere, FishingInZone } from './FishingHere';
import { type FishingEnvironment, scoreAllSpecies } from './fishingModel';
import { fishing as texts } from './fishingTexts';
import { percentText, scoreLook } from './scoreLook';
import { cellAt, endDrawing, scanFishingGrid, setZone, useFishing } from './useFishing';

/**
 * Without `interactive`, the outline takes no mouse events, so the cells under it keep their
 * tooltips.
 */
const OUTLINE = { color: '#22d3ee', weight: 2, dashArray: '6 4', fillOpacity: 0.05, interactive: false };
/** For cells whose best score is below `MIN_SCORE`. */
const GREY = { colour: '#475569', fillOpacity: 0.1 };
const MIN_SCORE = 0.15;

/** How a cell is drawn, by the species with the best score, and the first lines of its tooltip. */
function cellLook(environment: FishingEnvironment, filter: readonly string[], t: TextLookup) {
  // The first entry is taken as the best, so this relies on the order that `scoreAllSpecies`
  // returns. Without any entry or score, 0 applies and the cell is grey.
  const [best] = scoreAllSpecies(environment, filter);
  const score = best?.score ?? 0;
  const look = scoreLook(score);
  const isUnknown = environment.sstC === null;
  /** It isn't known whether the best species lives here. */
  const isDoubtful = !isUnknown && best?.isRecorded === null;
  // A score of 0.5 gives an opacity of 0.35 + 0.4 × 0.5 = 0.55, and a score of 1 gives 0.75.
  // Exactly 0.15 is still grey.
  const { colour, fillOpacity } =
    score > MIN_SCORE ? { colour: look.colour, fillOpacity: 0.35 + 0.4 * score } : GREY;
  // Without a temperature the cell has no fill at all. A doubtful one keeps its colour but is as
  // faint as a grey cell. Both get a dashed edge, which sets them apart from a cell that is known
  // to score low.
  const style = {
    color: colour,
    weight: 1,
    opacity: 0.5,
    fillColor: colour,
    fillOpacity: isUnknown ? 0 : isDoubtful ? GREY.fillOpacity : fillOpacity,
    ...((isUnknown || isDoubtful) && { dashArray: '2 6' }),
  };
  // The doubtful case comes first, so that such a score never reads as a plain rating. The result
  // is HTML, which Leaflet renders in the tooltip.
  const headline = isDoubtful
    ? `${t(texts.ifHere, { score: percentText(score) })}<br>${t(best.species.label)}`
    : best && best.score !== null
      ? `<b class="scaled" style="--scale: ${look.colour}">${percentText(score)} — ${t(look.label)}</b><br>${t(best.species.label)}`
      : t(isUnknown ? texts.noTemperature : texts.noScore);
  return { style, headline };
}

/** Map layer: today's fishing scores, at a clicked position or for each cell of a zone. */
export function FishingLayer() {
  const t = useText();
  const language = useContentLanguage();
  const isLandKnown = useLandReady();
  const centreLng = useCentreLongitude();
  const { zone, isDrawing, cells, filter } = useFishing();
  // `isDrawing` lives in the store and would outlast this component, so drawing ends when the
  // layer is removed.
  useEffect(() => endDrawing, []);
  useEffect(() => {
    if (!zone || !isLandKnown) return;
    return asyncEffect((signal) => scanFishingGrid(zone, signal));
  }, [zone, isLandKnown]);

  // 47 is the place of the section in the popup, below the tides.
  useWaterSection(47, (clicked) => {
    // The chart can be moved past 180°: a click at 190° becomes -170° here.
    const position = { lat: clicked.lat, lng: foldLongitude(clicked.lng) };
    if (isLandKnown && isLand(position.lat, position.lng)) return null;
    const title = t(fishingLayer.layer);
    const cell = cellAt(position);
    if (cell) {
      const centre = { lat: cell.centre.lat, lng: foldLongitude(cell.centre.lng) };
      return {
        title,
        content: <FishingInZone position={centre} decimals={3} environment={cell.environment} />,
      };
    }
    // While a zone is set, a click that hits no cell gets no section, even outside the zone, so it
    // starts no requests beside the scan.
    return zone ? null : { title, content: <FishingHere position={position} /> };
  });

  const draw = useCallback(
    (group: LayerGroup) => {
      // Leaflet takes corners as latitude, then longitude. `boxNear` picks the turn of the globe
      // that is closest to the chart's centre, which is why `centreLng` is among the dependencies
      // of `draw`.
      const cornersOf = (box: Box): [number, number][] => {
        const { south, west, north, east } = boxNear(box, centreLng);
        return [
          [south, west],
          [north, east],
        ];
      };
      for (const cell of cells) {
        const { centre, environment } = cell;
        const place = formatLatLng(centre.lat, foldLongitude(centre.lng), 3);
        const { style, headline } = cellLook(environment, filter, t);
        rectangle(cornersOf(cell.box), style)
          .bindTooltip(`${headline}<br>${place} · ${dayText(environment.gatheredMs, language)}`, {
            sticky: true,
          })
          .addTo(group);
      }
      // Added last, so that the outline lies above the cells.
      if (zone) rectangle(cornersOf(zone), OUTLINE).addTo(group);
    },
    [cells, filter, zone, t, language, centreLng],
  );
  useLayerGroup(draw);
  return (
    <AreaSelectLayer
      tool="fishing zone"
      smallestDeg={0.1}
      active={isDrawing}
      bounds={zone}
      onBoundsChange={setZone}
      onDrawEnd={endDrawing}
      interactive={false}
    />
  );
}
