import type { LucideIcon } from 'lucide-react';
import type { ComponentType } from 'react';
import type { LatLng } from '../../common/sphere';
import type { Text } from './i18n/texts';
import type { Place as PlaceOnChart } from './kit/freePlace';

/**
 * A view whose code is loaded when it is first shown. It takes no properties: it reads the shared stores of
 * `ui/core/session` and its own feature's.
 */
export type LoadView = (() => Promise<ComponentType>) & { loaded?: ComponentType };

/** For the few views that must respond at once, whatever the program does: they come with its first script. */
export const eagerView = (view: ComponentType): LoadView => Object.assign(async () => view, { loaded: view });

export type LayerCategoryId =
  'weather' | 'ship' | 'routing' | 'navigation' | 'safety' | 'currents' | 'fishing' | 'other';

export interface LayerSwitch {
  /** Its name in stored sets of switches: "show" and the layer. */
  key: string;
  category: LayerCategoryId;
  /** Its place in the category; without one it stands last. */
  order?: number;
  /** A hook, for a switch that isn't always offered. */
  useOffered?: () => boolean;
  icon: LucideIcon;
  /** Marks the switch while it is on, as the layer is drawn on the chart. */
  colour: string;
  label: Text;
  tooltip: Text;
  /** Stands below the switch while it is on: the zoom it needs, what its colours mean. */
  hint?: Text;
  /** The hint stands only while the chart is farther out, where the layer draws nothing. */
  hintBelowZoom?: number;
  /** The hint tells where a missing mark doesn't mean that nothing is there. */
  hintWarns?: boolean;
  /** Small buttons beside the switch. */
  tools?: LoadView;
  /** Stands below the switch while it is on. */
  details?: LoadView;
}

export interface ChartLayer {
  id: string;
  /** Its place in the drawing order: higher numbers cover lower ones. Fractions are fine. */
  order: number;
  /** Without one the layer is always there, or while `useShown` says so. */
  switch?: LayerSwitch;
  /** What the chart calls it when its data is old or missing; the switch's label, unless there is a better word. */
  name?: Text;
  /** A hook that decides in place of the switch, for a layer that appears for another reason than that alone. */
  useShown?: () => boolean;
  view: LoadView;
}

/** A tab of the sidebar. It appears with the first panel that a feature puts there. */
export interface Tab {
  /** A tab that stands in another one has that one's id before its own: `route/weather`. Three levels at most. */
  id: string;
  order: number;
  label: Text;
  icon?: LucideIcon;
  /** Explains the tab in its tooltip. */
  description?: Text;
  /** A hook, for a tab that isn't always there. */
  useShown?: () => boolean;
  /** A hook for the number in its corner, shown above 0. */
  useBadge?: () => number;
  /** A hook that marks the tab with a green dot, for something of the sailor's that stands there. */
  useDot?: () => boolean;
  /** A hook that marks the tab with a red light, for what has to be seen to now. */
  useAlarm?: () => boolean;
  /** Its panels go on with their work while another tab is shown. */
  keepsWorking?: boolean;
}

export type SettingsTabId =
  'general' | 'services' | 'charts' | 'offline' | 'ai' | 'boat' | 'apis' | 'diagnostics';

/** Where a panel can stand, besides the chart's row of heads. */
export type Place =
  | 'legends' // a section of the panel "Legend", made with `Legend`
  | 'over-chart' // draws itself over the chart: a dialog, and what must be seen whatever is open
  | 'chart-foot' // at the chart's lower edge
  | 'chart-buttons' // the large buttons at the chart's right edge
  | 'below-chart' // between the chart and the window's lower edge
  | 'window-bottom' // across the window's lower edge, below the sidebar too
  | 'window-corner' // a card at the window's lower right, which the sailor can put away
  | 'top-bar' // a tool at the window's upper right
  | 'sidebar' // at the sidebar's foot, where it moves no control: what must be seen whatever is chosen there
  | 'forecast-currents' // unfolds in the forecast's panel
  | 'country' // a section of the open country's page, which `useDestination` names
  | `tab:${string}` // a tab of the sidebar: `tab:route/weather`
  | `settings:${SettingsTabId}`; // a tab of the settings, after its first section

interface PanelRecord {
  id: string;
  /** Lower numbers stand first. */
  order: number;
  /** The switch of a layer that the panel comes and goes with. */
  switch?: string;
  /** A hook that decides in place of the switch, for a panel that appears for another reason. */
  useShown?: () => boolean;
  view: LoadView;
}

/** What a head tells: in words, and with a sign when it is to be looked at. */
export interface HeadFigure {
  text: string;
  signal?: 'warn' | 'danger';
}

export interface PlacedPanel extends PanelRecord {
  place: Place;
}

/**
 * A panel over the chart. Its head appears by itself in the row at the chart's upper left, and a press on that opens it:
 * until then its view isn't loaded. Folded it keeps what was typed, but its effects end: what must go on lives in a store.
 */
export interface ChartPanel extends PanelRecord {
  place: 'chart';
  icon: LucideIcon;
  /** Its name, on the head. */
  label: Text;
  /** Pixels; without it the panel is as wide as its content. */
  width?: number;
  /** A hook for the one figure or word that matters while it is folded: "23 m". The head's name ends with it. */
  useFigure?: () => HeadFigure | null;
  /** Small buttons in the head, for what has to be in reach while it is folded. */
  tools?: LoadView;
  /** Ends what the panel is there for, in place of its switch. Without either the panel can only be folded. */
  close?: () => void;
  /** The anchor by which a tour points at the head. */
  tour?: string;
  /** It begins pulled out of the row, where it stood at the last start. Null: at the chart's upper right. */
  startsOut?: { read(): PlaceOnChart | null; write(place: PlaceOnChart): void };
}

export type Panel = PlacedPanel | ChartPanel;

export interface MenuItem {
  order: number;
  label: Text;
  icon: LucideIcon;
  choose(at: LatLng): void;
}

export interface SettingsField {
  /** The key under which it is stored. One that ends in "-api-key" is a secret: hidden while typed, in no backup. */
  key: string;
  tab: SettingsTabId;
  /** The section's title; fields with the same one stand together. */
  section: Text;
  /** Lower numbers stand first. */
  order: number;
  label: Text;
  placeholder: Text;
  help?: Text;
  type?: 'text' | 'url' | 'number';
}

/** A harbour, an anchorage or a place of the sailor's own, as any card of it on the chart knows it. */
export interface CardPlace extends LatLng {
  name: string;
  kind: 'port' | 'marina' | 'anchorage' | 'other';
  /** Two letters, where it is known. */
  country?: string;
}

/**
 * A line or a small view in the card of every such place, whichever feature draws the card. It returns null where it
 * has nothing to say, and then takes no room.
 */
export interface CardView {
  id: string;
  /** Lower numbers stand first. */
  order: number;
  view: () => Promise<ComponentType<{ place: CardPlace }>>;
}

/** Something with a name and a place. */
export interface SearchEntry extends LatLng {
  name: string;
  /** Names that it is found by too: "Cap-Vert". */
  otherNames?: readonly string[];
  /** What it is and where: "Port · France". Asked only of what is shown. */
  about: () => string;
  /** What choosing it does in place of flying there. */
  choose?: () => void;
  /** Shows the page that it has, besides. "Go to" only flies there. */
  open?: () => void;
}

/** Returns all that a feature can find, whatever is searched. Called at each keystroke, so it must be fast. */
export type Finder = () => readonly SearchEntry[];
export type LoadFinder = () => Promise<Finder>;

/**
 * What a feature adds to the program: the export `feature` of its `feature.tsx`, which the shell finds by itself. It
 * loads at the start, so it holds no drawing code.
 */
export interface Feature {
  layers?: readonly ChartLayer[];
  /** Switches that change how a layer looks, and have no layer of their own. */
  switches?: readonly LayerSwitch[];
  tabs?: readonly Tab[];
  panels?: readonly Panel[];
  menu?: readonly MenuItem[];
  settings?: readonly SettingsField[];
  cardViews?: readonly CardView[];
  finders?: readonly LoadFinder[];
  /** Each runs for as long as the window is open: called at the start, it returns its clean-up. */
  session?: readonly (() => () => void)[];
}
