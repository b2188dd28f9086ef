import { NotebookPen } from 'lucide-react';
import type { Feature } from '../core/feature';
import { openAutoLog } from './automatic/useAutoLog';
import { usePrintedLog } from './official/usePrintedLog';
import { logbook } from './texts';

/** What the boat writes down by itself, and what its watch writes for the authorities. */
export const feature: Feature = {
  tabs: [
    { id: 'logbook', order: 5, icon: NotebookPen, label: logbook.tab, description: logbook.tabDesc },
    { id: 'logbook/auto', order: 1, label: logbook.tabAuto },
    { id: 'logbook/official', order: 2, label: logbook.tabOfficial },
  ],
  panels: [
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
      useShown: () => usePrintedLog((s) => s.session !== null),
      view: async () => (await import('./official/OfficialLogPrintView')).PrintedLog,
    },
  ],
  session: [openAutoLog],
};
