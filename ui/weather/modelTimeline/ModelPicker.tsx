/*
 * Lists the weather models as rows with a checkbox, the active ones first in their saved order and
 * the inactive ones after them in default order. Ticking a box, dragging a row and using its
 * handle all build a new list of ids and pass it to `setActiveModels`, which updates the store and
 * saves it. The store then renders the rows again, so the picker holds no list of its own.
 */
import { Checkbox } from '@mantine/core';
import { X } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import { ReorderHandle, useReordering } from '../../core/kit/reordering';
import { common } from '../../core/kit/texts';
import { timeline as texts } from './texts';
import styles from './timeline.module.css';
import {
  DEFAULT_TIMELINE_MODELS,
  setActiveModels,
  TIMELINE_MODEL_LABELS,
  useModelTimeline,
} from './useModelTimeline';

/** Chooses and orders the weather models that the timeline compares. */
export function ModelPicker({ onClose }: { onClose: () => void }) {
  const t = useText();
  const active = useModelTimeline((s) => s.activeModels);
  // An id in the store that has no label gets no row here, but it stays in `active`, and `reorder`
  // keeps it.
  const listed = active.filter((id) => id in TIMELINE_MODEL_LABELS);
  const inactiveModels = DEFAULT_TIMELINE_MODELS.filter((id) => !active.includes(id));
  // `from` and `to` count the rows of `listed`, which can differ from positions in `active`, so
  // both are turned into ids first.
  const reorder = (from: number, to: number) => {
    const moved = listed[from];
    const target = listed[to];
    if (moved === undefined || target === undefined) return;
    // The place is read before `moved` is taken out. With a, b, c, moving a onto c gives place 2
    // and b, c, a; moving c onto a gives place 0 and c, a, b.
    const place = active.indexOf(target);
    setActiveModels(active.filter((id) => id !== moved).toSpliced(place, 0, moved));
  };
  const reordering = useReordering(reorder);
  // A model that is switched on again goes to the end of the order, not back to its earlier place.
  const toggle = (id: string) =>
    setActiveModels(active.includes(id) ? active.filter((activeId) => activeId !== id) : [...active, id]);
  return (
    <div className={styles.picker}>
      <div className={styles.pickerHead}>
        {t(texts.order)}
        <IconButton icon={X} label={t(common.close)} onClick={onClose} />
      </div>
      {[...listed, ...inactiveModels].map((id, i) => {
        const isActive = i < listed.length;
        const name = TIMELINE_MODEL_LABELS[id] ?? id;
        return (
          <div key={id} className={styles.pickerRow} {...reordering(i, isActive)}>
            {isActive ? (
              <ReorderHandle
                label={t(texts.move, { name })}
                index={i}
                count={listed.length}
                onReorder={reorder}
              />
            ) : (
              <span className={styles.noHandle} />
            )}
            <Checkbox label={name} checked={isActive} onChange={() => toggle(id)} />
          </div>
        );
      })}
    </div>
  );
}
