/*
 * Defines the sidebar's tabs and the tabs within the route tab as constant lists, and derives the
 * types of their ids from them. The lists are thus the single source: adding an entry also widens
 * its type. `as const` keeps the literal ids, while `satisfies` checks the shape of the entries
 * without widening them to `string`.
 */
import {
  BookOpenText,
  Bot,
  Fish,
  LifeBuoy,
  type LucideIcon,
  Map as MapIcon,
  MapPin,
  Route,
  ScanEye,
  Settings,
  Sunrise,
  Umbrella,
} from 'lucide-react';
import type { Text } from '../core/i18n/texts';
import { routeTabs, tabs } from './texts';

/** The sidebar's tabs, in the order of its bar. */
export const SIDEBAR_TABS = [
  { id: 'zone', icon: MapIcon, label: tabs.chart, description: tabs.chartDesc },
  { id: 'route', icon: Route, label: tabs.routes, description: tabs.routesDesc },
  { id: 'destinations', icon: MapPin, label: tabs.destinations, description: tabs.destinationsDesc },
  { id: 'agent', icon: Bot, label: tabs.agent, description: tabs.agentDesc },
  { id: 'logbook', icon: BookOpenText, label: tabs.logbook, description: tabs.logbookDesc },
  { id: 'emergency', icon: Sunrise, label: tabs.emergency, description: tabs.emergencyDesc },
  { id: 'safety', icon: LifeBuoy, label: tabs.safety, description: tabs.safetyDesc },
  { id: 'shelter', icon: Umbrella, label: tabs.shelter, description: tabs.shelterDesc },
  { id: 'shipDetection', icon: ScanEye, label: tabs.shipDetection, description: tabs.shipDetectionDesc },
  { id: 'atlas', icon: Fish, label: tabs.atlas, description: tabs.atlasDesc },
  { id: 'config', icon: Settings, label: tabs.config, description: tabs.configDesc },
] as const satisfies readonly { id: string; icon: LucideIcon; label: Text; description: Text }[];

/**
 * The union of the ids above, such as `'zone' | 'route'` and so on. Renaming an id makes typed
 * uses of the old one fail to compile, but not paths in plain strings.
 */
export type SidebarTab = (typeof SIDEBAR_TABS)[number]['id'];

/** The route tab's own tabs. */
export const ROUTE_SUB_TABS = [
  { id: 'route', label: routeTabs.route },
  { id: 'stats', label: routeTabs.stats },
  { id: 'weather', label: routeTabs.weather },
  { id: 'routing', label: routeTabs.routing },
] as const satisfies readonly { id: string; label: Text }[];

/**
 * Comes to `'route' | 'stats' | 'weather' | 'routing'`. Its `route` is distinct from the sidebar
 * tab of the same id.
 */
export type RouteSubTab = (typeof ROUTE_SUB_TABS)[number]['id'];
