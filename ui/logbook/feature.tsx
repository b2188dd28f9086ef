/*
 * Declares what the logbook adds to the app: a map layer and panel for replays, the tabs, the
 * panels in them and the tasks that run during a session. Each `view` imports its component only
 * when called, which keeps that code out of the initial load. Where `useShown` is given, it is a
 * hook on a store and decides on visibility.
 */
import { NotebookPen } from 'lucide-react';
import type { Feature } from '../core/feature';
import { beginLater } from '../core/kit/beginLater';
import { useOverlays } from '../core/session/overlays';
import { useUnseenWarning } from './copilot/useCopilot';
import { usePrintedLog } from './official/usePrintedLog';
import { useCrossingReplay } from './replay/useCrossingReplay';
import { logbook } from './texts';

/** Whether a crossing is being replayed. */
const useIsReplaying = () => useCrossingReplay((s) => s.entries.length > 0);

/** The automatic logbook with replay and copilot, and the official logbook for the authorities. */
export const feature: Feature = {
  layers: [
    {
      id: 'crossingReplay',
      order: 52,
      // `useIsReplaying` stands before `&&` so that it runs on each render. With `isOn` first, it
      // would be skipped while the overlay is off, and the order of hooks would change.
      useShown() {
        const isOn = useOverlays((s) => s.showCrossingReplay);
        return useIsReplaying() && isOn;
      },
      view: async () => (await import('./replay/CrossingReplayLayer')).CrossingReplayLayer,
    },
  ],
  tabs: [
    {
      id: 'logbook',
      order: 5,
      icon: NotebookPen,
      label: logbook.tab,
      description: logbook.tabDesc,
      useAlarm: useUnseenWarning,
    },
    { id: 'logbook/auto', order: 1, label: logbook.tabAuto, useAlarm: useUnseenWarning },
    { id: 'logbook/official', order: 2, label: logbook.tabOfficial },
  ],
  panels: [
    {
      id: 'crossingReplay',
      place: 'tab:logbook',
      order: 1,
      useShown: useIsReplaying,
      // Unlike the layer, this panel ignores `showCrossingReplay`: it stays for as long as a
      // replay has entries, even with the overlay switched off.
      view: async () => (await import('./replay/CrossingReplayPanel')).CrossingReplayPanel,
    },
    {
      id: 'logbook',
      place: 'tab:logbook/auto',
      order: 1,
      view: async () => (await import('./automatic/LogbookPanel')).LogbookPanel,
    },
    {
      id: 'officialLog',
      place: 'tab:logbook/official',
      order: 1,
      view: async () => (await import('./official/OfficialLogPanel')).OfficialLogPanel,
    },
    {
      id: 'printedLog',
      place: 'window-bottom',
      order: 1,
      // Shown only while a session is set for printing.
      useShown: () => usePrintedLog((s) => s.session !== null),
      view: async () => (await import('./official/OfficialLogPrintView')).PrintedLog,
    },
  ],
  session: [
    beginLater(async () => (await import('./automatic/useAutoLog')).openAutoLog),
    beginLater(async () => (await import('./crossings/useCrossingSummaries')).followCrossings),
    beginLater(async () => (await import('./copilot/followCopilot')).followCopilot),
  ],
};
