/*
 * Provides the form for how converted charts are drawn, and the depth field on its own for use
 * elsewhere. The palette and the switches show the stored settings directly and write each change
 * back at once. A depth field keeps its own copy of what is typed, so that unfinished input can
 * stand in the field without reaching the store.
 */
import { NumberInput, Select, Switch } from '@mantine/core';
import { useState } from 'react';
import { useText } from '../../core/i18n/texts';
import styles from './enc.module.css';
import { enc } from './texts';
import { type EncDisplaySettings, useEncChartDisplay } from './useEncChartDisplay';

/**
 * These names are keys of the stored settings and of the texts in enc alike, so a new depth needs
 * both.
 */
type DepthName = 'safetyDepth' | 'shallowDepth' | 'deepDepth';

const PALETTES: readonly EncDisplaySettings['paletteOverride'][] = ['auto', 'day', 'dusk', 'night'];

/** The settings for drawing converted charts: depths, colours and labels. */
export function EncSettings() {
  const t = useText();
  const settings = useEncChartDisplay((s) => s.settings);
  const { updateSettings } = useEncChartDisplay.getState();
  return (
    <div className={styles.form}>
      <EncDepth name="safetyDepth" />
      <EncDepth name="shallowDepth" />
      <EncDepth name="deepDepth" />
      <Select
        label={t(enc.palette)}
        allowDeselect={false}
        data={PALETTES.map((value) => ({ value, label: t(enc[value]) }))}
        value={settings.paletteOverride}
        onChange={(paletteOverride) => paletteOverride && updateSettings({ paletteOverride })}
      />
      {(['showSoundings', 'showContourLabels'] as const).map((name) => (
        <Switch
          key={name}
          label={t(enc[name])}
          checked={settings[name]}
          onChange={(event) => updateSettings({ [name]: event.currentTarget.checked })}
        />
      ))}
    </div>
  );
}

/** A number field for one of the depths. Only valid values are saved. */
export function EncDepth({ name }: { name: DepthName }) {
  const t = useText();
  const savedDepth = () => useEncChartDisplay.getState().settings[name];
  // Can be a string, for instance while the field is empty. savedDepth is passed uncalled, so
  // React runs it for the first render only.
  const [typed, setTyped] = useState<number | string>(savedDepth);
  // With a safety depth of 0, no water would be marked as shallow.
  const min = name === 'safetyDepth' ? 0.5 : 0;
  return (
    <NumberInput
      label={t(enc[name])}
      description={name === 'safetyDepth' && t(enc.safetyDepthHelp)}
      suffix=" m"
      min={min}
      allowNegative={false}
      max={200}
      step={0.5}
      decimalScale={1}
      value={typed}
      onChange={(value) => {
        setTyped(value);
        // Input that fails this test stays visible but unsaved, and leaving the field brings the
        // saved depth back. With 5 saved as safetyDepth, typing 0 shows 0, which is below 0.5, and
        // on blur the field returns to 5.
        if (typeof value === 'number' && value >= min)
          useEncChartDisplay.getState().updateSettings({ [name]: value });
      }}
      onBlur={() => setTyped(savedDepth())}
    />
  );
}
