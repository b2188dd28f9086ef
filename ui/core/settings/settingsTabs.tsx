/*
 * Lays out the settings panel as plain data: tabs hold sections, sections hold fields, and a tab
 * may hold further tabs. Titles and labels are entries of `config`, while a field names only its
 * setting. The compiler checks these names against the settings and the table of texts, so a field
 * whose texts are missing doesn't compile. Nothing is drawn here and no value is kept.
 */
import {
  BrainCircuit,
  Map as Chart,
  CloudOff,
  Globe,
  type LucideIcon,
  Plug,
  Sailboat,
  Settings,
  Stethoscope,
} from 'lucide-react';
import type { Text } from '../i18n/texts';
import type { Setting } from './settings';
import { config } from './texts';

/** A setting can have a field once its label and placeholder stand in the table of texts. */
type FieldSetting = {
  /**
   * The union is tested as a whole: a name survives only if both texts are keys of `config`,
   * otherwise it becomes `never` and drops out of the result. `keelDepth` passes because
   * `keelDepth` and `keelDepthPlaceholder` both exist. A help text isn't required: `fuelLph` has
   * none.
   */
  [S in Setting]: S | `${S}Placeholder` extends keyof typeof config ? S : never;
}[Setting];

export interface SettingsField {
  setting: FieldSetting;
  /** A "key" opens an outside service and is hidden while it is typed. */
  type?: 'text' | 'url' | 'number' | 'key';
}

export interface SettingsSection {
  title: Text;
  fields: readonly SettingsField[];
}

/**
 * One set of ids for both levels: 'ai', 'boat', 'apis' and 'diagnostics' stand inside 'services'.
 */
export type SettingsTabId =
  'general' | 'services' | 'charts' | 'offline' | 'ai' | 'boat' | 'apis' | 'diagnostics';

export interface SettingsTab {
  id: SettingsTabId;
  label: Text;
  icon: LucideIcon;
  /**
   * Left out where the table has no fields to offer, as in 'offline' and 'diagnostics'.
   */
  sections?: readonly SettingsSection[];
  tabs?: readonly SettingsTab[];
}

/** What stands where. A tab shows up with its first section, or the first panel that a feature puts there. */
export const SETTINGS_TABS: readonly SettingsTab[] = [
  {
    id: 'general',
    label: config.tabGeneral,
    icon: Settings,
    sections: [
      {
        title: config.sectionEngine,
        fields: [
          { setting: 'fuelLph', type: 'number' },
          { setting: 'keelDepth', type: 'number' },
        ],
      },
    ],
  },
  {
    id: 'services',
    label: config.tabServices,
    icon: Plug,
    tabs: [
      {
        id: 'ai',
        label: config.servicesSubAi,
        icon: BrainCircuit,
        sections: [
          {
            title: config.sectionLlm,
            fields: [{ setting: 'llmEndpoint', type: 'url' }, { setting: 'llmModel' }],
          },
        ],
      },
      {
        id: 'boat',
        label: config.servicesSubBoat,
        icon: Sailboat,
        sections: [
          { title: config.sectionSignalK, fields: [{ setting: 'signalKEndpoint' }] },
          { title: config.sectionPypilot, fields: [{ setting: 'pypilotEndpoint' }] },
        ],
      },
      {
        id: 'apis',
        label: config.servicesSubApis,
        icon: Globe,
        sections: [
          { title: config.sectionOwm, fields: [{ setting: 'owmApiKey', type: 'key' }] },
          { title: config.sectionWorldTides, fields: [{ setting: 'worldTidesApiKey', type: 'key' }] },
        ],
      },
      { id: 'diagnostics', label: config.servicesSubDiagnostics, icon: Stethoscope },
    ],
  },
  {
    id: 'charts',
    label: config.tabCharts,
    icon: Chart,
    sections: [{ title: config.sectionShom, fields: [{ setting: 'shomApiKey', type: 'key' }] }],
  },
  { id: 'offline', label: config.tabOffline, icon: CloudOff },
];
