import { openTrayIcon, type TrayIcon, type TrayLine } from './platform/trayIcon';

/** It stands in the system's panel, so it speaks the system's language. */
const speaksFrench = Intl.DateTimeFormat().resolvedOptions().locale.startsWith('fr');
const say = (english: string, french: string) => (speaksFrench ? french : english);

/** What the tray says of the local language model. */
const STATUS_LABELS: Readonly<Record<string, string>> = {
  starting: say('AI: Starting…', 'IA : Démarrage…'),
  downloading: say('AI: Downloading…', 'IA : Téléchargement…'),
  running: say('AI: Active', 'IA : Active'),
  stopped: say('AI: Stopped', 'IA : Arrêtée'),
  error: say('AI: Error', 'IA : Erreur'),
};

export interface TrayActions {
  showWindow(): void;
  quit(): void;
}

/** Of the language model, which can be there before the tray is. */
let state = 'stopped';
let tray: { icon: TrayIcon; actions: TrayActions } | null = null;

/** Does nothing on systems without a tray. */
export async function createTray(iconFile: string, actions: TrayActions): Promise<void> {
  const icon = await openTrayIcon(iconFile);
  if (!icon) return;
  tray = { icon, actions };
  updateTrayStatus(state);
}

/** Follows the state of the local language model. */
export function updateTrayStatus(newState: string): void {
  state = newState;
  tray?.icon.show(`Brivanta — ${STATUS_LABELS[state] ?? state}`, menuFor(state, tray.actions));
}

function menuFor(state: string, { showWindow, quit }: TrayActions): TrayLine[] {
  const line: TrayLine = {};
  return [
    { label: 'Brivanta' },
    line,
    { label: STATUS_LABELS[state] ?? say('AI: Unknown', 'IA : Inconnue') },
    line,
    { label: say('Open Brivanta', 'Ouvrir Brivanta'), run: showWindow },
    line,
    { label: say('Quit', 'Quitter'), run: quit },
  ];
}
