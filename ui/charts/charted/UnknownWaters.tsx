import { useEffect, useMemo, useState } from 'react';
import { byShownAt } from '../../../common/cellOrder';
import type { TileAddress } from '../../../common/mbtiles';
import { useText } from '../../core/i18n/texts';
import { useChartCanvas } from '../../core/map/canvas/ChartCanvas';
import { type Frame, latInFrame, lngInFrame } from '../../core/map/canvas/mercator';
import { outlineOf, traceOutline, turnsInto } from '../../core/map/places/outline';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useOverlays } from '../../core/session/overlays';
import { drawHatch, HATCH_PX, type HatchLines } from '../hatch';
import { pathOf } from '../objects/mergeObjects';
import { known } from '../objects/texts';
import { useChartObjects } from '../objects/useChartObjects';
import { type Charts, cellOnBoard, chartedAt, isFineEnough, timesEnlarged } from './chartedAt';
import { showsObjects } from './showsObjects';
import { useCharts } from './useCharts';
import { NOTHING_SEEN, useSeenCharts } from './useSeenCharts';

/** Farther out, charts of single harbours are specks. */
const MIN_ZOOM = 8;

/** Where to look whether all of the view is known: the frame reaches a little beyond it. */
const LOOKS = [0.13, 0.25, 0.38, 0.5, 0.62, 0.75, 0.87];

const TILE_PX = 256;

/** The map's tiles in a frame, and where they stand there. */
function tilesIn({ zoom, left, top, width, height }: Frame) {
  const count = 2 ** zoom;
  const tiles: { tile: TileAddress; left: number; top: number }[] = [];
  for (let column = Math.floor(left / TILE_PX); column * TILE_PX < left + width; column++)
    for (let y = Math.max(0, Math.floor(top / TILE_PX)); y < count && y * TILE_PX < top + height; y++) {
      const tile = { z: zoom, x: ((column % count) + count) % count, y };
      tiles.push({ tile, left: column * TILE_PX - left, top: y * TILE_PX - top });
    }
  return tiles;
}

function look(charts: Charts, frame: Frame) {
  const found = LOOKS.flatMap((x) =>
    LOOKS.map((y) => {
      const place = { lat: latInFrame(frame, y * frame.height), lng: lngInFrame(frame, x * frame.width) };
      return chartedAt(charts, place, frame.zoom);
    }),
  );
  const largest = found.reduce((most, next) => ((next?.times ?? 0) > (most?.times ?? 0) ? next : most), null);
  return { isHatched: found.includes(null), largest };
}

let drawn: Record<HatchLines, HTMLCanvasElement> | undefined;
const hatches = () => {
  drawn ??= { slanting: drawHatch('slanting'), upright: drawHatch('upright') };
  return drawn;
};

/** Fills the context's path with lines, or with none, in place of what was there. */
function fillWith(lines: HatchLines | null, context: CanvasRenderingContext2D, { left, top }: Frame) {
  context.globalCompositeOperation = 'destination-out';
  context.fillStyle = '#000';
  context.fill('evenodd');
  context.globalCompositeOperation = 'source-over';
  const pattern = lines && context.createPattern(hatches()[lines], 'repeat');
  if (!pattern) return;
  pattern.setTransform(new DOMMatrix().translate(-left % HATCH_PX, -top % HATCH_PX));
  context.fillStyle = pattern;
  context.fill('evenodd');
}

/**
 * Hatches the waters of which no chart on the map tells anything, or only one that is far too coarse: they would read as
 * free of dangers.
 */
export function UnknownWaters() {
  const t = useText();
  const shown = useCharts('shown');
  const showsCells = useOverlays((s) => s.showENC);
  const asksForUnknown = useOverlays(showsObjects);
  const cellsOf = useChartObjects((s) => s.cellsOf);
  const isListed = useChartObjects((s) => s.objects.cells !== undefined);
  const isRead = useChartObjects((s) => s.unread.length === 0);
  const hasCells = cellsOf.size > 0 || !isRead;
  const [lookedUp, setLookedUp] = useState(0);

  // Marks, wrecks and bans are also drawn of hidden charts, and never too coarse: alone they keep their waters known.
  const charts = useMemo((): Charts => {
    if (showsCells) return shown;
    const cells = [...cellsOf].flatMap(([id, all]) => all.map((cell) => cellOnBoard(id, cell)));
    return { ...shown, cells: asksForUnknown ? cells : [] };
  }, [shown, showsCells, asksForUnknown, cellsOf]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: painted anew when more tiles were looked up
  const painter = useMemo(() => {
    const outlines = charts.cells.map(({ cell }) => ({
      ...cell,
      outlines: cell.coverage.flatMap((area) => outlineOf({ lat: 0, lng: 0, area: area.map(pathOf) }) ?? []),
    }));
    const paintTiles = (context: CanvasRenderingContext2D, frame: Frame) => {
      const tiles = tilesIn(frame).map(({ tile, ...place }) => {
        const times = charts.pictures.map((picture) => picture.timesAt(tile));
        const isDrawn = times.some((n) => n !== null);
        // A tile that isn't looked up yet isn't drawn yet either.
        const isFine = times.some((n) => n === undefined || (n && isFineEnough({ scale: null, times: n })));
        return { ...place, isDrawn, isFine };
      });
      return (areFine: boolean) => {
        context.beginPath();
        for (const { left, top, isDrawn, isFine } of tiles)
          if (isDrawn && isFine === areFine) context.rect(left, top, TILE_PX, TILE_PX);
        fillWith(areFine ? null : 'upright', context, frame);
      };
    };
    const paintCells = (context: CanvasRenderingContext2D, frame: Frame) => {
      const inOrder = byShownAt(frame.zoom);
      const lat = latInFrame(frame, frame.height / 2);
      for (const { scale, outlines: areas } of outlines.toSorted((a, b) => inOrder(b, a))) {
        const isFine = !showsCells || isFineEnough({ scale, times: timesEnlarged(scale, frame.zoom, lat) });
        for (const area of areas) {
          const turns = turnsInto(frame, area);
          if (turns.length === 0) continue;
          context.beginPath();
          for (const turn of turns) traceOutline(context, frame, area, turn);
          fillWith(isFine ? null : 'upright', context, frame);
        }
      }
    };
    return {
      paint(context: CanvasRenderingContext2D, frame: Frame) {
        if (frame.zoom < MIN_ZOOM) {
          useSeenCharts.setState(NOTHING_SEEN);
          return false;
        }
        const wanted = tilesIn(frame).map(({ tile }) => tile);
        const missing = charts.pictures
          .map((picture) => picture.lookUp(wanted))
          .filter((found) => found !== null);
        if (missing.length > 0) void Promise.all(missing).then(() => setLookedUp((count) => count + 1));
        else {
          const seen = look(charts, frame);
          const largest = showsCells || !seen.largest?.scale ? seen.largest : null;
          useSeenCharts.setState({ isHatched: seen.isHatched && asksForUnknown && hasCells, largest });
        }
        if (asksForUnknown && hasCells) {
          context.beginPath();
          context.rect(0, 0, frame.width, frame.height);
          fillWith('slanting', context, frame);
        }
        const paintPictures = paintTiles(context, frame);
        paintPictures(false);
        paintCells(context, frame);
        paintPictures(true);
        return true;
      },
    };
  }, [charts, showsCells, asksForUnknown, hasCells, lookedUp]);
  useChartCanvas(painter, 'overlayPane');
  useEffect(() => () => useSeenCharts.setState(NOTHING_SEEN), []);

  const isHatched = useSeenCharts((s) => s.isHatched);
  const state = useMemo((): AnswerState | null => {
    if (isListed && !hasCells && asksForUnknown) return { phase: 'nothing', reason: t(known.noCharts) };
    return isHatched ? { phase: 'nothing', reason: t(known.hatched) } : null;
  }, [isListed, hasCells, asksForUnknown, isHatched, t]);
  useReportState(state);
  return null;
}
