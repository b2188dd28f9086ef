import { NotebookPen } from 'lucide-react';
import type { Feature } from '../core/feature';
import { openAutoLog } from './automatic/useAutoLog';
import { logbook } from './texts';

/** What the boat writes down by itself. */
export const feature: Feature = {
  tabs: [{ id: 'logbook', order: 5, icon: NotebookPen, label: logbook.tab, description: logbook.tabDesc }],
  panels: [
    {
      id: 'logbook',
      place: 'tab:logbook',
      order: 2,
      view: async () => (await import('./automatic/LogbookPanel')).LogbookPanel,
    },
  ],
  session: [openAutoLog],
};
