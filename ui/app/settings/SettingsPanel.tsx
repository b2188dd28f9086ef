/*
 * Shows the settings in tabs and saves them. Opening the panel copies the stored settings into a
 * draft shared by all tabs; fields change only that draft, and a save bar writes all its valid
 * values, whichever tab is shown. The selected tabs come from the state of the sidebar and decide
 * which sections, registered panels and built-in controls appear. Language, text size and night
 * mode bypass the draft. A setting whose key isn't in `KEYS` is neither loaded into the draft nor
 * saved.
 */
import { Button, Slider } from '@mantine/core';
import { Check, Moon, RotateCcw, Save } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { SettingsField, SettingsTabId } from '../../core/feature';
import { formatWithUnit } from '../../core/i18n/format';
import { SUPPORTED_LANGUAGES, useContentLanguage, useLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { ChoiceChip } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { setTextSize, TEXT_SIZES, useTextSize } from '../../core/kit/textSize';
import { useTemporaryFlag } from '../../core/kit/useTemporaryFlag';
import { chooseTab, forgetChoice, useSidebar } from '../../core/session/useSidebar';
import { defaultOf, readSetting, SETTINGS_STORAGE_KEYS, writeSetting } from '../../core/settings/settings';
import { useSettingsDraft } from '../../core/settings/settingsDraft';
import { IS_HANDHELD } from '../../core/system';
import { setNightBrightness, setNightMode } from '../actions';
import { APP_VERSION } from '../appVersion';
import { panelsAt, settingsFields } from '../features';
import { PanelsAt } from '../Registered';
import { useApp } from '../state';
import { isInvalid, SettingsFieldSection } from './SettingsFieldSection';
import styles from './settings.module.css';
import { SETTINGS_TABS, type SettingsTab } from './settingsTabs';
import { config } from './texts';

/** The storage keys of all settings. */
const KEYS = [...new Set([...Object.values(SETTINGS_STORAGE_KEYS), ...settingsFields.map(({ key }) => key)])];

/** A record with a value for each setting, by its key. */
const valuesOfAll = (textOf: (key: string) => string) =>
  Object.fromEntries(KEYS.map((key) => [key, textOf(key)]));

/** The fields of a settings tab, in sections: fields with the same section title form one. */
function sectionsOf(tab: SettingsTabId): SettingsField[][] {
  // `filter` makes a new array, so sorting it leaves the shared `settingsFields` in its own order.
  const fields = settingsFields.filter((field) => field.tab === tab).sort((a, b) => a.order - b.order);
  // A set keeps the order of insertion, so sections follow their first field. Fields of the orders
  // 1, 2 and 3 with the titles A, B and A give section A with 1 and 3, then section B with 2.
  const titles = new Set(fields.map(({ section }) => section));
  return [...titles].map((title) => fields.filter(({ section }) => section === title));
}

/**
 * A tab without fields, panels or filled inner tabs is left out of the tab bar. The test calls
 * itself for inner tabs, so a tab that has only inner tabs counts if one of those has content.
 */
const hasContent = ({ id, tabs }: SettingsTab): boolean =>
  sectionsOf(id).length > 0 || panelsAt(`settings:${id}`).length > 0 || Boolean(tabs?.some(hasContent));

/** The tabs of the settings and the selected one; `shownTab` is the selected inner tab, if there are any. */
function useSelectedTab() {
  const chosen = useSidebar((s) => s.chosen.config);
  // The choice is stored as a path: `config/charts` selects `charts`. No choice, or one that
  // matches no tab, selects `general`.
  const tabId = SETTINGS_TABS.find(({ id }) => chosen === `config/${id}`)?.id ?? 'general';
  // The inner choice has a key of its own for each outer tab, so this line needs `tabId` first.
  const chosenInnerTab = useSidebar((s) => s.chosen[`config/${tabId}`]);
  useEffect(
    () => () => {
      // Next time the first tabs are selected again.
      forgetChoice('config');
      // Only `services` is cleared by name. Another tab that gets inner tabs needs its own line
      // here, or its choice outlives the panel.
      forgetChoice('config/services');
    },
    [],
  );
  const tabs = SETTINGS_TABS.filter(hasContent);
  const selectedTab = tabs.find(({ id }) => id === tabId);
  const innerTabs = selectedTab?.tabs?.filter(hasContent) ?? [];
  const selectedInnerTab = innerTabs.find(({ id }) => chosenInnerTab === `config/${tabId}/${id}`);
  // Falls back from the chosen inner tab to the first one with content, then to the outer tab
  // itself. It is undefined if the outer tab has no content, and then no registered sections are
  // shown.
  return { tabId, tabs, innerTabs, shownTab: selectedInnerTab ?? innerTabs[0] ?? selectedTab };
}

/** The settings. Language and night mode take effect at once, all fields only when they are saved. */
export function SettingsPanel() {
  const t = useText();
  const { tabId, tabs, innerTabs, shownTab } = useSelectedTab();
  // Runs once for each opening of the panel, so changes that weren't saved are gone when it is
  // opened again. `true` replaces the old draft whole instead of merging.
  useState(() =>
    useSettingsDraft.setState(
      valuesOfAll((key) => readSetting(key, '')),
      true,
    ),
  ); // in `useState`, so that it runs before the fields are rendered

  // `parent` makes the tour's marks unique across both levels: the outer tab `general` gets
  // `tour-tab-config/general`, while inner tabs of `services` start with
  // `tour-tab-config/services/`.
  const translated = (parent: string, settingsTabs: readonly SettingsTab[]) =>
    settingsTabs.map(({ id, label, icon }) => ({
      id,
      label: t(label),
      icon,
      tour: `tour-tab-${parent}/${id}`,
    }));
  // The first section is kept apart because the registered panels are placed between it and the
  // others.
  const [firstSection, ...otherSections] = shownTab ? sectionsOf(shownTab.id) : [];
  return (
    <div className={styles.panel}>
      <Tabs
        level="boxes"
        label={t(config.title)}
        tabs={translated('config', tabs)}
        selected={tabId}
        onSelect={(id) => chooseTab(`config/${id}`)}
      />
      {innerTabs.length > 0 && shownTab && (
        <Tabs
          level="boxes"
          label={t(config.tabServices)}
          tabs={translated(`config/${tabId}`, innerTabs)}
          selected={shownTab.id}
          onSelect={(id) => chooseTab(`config/${tabId}/${id}`)}
        />
      )}
      <div>
        {tabId === 'general' && <LanguageSection />}
        {tabId === 'general' && IS_HANDHELD && <SizeSection />}
        {tabId === 'general' && <NightSection />}
        {firstSection && <SettingsFieldSection fields={firstSection} />}
        {tabId === 'charts' && <SaveBar />}
        {shownTab && panelsAt(`settings:${shownTab.id}`).length > 0 && (
          <Section>
            <PanelsAt place={`settings:${shownTab.id}`} />
          </Section>
        )}
        {otherSections.map((fields) => (
          <SettingsFieldSection key={fields[0]?.key} fields={fields} />
        ))}
        {(tabId === 'general' || tabId === 'services') && <SaveBar canReset />}
      </div>
      {tabId === 'general' && (
        <footer className={kit.note}>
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

/** The size of texts and controls. On a laptop the desktop program's menu or the browser sets it. */
function SizeSection() {
  const t = useText();
  // The size is applied by `setTextSize` as soon as a chip is chosen, so it needs no saving
  // either.
  const size = useTextSize((s) => s.percent);
  return (
    <Section title={t(config.textSize)}>
      <div className={styles.choices}>
        {TEXT_SIZES.map((percent) => (
          <ChoiceChip key={percent} chosen={percent === size} onChoose={() => setTextSize(percent)}>
            {formatWithUnit(percent, '%')}
          </ChoiceChip>
        ))}
      </div>
    </Section>
  );
}

/**
 * The brightness is a fraction from 0.1 to 0.8, and its slider is there only while night mode is
 * on.
 */
function NightSection() {
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  const t = useText();
  // Shown as a percentage: 0.35 gives 35. The product needs rounding, since 0.55 * 100 is
  // 55.00000000000001 in floating point.
  const brightness = `${t(config.nightBrightness)} — ${formatWithUnit(nightBrightness * 100, '%', 0)}`;
  return (
    <Section title={t(config.nightMode)}>
      <div className={styles.choices}>
        <Button
          aria-label={`${t(nightMode ? config.nightModeOn : config.nightModeOff)}, ${t(config.nightMode)}`}
          aria-pressed={nightMode}
          variant={nightMode ? 'light' : 'default'}
          color="red"
          leftSection={<Moon size={16} />}
          onClick={() => setNightMode(!nightMode)}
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
              onChange={setNightBrightness}
            />
          </>
        )}
      </div>
    </Section>
  );
}

/** The draft of all settings: its invalid fields, whether it has unsaved changes, and the function that saves it. */
function useDraft() {
  // Subscribes to the whole draft, because a change in any field can alter both results below.
  const values = useSettingsDraft();
  // Looks at the fields of all tabs, not just the shown one, and trims as the fields do for their
  // error.
  const invalid = settingsFields.filter((field) => isInvalid(field, (values[field.key] ?? '').trim()));
  // Both sides are trimmed, so an added space alone doesn't count as a change. Typing the old
  // value again clears the hint.
  const isUnsaved = KEYS.some((key) => (values[key] ?? '').trim() !== readSetting(key, '').trim());
  /** Saves all valid fields. Returns whether everything was saved. */
  const save = () => {
    // Invalid values stay in the draft for correction, and the stored setting keeps its last valid
    // value.
    const validKeys = KEYS.filter((key) => !invalid.some((field) => field.key === key));
    // All writes are made before the results are looked at. Calling `writeSetting` inside `every`
    // would stop at the first failure and leave the later settings unsaved.
    const areSaved = validKeys.map((key) => writeSetting(key, values[key] ?? ''));
    // With three keys of which one is invalid, two are written and the result is false, so the
    // button doesn't say that all is saved.
    return areSaved.every(Boolean) && invalid.length === 0;
  };
  return { invalid, isUnsaved, save };
}

/**
 * The button "Save", a hint while there are unsaved changes and, with `canReset`, a button that fills in the defaults.
 */
function SaveBar({ canReset }: { canReset?: boolean }) {
  // The defaults are filled into the draft for all tabs at once, and nothing is stored until the
  // sailor saves.
  const t = useText();
  const { invalid, isUnsaved, save } = useDraft();
  // Set from the result of `save`, so the green check mark appears only after a complete save.
  const [saved, setSaved] = useTemporaryFlag();
  return (
    <div className={styles.saveBar}>
      <Button
        variant="filled"
        color={saved ? 'green' : 'blue'}
        leftSection={saved ? <Check size={16} /> : <Save size={16} />}
        onClick={() => setSaved(save())}
      >
        {t(saved ? config.saved : config.save)}
      </Button>
      {canReset && (
        <Button
          leftSection={<RotateCcw size={16} />}
          onClick={() => useSettingsDraft.setState(valuesOfAll(defaultOf))}
        >
          {t(config.defaults)}
        </Button>
      )}
      {isUnsaved && (
        <div className={styles.unsaved} role="status">
          {invalid.length > 0
            ? t(config.notSaved, { names: invalid.map(({ label }) => t(label)).join(', ') })
            : t(config.unsaved)}
        </div>
      )}
    </div>
  );
}
