import { GripVertical } from 'lucide-react';
import { type DragEvent, type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { IconButton } from './IconButton';

export type Reorder = (from: number, to: number) => void;

/**
 * Lets the items of a list be reordered by drag and drop. Returns a function that gives the props of each item's
 * element.
 */
export function useReordering(onReorder: Reorder) {
  const [dragged, setDragged] = useState<number | null>(null);
  const [target, setTarget] = useState<number | null>(null);
  const end = () => {
    setDragged(null);
    setTarget(null);
  };
  return (index: number, draggable: boolean) => ({
    draggable,
    'data-place': index,
    'data-dragged': dragged === index || undefined,
    'data-drop-target': (target === index && dragged !== index) || undefined,
    onDragStart(event: DragEvent) {
      setDragged(index);
      event.dataTransfer.setData('text/plain', String(index));
      event.dataTransfer.effectAllowed = 'move';
    },
    onDragOver(event: DragEvent) {
      if (dragged === null) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'move';
      setTarget(index);
    },
    onDrop(event: DragEvent) {
      event.preventDefault();
      if (dragged !== null && dragged !== index) onReorder(dragged, index);
      end();
    },
    onDragEnd: end,
  });
}

interface HandleProps {
  label: string;
  index: number;
  count: number;
  onReorder: Reorder;
}

const DROP_TARGET = 'data-drop-target';

/**
 * The handle of an item in a list with `useReordering`. Adds what browsers' drag and drop lacks: dragging by touch, and
 * moving with the arrow keys.
 */
export function ReorderHandle({ label, index, count, onReorder }: HandleProps) {
  const target = useRef<HTMLElement | null>(null);
  const setTarget = (item: HTMLElement | null) => {
    target.current?.removeAttribute(DROP_TARGET);
    target.current = item;
    item?.setAttribute(DROP_TARGET, 'true');
  };
  const onPointerMove = ({ pointerType, currentTarget, clientX, clientY }: PointerEvent) => {
    if (pointerType !== 'touch') return;
    const draggedItem = currentTarget.closest('[data-place]');
    const itemBelow = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-place]');
    const isOtherItem = itemBelow !== draggedItem && itemBelow?.parentElement === draggedItem?.parentElement;
    setTarget(itemBelow && isOtherItem ? itemBelow : null);
  };
  const onPointerUp = () => {
    const to = target.current?.dataset.place;
    setTarget(null);
    if (to !== undefined) onReorder(index, Number(to));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const to = index + ({ ArrowUp: -1, ArrowDown: 1 }[event.key] ?? 0);
    if (to === index || to < 0 || to >= count) return;
    event.preventDefault();
    onReorder(index, to);
  };
  return (
    <IconButton
      icon={GripVertical}
      label={label}
      size={24}
      style={{ cursor: 'grab', touchAction: 'none' }}
      aria-keyshortcuts="ArrowUp ArrowDown"
      onKeyDown={onKeyDown}
      onPointerMove={onPointerMove}
      onPointerUp={onPointerUp}
      onPointerCancel={() => setTarget(null)}
    />
  );
}
