import { GripVertical } from 'lucide-react';
import { type DragEvent, type KeyboardEvent, useState } from 'react';
import { IconButton } from './IconButton';

export type Reorder = (from: number, to: number) => void;

/** Lets the items of a list be dragged to another place. The returned properties go onto each item's element. */
export function useReordering(onReorder: Reorder) {
  const [dragged, setDragged] = useState<number | null>(null);
  const [target, setTarget] = useState<number | null>(null);
  const end = () => {
    setDragged(null);
    setTarget(null);
  };
  return (index: number, draggable: boolean) => ({
    draggable,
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

/** What an item is dragged by. With the keyboard, the arrow keys move it. */
export function ReorderHandle({ label, index, count, onReorder }: HandleProps) {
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
      style={{ cursor: 'grab' }}
      aria-keyshortcuts="ArrowUp ArrowDown"
      onKeyDown={onKeyDown}
    />
  );
}
