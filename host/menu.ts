/*
 * Turns the name of a menu entry into one call on the given window. `runMenuEntry` looks the name
 * up in a fixed table and waits for the action, so a failed window call rejects for its caller
 * too.
 */
import type { HostMenuEntry } from '../common/menu';
import type { AppWindow } from './platform/appWindow';

type Act = (window: AppWindow) => Promise<void>;

/** Actions of the menu entries that the page can't carry out itself. The page draws the menu. */
const ACTIONS: Record<HostMenuEntry, Act> = {
  quit: (window) => window.close(),
  undo: (window) => window.edit('undo'),
  redo: (window) => window.edit('redo'),
  cut: (window) => window.edit('cut'),
  copy: (window) => window.edit('copy'),
  paste: (window) => window.edit('paste'),
  selectAll: (window) => window.edit('selectAll'),
  reload: (window) => window.reload(false),
  forceReload: (window) => window.reload(true),
  toggleDevTools: (window) => window.toggleDeveloperTools(),
  resetZoom: (window) => window.press('resetZoom'),
  zoomIn: (window) => window.press('zoomIn'),
  zoomOut: (window) => window.press('zoomOut'),
  // Choosing this a second time puts the window back to normal.
  toggleFullScreen: (window) => window.toggleState('fullscreen'),
  minimise: (window) => window.toggleState('minimized'),
  maximise: (window) => window.toggleState('maximized'),
  close: (window) => window.close(),
  developerTools: (window) => window.toggleDeveloperTools(),
};

/** Throws for an entry that doesn't exist. */
export async function runMenuEntry(entry: HostMenuEntry, window: AppWindow): Promise<void> {
  // Types don't exist at run time, and a plain lookup would also find inherited names such as
  // `toString`.
  if (!Object.hasOwn(ACTIONS, entry)) throw new Error(`No such menu entry: ${entry}`);
  await ACTIONS[entry](window);
}
