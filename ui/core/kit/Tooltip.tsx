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
import { isPointerResting } from './pointerRest';
import { mantineColors } from './theme';
import { tooltipPlace } from './tooltipPlace';

interface Handlers {
  onPointerEnter?: (event: PointerEvent<HTMLElement>) => void;
  onPointerMove?: (event: PointerEvent<HTMLElement>) => void;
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
  /** The preferred side. The other sides are used where it would cover other controls. */
  position?: 'top' | 'bottom';
  /** Delay under a mouse, in ms. */
  delay?: number;
}

/** Long press: after this time a touch opens the tooltip, and lifting the finger doesn't click. */
const LONG_PRESS_MS = 500;

const CONTROLS =
  'button, a[href], input, select, textarea, label, summary, [role=tab], [tabindex="0"]:not([data-explained])';

/** Lets Tab reach an explained text, which isn't a control: its explanation then opens. In a control it can't have the focus. */
function letTabIn(element: HTMLElement | null) {
  if (!element || element.closest(CONTROLS)) return;
  element.dataset.explained = '';
  element.tabIndex = 0;
}

/** The element for portals: the one with the theme's classes. Mantine's provider puts style elements before it. */
export function portalRoot(): Element {
  return document.querySelector('#root > div') ?? document.body;
}

/**
 * Adds a tooltip to its child. It opens under the mouse, on keyboard focus, on a long press, and on a tap on something
 * that isn't a control. The next press or key closes it.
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
  /** Whether the child has appeared under a resting mouse. Its tooltip then opens with the mouse's next movement. */
  const awaitsMovement = useRef(false);
  const touchStartMs = useRef<number | null>(null);
  const wasLongPress = ({ timeStamp }: MouseEvent) =>
    Boolean(content) && touchStartMs.current !== null && timeStamp - touchStartMs.current >= LONG_PRESS_MS;

  const childHandlers = children.props as Handlers;
  const handlers: Handlers = {
    onPointerEnter(event) {
      awaitsMovement.current = event.pointerType !== 'touch' && isPointerResting(event);
      if (event.pointerType !== 'touch' && !awaitsMovement.current) openAfter(event.currentTarget, delay);
      childHandlers.onPointerEnter?.(event);
    },
    onPointerMove(event) {
      if (awaitsMovement.current && event.movementX ** 2 + event.movementY ** 2 > 0) {
        awaitsMovement.current = false;
        openAfter(event.currentTarget, delay);
      }
      childHandlers.onPointerMove?.(event);
    },
    onPointerLeave(event) {
      // Lifting a finger also leaves the element: a tooltip that the touch has opened stays.
      if (event.pointerType === 'touch') clearTimeout(timer.current);
      else close();
      childHandlers.onPointerLeave?.(event);
    },
    onPointerDown(event) {
      awaitsMovement.current = false;
      close(); // it would cover what the press opens
      const isTouch = event.pointerType === 'touch';
      touchStartMs.current = isTouch ? event.timeStamp : null;
      if (isTouch) openAfter(event.currentTarget, LONG_PRESS_MS);
      childHandlers.onPointerDown?.(event);
    },
    onClick(event) {
      const isVital = event.currentTarget.closest('[data-vital]') !== null; // a long press on it is still a click
      if (event.detail > 0 && wasLongPress(event) && !isVital) return event.preventDefault();
      const isTouch = (event.nativeEvent as globalThis.PointerEvent).pointerType === 'touch';
      if (isTouch && !(event.target as Element).closest(CONTROLS)) openAfter(event.currentTarget, 0);
      childHandlers.onClick?.(event);
    },
    onContextMenu(event) {
      if (wasLongPress(event)) event.preventDefault(); // the browser's own menu would cover the tooltip
      childHandlers.onContextMenu?.(event);
    },
    onFocus(event) {
      if (event.target.matches(':focus-visible')) openAfter(event.currentTarget, 0);
      childHandlers.onFocus?.(event);
    },
    onBlur(event) {
      close();
      childHandlers.onBlur?.(event);
    },
  };
  return (
    <>
      {cloneElement(children, { ...handlers, ...(content && isPlainText(children) && { ref: letTabIn }) })}
      {anchor &&
        content &&
        createPortal(<TooltipBox content={content} anchor={anchor} position={position} />, portalRoot())}
    </>
  );
}

/** Whether an element is plain HTML without a ref of its own. Components have their own focus. */
const isPlainText = ({ type, props }: ReactElement) =>
  typeof type === 'string' && !(props as { ref?: unknown }).ref;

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
