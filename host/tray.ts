import { openTrayIcon, type TrayIcon, type TrayLine } from './platform/trayIcon';

/** What the tray says of the local language model. */
const STATUS_LABELS: Readonly<Record<string, string>> = {
  starting: 'IA: Demarrage...',
  downloading: 'IA: Telechargement...',
  running: 'IA: Active',
  stopped: 'IA: Arretee',
  error: 'IA: Erreur',
};

export interface TrayActions {
  showWindow(): void;
  quit(): void;
}

let tray: { icon: TrayIcon; actions: TrayActions } | null = null;

/** Does nothing on systems without a tray. */
export async function createTray(iconFile: string, actions: TrayActions): Promise<void> {
  const icon = await openTrayIcon(iconFile);
  if (!icon) return;
  tray = { icon, actions };
  icon.show('Brivanta', menuFor('stopped', actions));
}

/** Follows the state of the local language model. */
export function updateTrayStatus(state: string): void {
  tray?.icon.show(`Brivanta — ${STATUS_LABELS[state] ?? state}`, menuFor(state, tray.actions));
}

function menuFor(state: string, { showWindow, quit }: TrayActions): TrayLine[] {
  const line: TrayLine = {};
  return [
    { label: 'Brivanta' },
    line,
    { label: STATUS_LABELS[state] ?? 'IA: Inconnue' },
    line,
    { label: 'Ouvrir Brivanta', run: showWindow },
    line,
    { label: 'Quitter', run: quit },
  ];
}
