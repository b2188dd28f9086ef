import type { LeafletMouseEvent } from 'leaflet';
import type { LucideIcon } from 'lucide-react';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useMapEvents } from 'react-leaflet';
import { portalRoot } from '../kit/Tooltip';
import { PICK_PREFIX, useToolWithPointer } from './useChartTool';

export interface ChartMenuEntry {
  label: string;
  icon?: LucideIcon;
  choose: (lat: number, lng: number) => void;
}

/** Where the menu was opened: in the window, in pixels, and on the chart. */
interface OpenedMenu {
  x: number;
  y: number;
  lat: number;
  lng: number;
  isByKey: boolean;
}

/** Class for layers that cover whole seas, such as weather and climate: a right-click on them opens the chart's menu. */
export const LETS_MENU_THROUGH = 'lets-menu-through';

/**
 * The chart's context menu, in place of the browser's. It doesn't open on marks and popups, nor while a tool is in use, except
 * for one that only waits for a click on a position.
 */
export function ChartMenu({ entries }: { entries: readonly ChartMenuEntry[] }) {
  const [opened, setOpened] = useState<OpenedMenu | null>(null);
  const tool = useToolWithPointer();
  const isToolInUse = tool !== null && !tool.startsWith(PICK_PREFIX);
  const map = useMapEvents({
    contextmenu({ originalEvent, latlng }: LeafletMouseEvent) {
      originalEvent.preventDefault();
      const target = originalEvent.target as Element;
      const isOnMark = target.closest(`.leaflet-interactive:not(.${LETS_MENU_THROUGH}), .leaflet-popup`);
      if (isToolInUse || isOnMark) return;
      const isByKey = originalEvent.button !== 2 && (originalEvent as PointerEvent).pointerType !== 'touch';
      setOpened({
        x: originalEvent.clientX,
        y: originalEvent.clientY,
        lat: latlng.lat,
        lng: latlng.lng,
        isByKey,
      });
    },
  });
  const isByKey = opened?.isByKey;
  const close = useCallback(() => {
    // If the menu was opened with the keyboard, the focus returns to the chart.
    if (isByKey && document.activeElement?.closest('.chart-menu'))
      map.getContainer().focus({ preventScroll: true });
    setOpened(null);
  }, [map, isByKey]);
  if (!opened) return null;
  return createPortal(
    <MenuBox key={`${opened.x},${opened.y}`} opened={opened} entries={entries} onClose={close} />,
    portalRoot(),
  );
}

interface MenuBoxProps {
  opened: OpenedMenu;
  entries: readonly ChartMenuEntry[];
  onClose: () => void;
}

function MenuBox({ opened, entries, onClose }: MenuBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [position, setPosition] = useState({ left: opened.x, top: opened.y });
  useLayoutEffect(() => {
    const { offsetWidth = 0, offsetHeight = 0 } = box.current ?? {};
    // Keeps the menu inside the window.
    setPosition({
      left: Math.max(0, Math.min(opened.x, window.innerWidth - offsetWidth)),
      top: Math.max(0, Math.min(opened.y, window.innerHeight - offsetHeight)),
    });
  }, [opened]);
  useEffect(() => {
    box.current?.querySelector('button')?.focus({ preventScroll: true });
    const onPress = (event: Event) => {
      if (!box.current?.contains(event.target as Node)) onClose();
    };
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape') {
        event.preventDefault(); // one Escape closes only the menu, and not a panel too
        onClose();
      }
      const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
      if (!step) return;
      event.preventDefault();
      const items = [...(box.current?.querySelectorAll('button') ?? [])];
      items.at((items.indexOf(document.activeElement as HTMLButtonElement) + step) % items.length)?.focus();
    };
    window.addEventListener('pointerdown', onPress, true);
    window.addEventListener('keydown', onKey, true);
    return () => {
      window.removeEventListener('pointerdown', onPress, true);
      window.removeEventListener('keydown', onKey, true);
    };
  }, [onClose]);
  return (
    <div ref={box} role="menu" className="chart-menu" style={position}>
      {entries.map(({ label, icon: Icon, choose }) => (
        <button
          type="button"
          role="menuitem"
          key={label}
          onClick={() => {
            choose(opened.lat, opened.lng);
            onClose();
          }}
        >
          {Icon && <Icon size={16} aria-hidden />}
          {label}
        </button>
      ))}
    </div>
  );
}
