/*
 * Lays out the settings as a tree of tabs, each with an id, a bilingual label and an icon. The
 * language model's fields name the id `ai`, which sits one level down, inside `services`.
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
import type { SettingsTabId } from '../../core/feature';
import type { Text } from '../../core/i18n/texts';
import { config } from './texts';

export interface SettingsTab {
  /**
   * Also part of paths: the report of an interrupted restore opens `config/offline`, so rename an
   * id there too.
   */
  id: SettingsTabId;
  label: Text;
  icon: LucideIcon;
  /**
   * Left out on a tab without tabs of its own.
   */
  tabs?: readonly SettingsTab[];
}

/** The tabs of the settings. One without fields or panels isn't shown. */
export const SETTINGS_TABS: readonly SettingsTab[] = [
  { id: 'general', label: config.tabGeneral, icon: Settings },
  {
    id: 'services',
    label: config.tabServices,
    icon: Plug,
    tabs: [
      { id: 'ai', label: config.servicesSubAi, icon: BrainCircuit },
      { id: 'boat', label: config.servicesSubBoat, icon: Sailboat },
      { id: 'apis', label: config.servicesSubApis, icon: Globe },
      { id: 'diagnostics', label: config.servicesSubDiagnostics, icon: Stethoscope },
    ],
  },
  { id: 'charts', label: config.tabCharts, icon: Chart },
  { id: 'offline', label: config.tabOffline, icon: CloudOff },
];
