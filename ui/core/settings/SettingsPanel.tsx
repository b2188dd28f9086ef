/*
 * Shows the settings in tabs and keeps a draft of all their texts until they are saved. The draft
 * is filled from storage when the panel opens; fields, reset buttons and hosted panels change only
 * the draft, and Save writes it back. As it belongs to the panel and not to a tab, edits survive a
 * change of tab, and Save on one tab also stores what was typed on another. Language and night
 * mode bypass the draft and go straight to the language store and the parent's callbacks.
 */
import { Button, Slider } from '@mantine/core';
import { Check, Moon, RotateCcw, Save } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { SUPPORTED_LANGUAGES, useContentLanguage, useLanguage } from '../i18n/language';
import { useText } from '../i18n/texts';
import { Section } from '../kit/Panel';
import { ChoiceChip } from '../kit/signals';
import { Tabs } from '../kit/Tabs';
import { useBriefly } from '../kit/useBriefly';
import { APP_VERSION } from './appVersion';
import { type ChangeSetting, SettingsFieldSection, type SettingsValues } from './SettingsFieldSection';
import {
  readSetting,
  SETTINGS_DEFAULTS,
  SETTINGS_STORAGE_KEYS,
  type Setting,
  writeSetting,
} from './settings';
import styles from './settings.module.css';
import { SETTINGS_TABS, type SettingsSection, type SettingsTab, type SettingsTabId } from './settingsTabs';
import { config } from './texts';

interface NightProps {
  nightMode: boolean;
  onNightModeChange: (on: boolean) => void;
  /**
   * From 0 to 1; the night section assumes 0.45 if it is missing.
   */
  nightBrightness?: number;
  onNightBrightnessChange: (brightness: number) => void;
}

interface SettingsPanelProps extends NightProps {
  /** Panels of features, each after the first section of its tab. They may fill a field. */
  hosted?: Partial<Record<SettingsTabId, (fill: ChangeSetting) => ReactNode>>;
}

/**
 * Loading, comparing and saving run over all of these keys, also those whose fields aren't on the
 * open tab.
 */
const KEYS = Object.values(SETTINGS_STORAGE_KEYS);

/**
 * The fallback is empty, so a setting that was never stored shows an empty field and not its
 * default.
 */
const storedValues = (): SettingsValues => Object.fromEntries(KEYS.map((key) => [key, readSetting(key, '')]));

/**
 * A function, because some defaults are getters that look up a service's address: `Object.entries`
 * calls them at the moment of the reset.
 */
const defaultValues = (): SettingsValues =>
  Object.fromEntries(
    Object.entries(SETTINGS_DEFAULTS).map(([s, text]) => [SETTINGS_STORAGE_KEYS[s as Setting], text]),
  );

/** Language and night mode act at once; everything else waits for Save. */
export function SettingsPanel({ hosted = {}, ...night }: SettingsPanelProps) {
  const t = useText();
  // The function itself is passed, so React reads storage for the first render only and later
  // renders keep the draft.
  const [values, setValues] = useState(storedValues);
  const [tabId, setTabId] = useState<SettingsTabId>('general');
  // Kept while other main tabs are open, so coming back shows the same subtab.
  const [subTabId, setSubTabId] = useState<SettingsTabId>('ai');

  // Calls itself for subtabs: a tab without sections or a hosted panel still appears if one of its
  // subtabs has something to show.
  const hasContent = (tab: SettingsTab): boolean =>
    Boolean(tab.sections || hosted[tab.id] || tab.tabs?.some(hasContent));
  const tabs = SETTINGS_TABS.filter(hasContent);
  const subTabs = tabs.find(({ id }) => id === tabId)?.tabs?.filter(hasContent) ?? [];
  // The chosen subtab, else the first one with content, else the main tab itself. If "ai" has no
  // content, for example, the first remaining subtab is shown.
  const shown =
    subTabs.find(({ id }) => id === subTabId) ?? subTabs[0] ?? tabs.find(({ id }) => id === tabId);
  const named = ({ id, label, icon }: SettingsTab) => ({ id, label: t(label), icon });

  // Builds on the latest draft, so a hosted panel can fill several fields in one go without losing
  // any.
  const change: ChangeSetting = (key, text) => setValues((all) => ({ ...all, [key]: text }));
  const fields = (section: SettingsSection) => (
    <SettingsFieldSection
      key={t(section.title)}
      section={section}
      values={values}
      onChange={change}
      onReset={change}
    />
  );
  // The first section is split off because the hosted panel goes between it and the others.
  const [first, ...others] = shown?.sections ?? [];
  const hostedPanel = shown && hosted[shown.id]?.(change);
  // `map` writes every setting before `every` looks at the results. Calling `every` directly would
  // stop at the first failure and leave the rest unsaved.
  const save = () => KEYS.map((key) => writeSetting(key, values[key] ?? '')).every(Boolean);
  // Compares with storage at each call. Spaces at the ends don't count as a change, though `save`
  // stores them.
  const isUnsaved = () => KEYS.some((key) => (values[key] ?? '').trim() !== readSetting(key, '').trim());

  return (
    <div className={styles.panel}>
      <Tabs
        level="boxes"
        label={t(config.title)}
        tabs={tabs.map(named)}
        selected={tabId}
        onSelect={setTabId}
      />
      {subTabs.length > 0 && shown && (
        <Tabs
          level="boxes"
          label={t(config.tabServices)}
          tabs={subTabs.map(named)}
          selected={shown.id}
          onSelect={setSubTabId}
        />
      )}
      <div>
        {tabId === 'general' && <LanguageSection />}
        {tabId === 'general' && <NightSection {...night} />}
        {first && fields(first)}
        {tabId === 'charts' && <SaveBar isUnsaved={isUnsaved} onSave={save} />}
        {hostedPanel && <Section>{hostedPanel}</Section>}
        {others.map(fields)}
        {(tabId === 'general' || tabId === 'services') && (
          <SaveBar isUnsaved={isUnsaved} onSave={save} onResetAll={() => setValues(defaultValues())} />
        )}
      </div>
      {tabId === 'general' && (
        <footer className={styles.footer}>
          Brivanta v{APP_VERSION} — {t(config.allDataLocal)}
        </footer>
      )}
    </div>
  );
}

function LanguageSection() {
  const t = useText();
  const language = useContentLanguage();
  const choose = useLanguage((s) => s.choose);
  return (
    <Section title={t(config.language)}>
      <div className={styles.choices}>
        {SUPPORTED_LANGUAGES.map(({ code, name }) => (
          <ChoiceChip key={code} chosen={code === language} onChoose={() => choose(code)}>
            {name}
          </ChoiceChip>
        ))}
      </div>
    </Section>
  );
}

function NightSection({
  nightMode,
  onNightModeChange,
  nightBrightness = 0.45,
  onNightBrightnessChange,
}: NightProps) {
  const t = useText();
  // Rounded because products such as 0.55 * 100 aren't exact in floating point.
  const brightness = `${t(config.nightBrightness)} — ${Math.round(nightBrightness * 100)}%`;
  return (
    <Section title={t(config.nightMode)}>
      <div className={styles.choices}>
        <Button
          aria-label={t(config.nightMode)}
          aria-pressed={nightMode}
          variant={nightMode ? 'light' : 'default'}
          color="red"
          leftSection={<Moon size={16} />}
          onClick={() => onNightModeChange(!nightMode)}
        >
          {t(nightMode ? config.nightModeOn : config.nightModeOff)}
        </Button>
        {nightMode && (
          <>
            <span className={styles.brightness}>{brightness}</span>
            <Slider
              className={styles.slider}
              thumbLabel={t(config.nightBrightness)}
              label={null}
              min={0.1}
              max={0.8}
              step={0.05}
              value={nightBrightness}
              onChange={onNightBrightnessChange}
            />
          </>
        )}
      </div>
    </Section>
  );
}

interface SaveBarProps {
  /**
   * A function, so that the bar compares with storage each time it is drawn, also after a save.
   */
  isUnsaved: () => boolean;
  onSave: () => boolean;
  /**
   * Without it the bar has no button for the defaults, as on the charts tab.
   */
  onResetAll?: () => void;
}

/** Says "Saved" only when every setting was. */
function SaveBar({ isUnsaved, onSave, onResetAll }: SaveBarProps) {
  const t = useText();
  const [saved, setSaved] = useBriefly();
  return (
    <div className={styles.saveBar}>
      <Button
        variant="filled"
        color={saved ? 'green' : 'blue'}
        leftSection={saved ? <Check size={16} /> : <Save size={16} />}
        onClick={() => setSaved(onSave())}
      >
        {t(saved ? config.saved : config.save)}
      </Button>
      {onResetAll && (
        <Button leftSection={<RotateCcw size={16} />} onClick={onResetAll}>
          {t(config.defaults)}
        </Button>
      )}
      {isUnsaved() && (
        <div className={styles.unsaved} role="status">
          {t(config.unsaved)}
        </div>
      )}
    </div>
  );
}
