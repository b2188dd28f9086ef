import { type ReactNode, useEffect, useRef, useState } from 'react';

/** Overscan: rows drawn beyond those in sight, so that none is missing while the list moves. */
const BEYOND = 10;

/** A virtualised list: only the rows in sight are drawn. All are equally high. */
export function RowsInSight<T>({
  items,
  heightPx,
  children: draw,
}: {
  items: readonly T[];
  heightPx: number;
  children: (item: T) => ReactNode;
}) {
  const box = useRef<HTMLDivElement>(null);
  const [first, setFirst] = useState(0);
  useEffect(() => {
    const look = () => {
      const above = -(box.current?.getBoundingClientRect().top ?? 0);
      // In whole steps, so that most scroll events redraw nothing.
      setFirst(Math.max(0, Math.floor(above / heightPx / BEYOND - 1) * BEYOND));
    };
    look();
    addEventListener('scroll', look, { capture: true, passive: true });
    addEventListener('resize', look);
    return () => {
      removeEventListener('scroll', look, { capture: true });
      removeEventListener('resize', look);
    };
  }, [heightPx]);
  const count = Math.ceil(innerHeight / heightPx) + 3 * BEYOND;
  return (
    <div ref={box} style={{ height: items.length * heightPx, position: 'relative' }}>
      <div style={{ position: 'absolute', insetInline: 0, top: first * heightPx }}>
        {items.slice(first, first + count).map(draw)}
      </div>
    </div>
  );
}
