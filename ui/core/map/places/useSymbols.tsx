import { type ReactNode, useEffect, useRef, useState } from 'react';
import { asyncEffect } from '../../asyncEffect';
import { INK } from '../canvas/chartText';
import { lastingCanvas } from '../canvas/lastingCanvas';
import { useLightChart } from '../useLightChart';
import { type PlaceKind, type PlaceKinds, UNKNOWN_COLOUR } from './place';

type Symbols = ReadonlyMap<string, CanvasImageSource>;

const LIGHT_CHART_FILL = '#2563eb';
const LIGHT_CHART_RIM = '#1d4ed8';

/**
 * Converts the React icons of places' kinds to images for a canvas. Render the returned `drawings`, which are hidden; the images
 * in `symbols` follow a moment later.
 */
export function useSymbols(kinds: PlaceKinds, sizePx: number): { symbols: Symbols; drawings: ReactNode } {
  const box = useRef<HTMLDivElement>(null);
  const onLight = useLightChart();
  const [symbols, setSymbols] = useState<Symbols>(new Map());
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const icons = [...(box.current?.children ?? [])] as HTMLElement[];
        const images = icons.map(async (icon): Promise<[string, CanvasImageSource]> => {
          const kind = icon.dataset.kind ?? '';
          return [kind, await paintSymbol(icon.querySelector('svg'), kinds[kind], sizePx, onLight)];
        });
        const newSymbols = new Map(await Promise.all(images));
        if (!signal.aborted) setSymbols(newSymbols);
      }),
    [kinds, sizePx, onLight],
  );

  const drawings = (
    <div ref={box} hidden>
      {Object.entries(kinds).map(
        ([kind, { icon: Icon }]) =>
          Icon && (
            <span key={kind} data-kind={kind}>
              <Icon />
            </span>
          ),
      )}
    </div>
  );
  return { symbols, drawings };
}

/** Paints an icon: a picture as it is, any other in white on a coloured disc. */
async function paintSymbol(
  svg: SVGElement | null,
  { colour = UNKNOWN_COLOUR, isPicture = false }: Partial<PlaceKind> = {},
  sizePx: number,
  onLight: boolean,
): Promise<CanvasImageSource> {
  const sizeInDots = Math.round(sizePx * devicePixelRatio);
  const context = lastingCanvas(sizeInDots, sizeInDots);
  if (!svg) return context.canvas;
  context.scale(sizeInDots / sizePx, sizeInDots / sizePx);
  if (!isPicture) paintDisc(context, sizePx, colour, onLight);
  const iconPx = isPicture ? sizePx : Math.round(sizePx / 2);
  const corner = (sizePx - iconPx) / 2;
  const icon = await imageOf(svg, iconPx, isPicture ? colour : '#ffffff');
  context.drawImage(icon, corner, corner, iconPx, iconPx);
  return context.canvas;
}

function paintDisc(
  context: OffscreenCanvasRenderingContext2D,
  sizePx: number,
  colour: string,
  onLight: boolean,
) {
  const centre = sizePx / 2;
  context.beginPath();
  context.arc(centre, centre, centre - 1.5, 0, 2 * Math.PI);
  // On a dark chart the tint is painted over a dark disc, so that the icon stands out on bright tiles too.
  for (const fill of onLight ? [LIGHT_CHART_FILL] : [`${INK}cc`, `${colour}33`]) {
    context.fillStyle = fill;
    context.fill();
  }
  context.lineWidth = 1.5;
  context.strokeStyle = onLight ? LIGHT_CHART_RIM : colour;
  context.stroke();
}

/** Renders an SVG element to an image, in the screen's resolution. */
async function imageOf(svg: SVGElement, sizePx: number, colour: string): Promise<HTMLImageElement> {
  const copy = svg.cloneNode(true) as SVGElement;
  const sizeInDots = String(Math.round(sizePx * devicePixelRatio));
  copy.setAttribute('width', sizeInDots);
  copy.setAttribute('height', sizeInDots);
  copy.style.color = colour;
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(copy))}`;
  await image.decode();
  return image;
}
