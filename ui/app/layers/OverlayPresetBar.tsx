/*
 * Lets the user keep named combinations of layer switches and bring them back. The hook holds a
 * sorted copy of the stored presets in React state, and reads the store again after its own saves,
 * deletions and undos, because the store itself doesn't trigger a render. Restoring doesn't touch
 * the store: it hands the preset's settings to the parent, which owns the current switches. The
 * list is mounted only while it is unfolded.
 */
import { Button } from '@mantine/core';
import { ChevronDown, ChevronUp, Plus, Trash2 } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Row } from '../../core/kit/lists';
import { askText, confirmed } from '../../core/kit/questions';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { offerUndo, putBack } from '../../core/kit/undo';
import type { OverlaySettings } from '../../core/session/overlays';
import { switchesOn } from './layerCategories';
import styles from './layers.module.css';
import { layerList } from './layerTexts';
import {
  deleteOverlayPreset,
  listOverlayPresets,
  type OverlayPreset,
  readOverlayPresets,
  saveOverlayPreset,
  writeOverlayPresets,
} from './overlayPresets';

/**
 * Returns the stored presets, a function that asks for a name and saves the current switches as a preset, and one that deletes
 * a preset after a confirmation.
 */
function usePresets(overlays: OverlaySettings) {
  const t = useText();
  // The function is passed, not called, so React reads the store for the initial state and not on
  // every render.
  const [presets, setPresets] = useState(listOverlayPresets);

  async function save() {
    const name = await askText({
      title: t(layerList.presetSaveTitle),
      action: t(layerList.save),
      field: { label: t(layerList.presetPrompt) },
    });
    // A dismissed question or a blank name ends here; `saveOverlayPreset` would throw on a name
    // that is empty after trimming.
    if (!name?.trim()) return;
    saveOverlayPreset(name, overlays);
    // Read again instead of appended to, since saving may have replaced a preset of the same name,
    // and the list is alphabetical.
    setPresets(listOverlayPresets());
  }

  async function remove({ id, name, settings }: OverlayPreset) {
    const isConfirmed = await confirmed({
      title: t(layerList.presetDeleteConfirm),
      body: t(layerList.presetDeleteBody, { name, count: switchesOn(settings) }),
      action: t(layerList.presetDeleteAction),
      refusal: t(layerList.presetKeep),
      destroys: true,
    });
    if (!isConfirmed) return;
    // Read after the answer, so that changes made while the question was open count. The index is
    // a position in the stored order, which may differ from the alphabetical order of `presets`.
    const before = readOverlayPresets();
    const index = before.findIndex((preset) => preset.id === id);
    const deleted = before[index];
    deleteOverlayPreset(id);
    setPresets(listOverlayPresets());
    // If the preset was already gone, `findIndex` gave -1 and `deleted` is undefined, so there is
    // nothing to undo.
    if (!deleted) return;
    offerUndo({ text: layerList.presetDeleted, values: { name } }, () => {
      // Works on the list as it is at the time of the undo, so a preset saved since then isn't
      // lost. With A, B, C stored, deleting B keeps index 1; if D is saved next, B is put back
      // into A, C, D.
      writeOverlayPresets(putBack(readOverlayPresets(), [[index, deleted]]));
      setPresets(listOverlayPresets());
    });
  }

  return { presets, save, remove };
}

interface OverlayPresetBarProps {
  overlays: OverlaySettings;
  /**
   * Receives a complete set of switches, those that are off included, not just the changes.
   */
  onOverlaysReplace: (overlays: OverlaySettings) => void;
  /** Shown beside the buttons. */
  children: ReactNode;
}

/** Saves the current layer switches as a named preset, and lists the presets to restore or delete. */
export function OverlayPresetBar({ overlays, onOverlaysReplace, children }: OverlayPresetBarProps) {
  const t = useText();
  const { presets, save, remove } = usePresets(overlays);
  const [isOpen, setOpen] = useState(false);

  function restore({ settings }: OverlayPreset) {
    onOverlaysReplace(settings);
    setOpen(false);
  }

  /** Escape folds the list of presets, not the whole panel. */
  function foldByEscape(event: KeyboardEvent) {
    // While the list is folded, the key press passes through without `preventDefault`, so the
    // surroundings can still react to it.
    if (event.key !== 'Escape' || !isOpen) return;
    event.preventDefault();
    setOpen(false);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape is for the buttons inside
    <div className={styles.presetBar} onKeyDown={foldByEscape}>
      <div className={styles.bar}>
        <Tooltip content={t(layerList.presetSaveTooltip)}>
          <Button size="xs" leftSection={<Plus size={16} />} onClick={save}>
            {t(layerList.save)}
          </Button>
        </Tooltip>
        <Button
          size="xs"
          aria-expanded={isOpen}
          rightSection={isOpen ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
          onClick={() => setOpen(!isOpen)}
        >
          {t(layerList.presets)}
          {presets.length > 0 && ` (${presets.length})`}
        </Button>
        {children}
      </div>
      {isOpen && (
        <div className={styles.presets}>
          {presets.map((preset) => (
            <PresetRow
              key={preset.id}
              preset={preset}
              onRestore={() => restore(preset)}
              onRemove={() => remove(preset)}
            />
          ))}
          {presets.length === 0 && <p className={kit.soft}>{t(layerList.presetEmpty)}</p>}
        </div>
      )}
    </div>
  );
}

interface PresetRowProps {
  preset: OverlayPreset;
  onRestore: () => void;
  onRemove: () => void;
}

/**
 * Keeps the two actions on separate buttons: the name restores the preset, the icon deletes it.
 * The label of the icon includes the preset's name, so that the rows can be told apart without
 * seeing them.
 */
function PresetRow({ preset: { name, settings }, onRestore, onRemove }: PresetRowProps) {
  const t = useText();
  const count = switchesOn(settings);
  return (
    <Row
      actions={
        <IconButton
          icon={Trash2}
          label={`${t(layerList.presetDelete)}${t(common.colon)} ${name}`}
          onClick={onRemove}
        />
      }
    >
      <Tooltip content={`${count} ${t(layerList.presetActive)}`}>
        <button type="button" className={styles.preset} onClick={onRestore}>
          <span className={styles.name}>{name}</span>
          <span className={kit.soft}>{count}</span>
        </button>
      </Tooltip>
    </Row>
  );
}
