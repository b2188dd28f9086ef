import { type ReactNode, useEffect, useRef, useState } from 'react';

/** Minimum number of rows drawn above and below the visible ones, so that none is missing while scrolling. */
const OVERSCAN = 10;

/** A virtualised list: draws only the visible rows. All have the same height. */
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
    const update = () => {
      const abovePx = -(box.current?.getBoundingClientRect().top ?? 0);
      // In steps of the overscan, so that most scroll events redraw nothing.
      setFirst(Math.max(0, Math.floor(abovePx / heightPx / OVERSCAN - 1) * OVERSCAN));
    };
    update();
    addEventListener('scroll', update, { capture: true, passive: true });
    addEventListener('resize', update);
    return () => {
      removeEventListener('scroll', update, { capture: true });
      removeEventListener('resize', update);
    };
  }, [heightPx]);
  const count = Math.ceil(innerHeight / heightPx) + 3 * OVERSCAN;
  return (
    <div ref={box} style={{ height: items.length * heightPx, position: 'relative' }}>
      <div style={{ position: 'absolute', insetInline: 0, top: first * heightPx }}>
        {items.slice(first, first + count).map(draw)}
      </div>
    </div>
  );
}
