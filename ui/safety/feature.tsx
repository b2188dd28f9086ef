/*
 * Registers the chart layers, tabs, panels and session functions for alarms and distress as one
 * `Feature` object. Tabs and panels are tied by text: a panel whose `place` is `tab:` plus a tab's
 * id belongs to that tab, so the two must change together. `useShown`, `useBadge` and `useAlarm`
 * are hooks on the stores of the single alarms, so what is shown follows their state. Views come
 * in two kinds: those for a man overboard and the distress button are imported with this module,
 * the others are fetched by a dynamic import.
 */
import { Anchor, LifeBuoy, Sunrise } from 'lucide-react';
import { eagerView, type Feature } from '../core/feature';
import { onChangeOf } from '../core/kit/reportFaults';
import { useSidebar } from '../core/session/useSidebar';
import { openAnchorAlarm, toggleAnchorPanel, useAnchorAlarm } from './anchor/useAnchorAlarm';
import { useAnchorFigure } from './anchor/useAnchorFigure';
import { DscDistressButton } from './distress/DscDistressButton';
import { openVhfDsc } from './distress/useVhfDsc';
import { openGrounding, useGroundingDetection } from './grounding/useGroundingDetection';
import { openInterruptions } from './interruptions';
import { MobButton } from './mob/MobButton';
import { MobPanel } from './mob/MobPanel';
import { MobSearchLayer } from './mob/MobSearchLayer';
import { openManOverboard, useManOverboard } from './mob/useManOverboard';
import { anchorAlarm, emergencyTab, safety } from './texts';
import { isOverdue, openWatchkeeping, useWatchkeeping } from './watch/useWatchkeeping';
import { watches } from './watches/texts';

/** Makes the tab "Safety" open on its watch timer each time. Returns the unsubscribe function. */
function resetSafetyTab() {
  // The reset happens on leaving the tab, so a choice made while it is shown stays. The `setState`
  // below changes the same store, but "Safety" is already hidden by then, so `wasShown` is false
  // for that change and no loop arises.
  return onChangeOf(useSidebar, ({ chosen, isOpen }, before) => {
    // `chosen['']` holds the top-level tab, `chosen.safety` the tab chosen within "Safety".
    const wasShown = before.isOpen && before.chosen[''] === 'safety';
    // True both when the sidebar closes and when another top-level tab is chosen.
    if (wasShown && !(isOpen && chosen[''] === 'safety'))
      useSidebar.setState({ chosen: { ...chosen, safety: 'safety/watch' } });
  });
}

/** Alarms (man overboard, anchor, watch timer, grounding), distress calls, emergency navigation, watch schedules. */
export const feature: Feature = {
  layers: [
    {
      id: 'anchorWatch',
      order: 65,
      // Needs an anchor that is set; the panel `anchor` below also shows without one.
      useShown: () => useAnchorAlarm((s) => s.anchor !== null),
      view: async () => (await import('./anchor/AnchorWatchLayer')).AnchorWatchLayer,
    },
    {
      id: 'mobSearch',
      order: 66,
      // Stays for as long as there is an event, even while the panel `mob` is closed.
      useShown: () => useManOverboard((s) => s.event !== null),
      view: eagerView(MobSearchLayer),
    },
  ],
  tabs: [
    {
      id: 'emergency',
      order: 6,
      icon: Sunrise,
      label: emergencyTab.tab,
      description: emergencyTab.tabDesc,
    },
    { id: 'route/watch', order: 6, label: watches.tab },
    {
      id: 'safety',
      order: 7,
      icon: LifeBuoy,
      label: safety.tab,
      description: safety.tabDesc,
      useBadge: () => useGroundingDetection((s) => (s.detected ? 1 : 0)),
      useAlarm: () => useGroundingDetection((s) => s.detected),
    },
    {
      id: 'safety/watch',
      order: 1,
      label: safety.tabWatch,
      // `isOverdue` is itself the selector, so it receives the store's whole state.
      useAlarm: () => useWatchkeeping(isOverdue),
    },
    {
      id: 'safety/grounding',
      order: 2,
      label: safety.tabGrounding,
      useAlarm: () => useGroundingDetection((s) => s.detected),
    },
    { id: 'safety/distress', order: 4, label: safety.tabDistress },
  ],
  panels: [
    {
      id: 'anchorButton',
      place: 'top-bar',
      order: 30,
      view: async () => (await import('./anchor/AnchorButton')).AnchorButton,
    },
    {
      id: 'anchor',
      place: 'chart',
      order: 4,
      icon: Anchor,
      label: anchorAlarm.head,
      width: 300,
      // The open panel is needed before an anchor is set. Once one is set, the panel shows
      // whatever `isPanelOpen` says.
      useShown: () => useAnchorAlarm((s) => s.anchor !== null || s.isPanelOpen),
      useFigure: useAnchorFigure,
      close: toggleAnchorPanel,
      view: async () => (await import('./anchor/AnchorAlarmPanel')).AnchorAlarmPanel,
    },
    { id: 'mobButton', place: 'chart-buttons', order: 1, view: eagerView(MobButton) },
    { id: 'distressButton', place: 'chart-buttons', order: 2, view: eagerView(DscDistressButton) },
    {
      id: 'mob',
      place: 'over-chart',
      order: 100,
      // Both conditions count: closing the panel hides it without ending the event.
      useShown: () => useManOverboard((s) => s.event !== null && s.isPanelOpen),
      view: eagerView(MobPanel),
    },
    {
      id: 'emergencyNavigation',
      place: 'tab:emergency',
      order: 1,
      view: async () => (await import('./emergency/EmergencyNavigationPanel')).EmergencyNavigationPanel,
    },
    {
      id: 'watchSchedule',
      place: 'tab:route/watch',
      order: 1,
      view: async () => (await import('./watches/WatchSchedulePanel')).WatchSchedulePanel,
    },
    {
      id: 'watchkeeping',
      place: 'tab:safety/watch',
      order: 1,
      view: async () => (await import('./watch/WatchkeepingPanel')).WatchkeepingPanel,
    },
    {
      id: 'grounding',
      place: 'tab:safety/grounding',
      order: 1,
      // Only the panel waits for this import. The detection's store is imported at the top,
      // because the tabs' badge and alarms read it before the panel is ever opened.
      view: async () => (await import('./grounding/GroundingPanel')).GroundingPanel,
    },
    {
      id: 'distress',
      place: 'tab:safety/distress',
      order: 1,
      view: async () => (await import('./distress/VhfDscPanel')).VhfDscPanel,
    },
  ],
  session: [
    openManOverboard,
    openAnchorAlarm,
    openWatchkeeping,
    openGrounding,
    resetSafetyTab,
    openInterruptions,
    openVhfDsc,
  ],
};
