import { ActionIcon, Button } from '@mantine/core';
import { ChevronDown, ChevronUp, Plus, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Row } from '../../core/kit/lists';
import { askText, confirmed } from '../../core/kit/questions';
import { Tooltip } from '../../core/kit/Tooltip';
import type { OverlaySettings } from '../../core/session/overlays';
import { switchesOn } from './layerCategories';
import styles from './layers.module.css';
import {
  deleteOverlayPreset,
  listOverlayPresets,
  type OverlayPreset,
  saveOverlayPreset,
} from './overlayPresets';
import { nav } from './texts';

/** Saves combinations of switches and brings them back. */
export function OverlayPresetBar({
  overlays,
  onOverlaysReplace,
  children,
}: {
  overlays: OverlaySettings;
  onOverlaysReplace: (overlays: OverlaySettings) => void;
  /** Stands beside the buttons. */
  children: ReactNode;
}) {
  const t = useText();
  const [presets, setPresets] = useState(listOverlayPresets);
  const [open, setOpen] = useState(false);

  async function save() {
    const name = await askText({
      title: t(nav.presetSaveTitle),
      action: t(nav.save),
      field: { label: t(nav.presetPrompt) },
    });
    if (!name?.trim()) return;
    saveOverlayPreset(name, overlays);
    setPresets(listOverlayPresets());
  }

  async function remove({ id, name, settings }: OverlayPreset) {
    const count = switchesOn(settings);
    const sure = await confirmed({
      title: t(nav.presetDeleteConfirm),
      body: t(nav.presetDeleteBody, { name, count }),
      action: t(nav.presetDeleteAction),
      refusal: t(nav.presetKeep),
      destroys: true,
    });
    if (!sure) return;
    deleteOverlayPreset(id);
    setPresets(listOverlayPresets());
  }

  function restore({ settings }: OverlayPreset) {
    onOverlaysReplace(settings);
    setOpen(false);
  }

  return (
    <>
      <div className={styles.bar}>
        <Tooltip content={t(nav.presetSaveTooltip)}>
          <Button size="xs" leftSection={<Plus size={16} />} onClick={save}>
            {t(nav.save)}
          </Button>
        </Tooltip>
        <Button
          size="xs"
          aria-expanded={open}
          rightSection={open ? <ChevronUp size={16} /> : <ChevronDown size={16} />}
          onClick={() => setOpen(!open)}
        >
          {t(nav.presets)}
          {presets.length > 0 && ` (${presets.length})`}
        </Button>
        {children}
      </div>
      {open && (
        <div className={styles.presets}>
          {presets.map((preset) => {
            const count = switchesOn(preset.settings);
            return (
              <Row
                key={preset.id}
                actions={
                  <ActionIcon
                    aria-label={`${t(nav.presetDelete)}: ${preset.name}`}
                    title={t(nav.presetDelete)}
                    onClick={() => remove(preset)}
                  >
                    <Trash2 size={16} />
                  </ActionIcon>
                }
              >
                <button
                  type="button"
                  className={styles.preset}
                  title={`${count} ${t(nav.presetActive)}`}
                  onClick={() => restore(preset)}
                >
                  <span className={styles.name}>{preset.name}</span>
                  <span className={styles.soft}>{count}</span>
                </button>
              </Row>
            );
          })}
          {presets.length === 0 && <p className={styles.soft}>{t(nav.presetEmpty)}</p>}
        </div>
      )}
    </>
  );
}
