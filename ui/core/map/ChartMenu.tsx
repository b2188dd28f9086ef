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

interface OpenAt {
  x: number;
  y: number;
  lat: number;
  lng: number;
  isByKey: boolean;
}

/** For what covers whole seas, such as climate and weather: a right-click there is meant for the water below. */
export const LETS_MENU_THROUGH = 'lets-menu-through';

/** What a right-click on the open chart offers. Never the browser's own menu. */
export function ChartMenu({ entries }: { entries: readonly ChartMenuEntry[] }) {
  const [at, setAt] = useState<OpenAt | null>(null);
  const tool = useToolWithPointer();
  const busy = tool !== null && !tool.startsWith(PICK_PREFIX);
  const map = useMapEvents({
    contextmenu({ originalEvent, latlng }: LeafletMouseEvent) {
      originalEvent.preventDefault();
      const under = originalEvent.target as Element;
      if (busy || under.closest(`.leaflet-interactive:not(.${LETS_MENU_THROUGH}), .leaflet-popup`)) return;
      const isByKey = originalEvent.button !== 2 && (originalEvent as PointerEvent).pointerType !== 'touch';
      setAt({
        x: originalEvent.clientX,
        y: originalEvent.clientY,
        lat: latlng.lat,
        lng: latlng.lng,
        isByKey,
      });
    },
  });
  const isByKey = at?.isByKey;
  const close = useCallback(() => {
    // The keyboard opened it from the chart, and goes on there.
    if (isByKey && document.activeElement?.closest('.chart-menu'))
      map.getContainer().focus({ preventScroll: true });
    setAt(null);
  }, [map, isByKey]);
  if (!at) return null;
  return createPortal(
    <MenuBox key={`${at.x},${at.y}`} at={at} entries={entries} onClose={close} />,
    portalRoot(),
  );
}

interface MenuBoxProps {
  at: OpenAt;
  entries: readonly ChartMenuEntry[];
  onClose: () => void;
}

function MenuBox({ at, entries, onClose }: MenuBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState({ left: at.x, top: at.y });
  useLayoutEffect(() => {
    const { offsetWidth = 0, offsetHeight = 0 } = box.current ?? {};
    // At the window's lower or right edge it would be cut off.
    setPlace({
      left: Math.max(0, Math.min(at.x, window.innerWidth - offsetWidth)),
      top: Math.max(0, Math.min(at.y, window.innerHeight - offsetHeight)),
    });
  }, [at]);
  useEffect(() => {
    box.current?.querySelector('button')?.focus({ preventScroll: true });
    const onPress = (event: Event) => {
      if (!box.current?.contains(event.target as Node)) onClose();
    };
    const onKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape') {
        event.preventDefault(); // the panel behind it stays open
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
    <div ref={box} role="menu" className="chart-menu" style={place}>
      {entries.map(({ label, icon: Icon, choose }) => (
        <button
          type="button"
          role="menuitem"
          key={label}
          onClick={() => {
            choose(at.lat, at.lng);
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
