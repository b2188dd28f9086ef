import {
  cloneElement,
  type FocusEvent,
  type MouseEvent,
  type PointerEvent,
  type ReactElement,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { drawnElements } from './drawnElements';
import styles from './kit.module.css';
import { mantineColors } from './theme';
import { tooltipPlace } from './tooltipPlace';

interface Handlers {
  onPointerEnter?: (event: PointerEvent<HTMLElement>) => void;
  onPointerLeave?: (event: PointerEvent<HTMLElement>) => void;
  onPointerDown?: (event: PointerEvent<HTMLElement>) => void;
  onClick?: (event: MouseEvent<HTMLElement>) => void;
  onContextMenu?: (event: MouseEvent<HTMLElement>) => void;
  onFocus?: (event: FocusEvent<HTMLElement>) => void;
  onBlur?: (event: FocusEvent<HTMLElement>) => void;
}

interface TooltipProps {
  /** The first of several lines is the title. Without a text there is no tooltip. */
  content?: string | null;
  children: ReactElement;
  /** Where it stands unless it would lie over other controls there. */
  position?: 'top' | 'bottom';
  /** Milliseconds before it shows under a mouse. */
  delay?: number;
}

/** From then on a finger is held: letting it go presses nothing. */
const HELD_MS = 500;

const CONTROLS = 'button, a[href], input, select, textarea, label, summary, [role=tab], [tabindex="0"]';

/** The window's frame, which wears the theme. The provider of the theme puts style elements before it. */
export function portalRoot(): Element {
  return document.querySelector('#root > div') ?? document.body;
}

/**
 * Opens under a mouse, for a held finger, for the keyboard's focus, and on a tap where that presses nothing. Whatever is
 * pressed next closes it.
 */
export function Tooltip({ content, children, position = 'bottom', delay = 0 }: TooltipProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const isOpen = anchor !== null;
  useEffect(() => {
    if (!isOpen) return;
    const close = () => setAnchor(null);
    window.addEventListener('pointerdown', close, true);
    window.addEventListener('keydown', close, true);
    window.addEventListener('scroll', close, true);
    return () => {
      window.removeEventListener('pointerdown', close, true);
      window.removeEventListener('keydown', close, true);
      window.removeEventListener('scroll', close, true);
    };
  }, [isOpen]);

  const openAfter = (element: HTMLElement, ms: number) => {
    clearTimeout(timer.current);
    if (ms > 0) timer.current = setTimeout(setAnchor, ms, element);
    else setAnchor(element);
  };
  const close = () => {
    clearTimeout(timer.current);
    setAnchor(null);
  };
  const touchedAt = useRef<number | null>(null);
  const wasHeld = ({ timeStamp }: MouseEvent) =>
    Boolean(content) && touchedAt.current !== null && timeStamp - touchedAt.current >= HELD_MS;

  const own = children.props as Handlers;
  const handlers: Handlers = {
    onPointerEnter(event) {
      if (event.pointerType !== 'touch') openAfter(event.currentTarget, delay);
      own.onPointerEnter?.(event);
    },
    onPointerLeave(event) {
      // A finger leaves with every touch: what it has opened stays to be read.
      if (event.pointerType === 'touch') clearTimeout(timer.current);
      else close();
      own.onPointerLeave?.(event);
    },
    onPointerDown(event) {
      close(); // it has said its word, and would lie on what the press opens
      const isFinger = event.pointerType === 'touch';
      touchedAt.current = isFinger ? event.timeStamp : null;
      if (isFinger) openAfter(event.currentTarget, HELD_MS);
      own.onPointerDown?.(event);
    },
    onClick(event) {
      const isVital = event.currentTarget.closest('[data-vital]') !== null; // what saves lives is never swallowed
      if (event.detail > 0 && wasHeld(event) && !isVital) return event.preventDefault();
      const isFinger = (event.nativeEvent as globalThis.PointerEvent).pointerType === 'touch';
      if (isFinger && !(event.target as Element).closest(CONTROLS)) openAfter(event.currentTarget, 0);
      own.onClick?.(event);
    },
    onContextMenu(event) {
      if (wasHeld(event)) event.preventDefault(); // the browser's own menu would lie over it
      own.onContextMenu?.(event);
    },
    onFocus(event) {
      if (event.target.matches(':focus-visible')) openAfter(event.currentTarget, 0);
      own.onFocus?.(event);
    },
    onBlur(event) {
      close();
      own.onBlur?.(event);
    },
  };
  return (
    <>
      {cloneElement(children, handlers)}
      {anchor &&
        content &&
        createPortal(<TooltipBox content={content} anchor={anchor} position={position} />, portalRoot())}
    </>
  );
}

interface TooltipBoxProps extends Required<Pick<TooltipProps, 'position'>> {
  content: string;
  anchor: HTMLElement;
}

function TooltipBox({ content, anchor, position }: TooltipBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!box.current) return;
    const controls = drawnElements(document, CONTROLS).map((each) => {
      const { x, y, width, height } = each.getBoundingClientRect();
      return { x, y, width, height, isVital: each.closest('[data-vital]') !== null };
    });
    const room = { width: window.innerWidth, height: window.innerHeight };
    const size = box.current.getBoundingClientRect();
    const { x, y } = tooltipPlace(anchor.getBoundingClientRect(), size, room, position, controls);
    box.current.style.translate = `${x}px ${y}px`;
  });
  const [title, ...details] = content.split('\n');
  return (
    <div ref={box} role="tooltip" className={`${styles.tooltip} face`} style={mantineColors}>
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
