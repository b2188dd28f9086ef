import { cloneElement, type PointerEvent, type ReactElement, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import styles from './kit.module.css';
import { mantineColors } from './theme';

interface Handlers {
  onPointerEnter?: (event: PointerEvent<HTMLElement>) => void;
  onPointerLeave?: (event: PointerEvent<HTMLElement>) => void;
  onPointerDown?: (event: PointerEvent<HTMLElement>) => void;
}

interface TooltipProps {
  /** The first of several lines is the title. Without a text there is no tooltip. */
  content?: string | null;
  children: ReactElement;
  position?: 'top' | 'bottom';
  /** Milliseconds before it shows. */
  delay?: number;
}

/** Distance to the window's edge below which the box opens away from it. */
const EDGE_PX = 120;
const GAP_PX = 4;

export type TooltipSide = 'left' | 'center' | 'right';

export function tooltipSide(x: number, windowWidth = window.innerWidth): TooltipSide {
  if (x < EDGE_PX) return 'left';
  return x > windowWidth - EDGE_PX ? 'right' : 'center';
}

/** Centred boxes keep inside the window, however wide their text is. */
function shiftOf(x: number): string {
  const side = tooltipSide(x);
  if (side !== 'center') return side === 'left' ? '0' : '-100%';
  return `clamp(${GAP_PX - x}px, -50%, calc(${window.innerWidth - GAP_PX - x}px - 100%))`;
}

/** The window's frame, which wears the theme. The provider of the theme puts style elements before it. */
export function portalRoot(): Element {
  return document.querySelector('#root > div') ?? document.body;
}

export function Tooltip({ content, children, position = 'bottom', delay = 0 }: TooltipProps) {
  const [anchor, setAnchor] = useState<{ x: number; y: number } | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const own = children.props as Handlers;
  const handlers: Handlers = {
    onPointerEnter(event) {
      const { left, width, top, bottom } = event.currentTarget.getBoundingClientRect();
      const at = { x: left + width / 2, y: position === 'top' ? top - GAP_PX : bottom + GAP_PX };
      clearTimeout(timer.current);
      if (delay > 0) timer.current = setTimeout(() => setAnchor(at), delay);
      else setAnchor(at);
      own.onPointerEnter?.(event);
    },
    onPointerLeave(event) {
      clearTimeout(timer.current);
      setAnchor(null);
      own.onPointerLeave?.(event);
    },
    // It has said its word, and would lie on what the press opens.
    onPointerDown(event) {
      clearTimeout(timer.current);
      setAnchor(null);
      own.onPointerDown?.(event);
    },
  };
  return (
    <>
      {cloneElement(children, handlers)}
      {anchor &&
        content &&
        createPortal(
          <TooltipBox content={content} anchor={anchor} above={position === 'top'} />,
          portalRoot(),
        )}
    </>
  );
}

function TooltipBox({
  content,
  anchor,
  above,
}: {
  content: string;
  anchor: { x: number; y: number };
  above: boolean;
}) {
  const [title, ...details] = content.split('\n');
  const transform = `translate(${shiftOf(anchor.x)}, ${above ? '-100%' : '0'})`;
  return (
    <div
      role="tooltip"
      className={`${styles.tooltip} face`}
      style={{ ...mantineColors, left: anchor.x, top: anchor.y, transform }}
    >
      {details.length === 0 ? (
        title
      ) : (
        <>
          <div className={styles.tooltipTitle}>{title}</div>
          {details.map((line, i) => (
            <div key={i} className={styles.tooltipDetail}>
              {line}
            </div>
          ))}
        </>
      )}
    </div>
  );
}
