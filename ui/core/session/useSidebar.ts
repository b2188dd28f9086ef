import { create } from 'zustand';

interface Sidebar {
  isOpen: boolean;
  /** The chosen tab of the sidebar, under "", and of each tab that has tabs of its own. */
  chosen: Readonly<Record<string, string>>;
}

export const useSidebar = create<Sidebar>()(() => ({ isOpen: true, chosen: {} }));

export const openSidebar = () => useSidebar.setState({ isOpen: true });
export const closeSidebar = () => useSidebar.setState({ isOpen: false });

/** Below this width the sidebar stands under the chart and takes half of its height, as `shell.module.css` has it. */
const BESIDE_PX = 1000;
export const isSidebarBelow = () => globalThis.innerWidth < BESIDE_PX;

/** The tab that another one stands in: "route" for "route/weather", "" for "route". */
export const parentOf = (tab: string) => tab.slice(0, Math.max(0, tab.lastIndexOf('/')));

/** Chooses a tab, and those that it stands in. A closed sidebar stays closed. */
export function chooseTab(tab: string) {
  const choice: Record<string, string> = {};
  for (let id = tab; id; id = parentOf(id)) choice[parentOf(id)] = id;
  useSidebar.setState(({ chosen }) => ({ chosen: { ...chosen, ...choice } }));
}

/** For what the sailor has just asked to see. */
export function showTab(tab: string) {
  chooseTab(tab);
  openSidebar();
}

/** The tab shows the first of its own tabs again. */
export const forgetChoice = (tab: string) =>
  useSidebar.setState(({ chosen: { [tab]: _, ...chosen } }) => ({ chosen }));
