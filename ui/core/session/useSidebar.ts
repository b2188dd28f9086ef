import { create } from 'zustand';

interface Sidebar {
  isOpen: boolean;
  /** The selected child of each tab with tabs of its own. The sidebar itself has the key "". */
  chosen: Readonly<Record<string, string>>;
}

export const useSidebar = create<Sidebar>()(() => ({ isOpen: true, chosen: {} }));

export const openSidebar = () => useSidebar.setState({ isOpen: true });
export const closeSidebar = () => useSidebar.setState({ isOpen: false });

/** Window width from which the sidebar is beside the chart, not below it. `shell.module.css` has the same breakpoint. */
const BESIDE_PX = 1000;
export const isSidebarBelow = () => globalThis.innerWidth < BESIDE_PX;

/** Window width below which the page is laid out for a phone. Style sheets have the same breakpoint. */
const PHONE_PX = 600;
export const isPhoneWide = () => globalThis.innerWidth < PHONE_PX;

/** Window height up to which the sidebar below the chart gets most of it. `shell.module.css` has the same breakpoint. */
const LOW_PX = 600;
/** Whether there is room for the sidebar or for a panel over the chart, not for both: on a phone, or in a low window. */
export const hasRoomForOne = () => isPhoneWide() || (isSidebarBelow() && globalThis.innerHeight <= LOW_PX);

/** Id of the parent tab: "route" for "route/weather", "" for "route". */
export const parentOf = (tab: string) => tab.slice(0, Math.max(0, tab.lastIndexOf('/')));

/** Selects a tab and its parents. A closed sidebar stays closed. */
export function chooseTab(tab: string) {
  const choice: Record<string, string> = {};
  for (let id = tab; id; id = parentOf(id)) choice[parentOf(id)] = id;
  useSidebar.setState(({ chosen }) => ({ chosen: { ...chosen, ...choice } }));
}

/** Selects a tab and opens the sidebar. */
export function showTab(tab: string) {
  chooseTab(tab);
  openSidebar();
}

/** Resets a tab to the first of its children. */
export const forgetChoice = (tab: string) =>
  useSidebar.setState(({ chosen: { [tab]: _, ...chosen } }) => ({ chosen }));
