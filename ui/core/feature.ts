import type { LucideIcon } from 'lucide-react';
import type { ComponentType } from 'react';
import type { LatLng } from '../../common/sphere';
import type { Text } from './i18n/texts';
import type { Place as PlaceOnChart } from './kit/freePlace';

/**
 * A view whose code is loaded when it is first shown. It takes no properties: it reads the shared stores of
 * `ui/core/session` and its own feature's. `loaded` is the view itself if its code is there from the start, see `eagerView`.
 */
export type LoadView = (() => Promise<ComponentType>) & { loaded?: ComponentType };

/**
 * Makes a `LoadView` of a view that is already there: for the few views that the first script must contain, such as the MOB
 * button.
 */
export const eagerView = (view: ComponentType): LoadView => Object.assign(async () => view, { loaded: view });

/** A hook that returns true. The default for a feature's optional hooks, such as `useShown`. */
export const useTrue = () => true;

export type LayerCategoryId =
  'weather' | 'ship' | 'routing' | 'navigation' | 'safety' | 'currents' | 'fishing' | 'other';

export interface LayerSwitch {
  /** The key under which its state is stored: "show" and the layer's name. */
  key: string;
  category: LayerCategoryId;
  /** Sort order within the category; last without one. */
  order?: number;
  /** A hook that returns whether the switch is listed; by default it always is. */
  useOffered?: () => boolean;
  icon: LucideIcon;
  /** Colour of the switch while it is on: the one in which the layer is drawn. */
  colour: string;
  label: Text;
  tooltip: Text;
  /** Shown below the switch while it is on: the zoom it needs, what its colours mean. */
  hint?: Text;
  /** Shows the hint only below this zoom, where the layer draws nothing. */
  hintBelowZoom?: number;
  /** Marks the hint as a warning: for layers whose data has gaps, so that an empty sea isn't taken for a safe one. */
  hintWarns?: boolean;
  /** Small buttons beside the switch. */
  tools?: LoadView;
  /** Shown below the switch while it is on. */
  details?: LoadView;
}

export interface ChartLayer {
  id: string;
  /** Drawing order: higher numbers cover lower ones. Fractions are fine. */
  order: number;
  /** Without a switch the layer is always drawn or, with `useShown`, while that returns true. */
  switch?: LayerSwitch;
  /** Its name in messages about old or missing data; by default the switch's label. */
  name?: Text;
  /** A hook that returns whether the layer is drawn, in place of the switch's state. */
  useShown?: () => boolean;
  view: LoadView;
}

/** A tab of the sidebar. It appears with the first panel that a feature puts there. */
export interface Tab {
  /** The id of a nested tab begins with its parent's: `route/weather`. Three levels at most. */
  id: string;
  order: number;
  label: Text;
  icon?: LucideIcon;
  /** Explains the tab in its tooltip. */
  description?: Text;
  /** A hook that returns whether the tab is shown; by default it always is. */
  useShown?: () => boolean;
  /** A hook for the number in its corner, shown above 0. */
  useBadge?: () => number;
  /** A hook that marks the tab with a green dot: something in it is in use, such as a camera. */
  useDot?: () => boolean;
  /** A hook that marks the tab with an alarm sign: something in it needs attention now. */
  useAlarm?: () => boolean;
  /** Keeps its panels mounted while another tab is shown, so that their effects keep running. */
  keepsWorking?: boolean;
}

export type SettingsTabId =
  'general' | 'services' | 'charts' | 'offline' | 'ai' | 'boat' | 'apis' | 'diagnostics';

/** Where a panel is shown. A panel over the chart is a `ChartPanel` instead. */
export type Place =
  | 'legends' // a section of the panel "Legend", made with `Legend`
  | 'over-chart' // positions itself over the chart: dialogs, and what must be visible whatever panel is open
  | 'chart-foot' // at the chart's lower edge
  | 'chart-buttons' // the large buttons at the chart's right edge
  | 'below-chart' // between the chart and the window's lower edge
  | 'window-bottom' // across the window's lower edge, below the sidebar too
  | 'window-corner' // a card at the window's lower right, which the user can close
  | 'top-bar' // a tool at the window's upper right
  | 'sidebar' // at the foot of the sidebar, whichever tab is selected: appears there without moving any control
  | 'forecast-currents' // a section of the forecast panel
  | 'country' // a section of the open country's page; `useOpenCountry` returns that country
  | `tab:${string}` // a tab of the sidebar: `tab:route/weather`
  | `settings:${SettingsTabId}`; // a tab of the settings, after its first section

interface PanelRecord {
  id: string;
  /** Sort order: the lowest number is first. */
  order: number;
  /** The key of a layer's switch: the panel is shown while that is on. */
  switch?: string;
  /** A hook that returns whether the panel is shown, in place of the switch's state. */
  useShown?: () => boolean;
  view: LoadView;
}

/** The figure in a panel's head, with a warning sign if it needs attention. */
export interface HeadFigure {
  text: string;
  signal?: 'warn' | 'danger';
}

export interface PlacedPanel extends PanelRecord {
  place: Place;
}

/**
 * A panel over the chart. Its head, a button in the row at the chart's upper left, opens it; its view is loaded then.
 * While folded it keeps what was typed, but its effects are cleaned up: what must keep running belongs in a store.
 */
export interface ChartPanel extends PanelRecord {
  place: 'chart';
  icon: LucideIcon;
  /** Its name, on the head. */
  label: Text;
  /** Pixels; without it the panel is as wide as its content. */
  width?: number;
  /** A hook for the one figure or word that matters while it is folded: "23 m". Shown in the head, after the label. */
  useFigure?: () => HeadFigure | null;
  /** Small buttons in the head, usable while the panel is folded. */
  tools?: LoadView;
  /** What its close button does; by default that turns off `switch`. Without either the panel can only be folded. */
  close?: () => void;
  /** The head's `data-tour`, by which the discovery assistant points at it. */
  tour?: string;
  /**
   * Where the panel starts outside the row: open, at the position that `read` returns. If that is null, it starts in the row. `write`
   * gets each position to which the sailor drags it, `remove` is called when it is folded.
   */
  startsOut?: { read(): PlaceOnChart | null; write(place: PlaceOnChart): void; remove?(): void };
}

export type Panel = PlacedPanel | ChartPanel;

/** An item of the chart's context menu. `choose` gets the position that was clicked. */
export interface MenuItem {
  order: number;
  label: Text;
  icon: LucideIcon;
  choose(position: LatLng): void;
}

export interface SettingsField {
  /**
   * The key under which it is stored. One that ends in "-api-key", "-token" or "-password" is a secret: hidden while typed, in no
   * backup.
   */
  key: string;
  tab: SettingsTabId;
  /** The section's title. Fields with the same title form one section. */
  section: Text;
  /** Sort order: the lowest number is first. */
  order: number;
  label: Text;
  placeholder: Text;
  help?: Text;
  type?: 'text' | 'url';
  /** For a number: its unit. */
  unit?: string;
}

/** A harbour, an anchorage or a place of the user's own, as its card on the chart shows it. */
export interface CardPlace extends LatLng {
  name: string;
  kind: 'port' | 'marina' | 'anchorage' | 'other';
  /** Two letters, where it is known. */
  country?: string;
}

/**
 * A line or a small view in the card of every `CardPlace`, whichever feature draws the card. It returns null where it
 * has nothing to show.
 */
export interface CardView {
  id: string;
  /** Sort order: the lowest number is first. */
  order: number;
  /** Stands above everything else about the place. */
  isOnTop?: boolean;
  view: () => Promise<ComponentType<{ place: CardPlace }>>;
}

/** Something that the search finds by its name: a harbour, a country, a route. */
export interface SearchEntry extends LatLng {
  name: string;
  /** Other names by which it can be found: "Cap-Vert". */
  otherNames?: readonly string[];
  /** The parts of the world that it belongs to. It is found by their words too, after all places with such a name. */
  regions?: readonly string[];
  /**
   * Of names that match equally well, countries come first, then harbours and landmarks (capes and islands), then towns by their
   * population. Passages, voyages too, come after all others, because they begin with the same names.
   */
  kind: 'country' | 'harbour' | 'landmark' | 'town' | 'route' | 'waypoint' | 'passage';
  /** Of a town, roughly. */
  population?: number;
  /** What it is and where: "Port · France". Called only for the results that are shown. */
  about: () => string;
  /** The state that it lies in, also as people write it behind a name: "RI Rhode Island". */
  states?: string;
  /** Replaces the default action, which moves the chart there. */
  choose?: () => void;
  /** Opens its page, after the chart has moved there. The search calls it, "Go to" doesn't. */
  open?: () => void;
  /** Appends the place to the active route, or to a new one. */
  addToRoute?: () => void;
  /** A country's ports of entry, for who looks for a harbour by the country's name. */
  ports?: readonly SearchEntry[];
}

/** Returns all entries of a feature, unfiltered. Called at each keystroke, so it must be fast. */
export type Finder = () => readonly SearchEntry[];
export type LoadFinder = () => Promise<Finder>;

/**
 * What a feature adds to the program: the export `feature` of its `feature.tsx`, which the shell finds by itself. It is
 * loaded at the start, so it imports no views.
 */
export interface Feature {
  layers?: readonly ChartLayer[];
  /** Switches without a layer of their own: they change how another layer looks. */
  switches?: readonly LayerSwitch[];
  tabs?: readonly Tab[];
  panels?: readonly Panel[];
  menu?: readonly MenuItem[];
  settings?: readonly SettingsField[];
  cardViews?: readonly CardView[];
  finders?: readonly LoadFinder[];
  /** Background work for as long as the window is open. Each is called at the start and returns its clean-up. */
  session?: readonly (() => () => void)[];
}
