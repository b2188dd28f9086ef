import { Button, Slider } from '@mantine/core';
import { Check, Moon, RotateCcw, Save } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { SettingsField, SettingsTabId } from '../../core/feature';
import { SUPPORTED_LANGUAGES, useContentLanguage, useLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { ChoiceChip } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { useBriefly } from '../../core/kit/useBriefly';
import { chooseTab, forgetChoice, useSidebar } from '../../core/session/useSidebar';
import { defaultOf, readSetting, SETTINGS_STORAGE_KEYS, writeSetting } from '../../core/settings/settings';
import { useSettingsDraft } from '../../core/settings/settingsDraft';
import { setNightBrightness, setNightMode } from '../actions';
import { APP_VERSION } from '../appVersion';
import { panelsAt, settingsFields } from '../features';
import { PanelsAt } from '../Registered';
import { useApp } from '../state';
import { isWrong, SettingsFieldSection } from './SettingsFieldSection';
import styles from './settings.module.css';
import { SETTINGS_TABS, type SettingsTab } from './settingsTabs';
import { config } from './texts';

const KEYS = [...new Set([...Object.values(SETTINGS_STORAGE_KEYS), ...settingsFields.map(({ key }) => key)])];

const eachKey = (textOf: (key: string) => string) =>
  Object.fromEntries(KEYS.map((key) => [key, textOf(key)]));

/** Fields with the same title stand together, as their order has it. */
function sectionsOf(tab: SettingsTabId): SettingsField[][] {
  const fields = settingsFields.filter((field) => field.tab === tab).sort((a, b) => a.order - b.order);
  const titles = new Set(fields.map(({ section }) => section));
  return [...titles].map((title) => fields.filter(({ section }) => section === title));
}

const hasContent = ({ id, tabs }: SettingsTab): boolean =>
  sectionsOf(id).length > 0 || panelsAt(`settings:${id}`).length > 0 || Boolean(tabs?.some(hasContent));

/** Language and night mode act at once; everything else waits for Save. */
export function SettingsPanel() {
  const t = useText();
  const values = useSettingsDraft();
  const chosen = useSidebar((s) => s.chosen.config);
  const tabId = SETTINGS_TABS.find(({ id }) => chosen === `config/${id}`)?.id ?? 'general';
  const chosenWithin = useSidebar((s) => s.chosen[`config/${tabId}`]);
  useEffect(
    () => () => {
      // the next look begins with the first
      forgetChoice('config');
      forgetChoice('config/services');
    },
    [],
  );
  useState(() =>
    useSettingsDraft.setState(
      eachKey((key) => readSetting(key, '')),
      true,
    ),
  ); // before the first draw

  const tabs = SETTINGS_TABS.filter(hasContent);
  const subTabs = tabs.find(({ id }) => id === tabId)?.tabs?.filter(hasContent) ?? [];
  const shown =
    subTabs.find(({ id }) => chosenWithin === `config/${tabId}/${id}`) ??
    subTabs[0] ??
    tabs.find(({ id }) => id === tabId);
  const named =
    (parent: string) =>
    ({ id, label, icon }: SettingsTab) => ({ id, label: t(label), icon, tour: `tour-tab-${parent}/${id}` });

  const [first, ...others] = shown ? sectionsOf(shown.id) : [];
  const wrong = settingsFields.filter((field) => isWrong(field, (values[field.key] ?? '').trim()));
  const save = () => {
    const good = KEYS.filter((key) => !wrong.some((field) => field.key === key));
    return good.map((key) => writeSetting(key, values[key] ?? '')).every(Boolean) && wrong.length === 0;
  };
  const isUnsaved = () => KEYS.some((key) => (values[key] ?? '').trim() !== readSetting(key, '').trim());

  return (
    <div className={styles.panel}>
      <Tabs
        level="boxes"
        label={t(config.title)}
        tabs={tabs.map(named('config'))}
        selected={tabId}
        onSelect={(id) => chooseTab(`config/${id}`)}
      />
      {subTabs.length > 0 && shown && (
        <Tabs
          level="boxes"
          label={t(config.tabServices)}
          tabs={subTabs.map(named(`config/${tabId}`))}
          selected={shown.id}
          onSelect={(id) => chooseTab(`config/${tabId}/${id}`)}
        />
      )}
      <div>
        {tabId === 'general' && <LanguageSection />}
        {tabId === 'general' && <NightSection />}
        {first && <SettingsFieldSection fields={first} />}
        {tabId === 'charts' && <SaveBar wrong={wrong} isUnsaved={isUnsaved} onSave={save} />}
        {shown && panelsAt(`settings:${shown.id}`).length > 0 && (
          <Section>
            <PanelsAt place={`settings:${shown.id}`} />
          </Section>
        )}
        {others.map((fields) => (
          <SettingsFieldSection key={fields[0]?.key} fields={fields} />
        ))}
        {(tabId === 'general' || tabId === 'services') && (
          <SaveBar
            wrong={wrong}
            isUnsaved={isUnsaved}
            onSave={save}
            onResetAll={() => useSettingsDraft.setState(eachKey(defaultOf))}
          />
        )}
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

function NightSection() {
  const nightMode = useApp((s) => s.nightMode);
  const nightBrightness = useApp((s) => s.nightBrightness);
  const t = useText();
  const brightness = `${t(config.nightBrightness)} — ${Math.round(nightBrightness * 100)}%`;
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

interface SaveBarProps {
  /** Can't be saved as they are, also those in another tab. */
  wrong: readonly SettingsField[];
  isUnsaved: () => boolean;
  onSave: () => boolean;
  onResetAll?: () => void;
}

/** Says "Saved" only when every setting was. */
function SaveBar({ wrong, isUnsaved, onSave, onResetAll }: SaveBarProps) {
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
          {wrong.length > 0
            ? t(config.notSaved, { names: wrong.map(({ label }) => t(label)).join(', ') })
            : t(config.unsaved)}
        </div>
      )}
    </div>
  );
}
