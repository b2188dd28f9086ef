import { openTrayIcon, type TrayIcon, type TrayLine } from './platform/trayIcon';

/** The tray icon uses the system's language, as the panel around it does. */
const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');
const translated = (english: string, french: string) => (speaksFrench ? french : english);

/** Tray texts for the states of the local language model. */
const STATUS_LABELS: Readonly<Record<string, string>> = {
  starting: translated('AI: Starting…', 'IA : Démarrage…'),
  downloading: translated('AI: Downloading…', 'IA : Téléchargement…'),
  running: translated('AI: Active', 'IA : Active'),
  stopped: translated('AI: Stopped', 'IA : Arrêtée'),
  error: translated('AI: Error', 'IA : Erreur'),
};

export interface TrayActions {
  showWindow(): void;
  quit(): void;
}

/** State of the language model. Kept here because the model can start before the tray exists. */
let state = 'stopped';
/** The program's only tray icon. */
let tray: { icon: TrayIcon; actions: TrayActions } | null = null;

/** Shows the tray icon. Does nothing on systems without a tray. */
export async function createTray(iconFile: string, actions: TrayActions): Promise<void> {
  const icon = await openTrayIcon(iconFile);
  if (!icon) return;
  tray = { icon, actions };
  updateTrayStatus(state);
}

/** Shows a new state of the local language model. */
export function updateTrayStatus(newState: string): void {
  state = newState;
  tray?.icon.show(`Brivanta — ${STATUS_LABELS[state] ?? state}`, menuFor(state, tray.actions));
}

function menuFor(state: string, { showWindow, quit }: TrayActions): TrayLine[] {
  const separator: TrayLine = {};
  return [
    { label: 'Brivanta' },
    separator,
    { label: STATUS_LABELS[state] ?? translated('AI: Unknown', 'IA : Inconnue') },
    separator,
    { label: translated('Open Brivanta', 'Ouvrir Brivanta'), run: showWindow },
    separator,
    { label: translated('Quit', 'Quitter'), run: quit },
  ];
}
