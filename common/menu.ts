// The program's menu: the page draws it, and the host carries out some of its entries.

type Label = readonly [english: string, french: string];

interface Entry {
  id: string;
  label: Label;
  /** Carried out by the host; entries without it by the page. */
  host?: true;
  /** Shortcut. "Mod" is Command on a Mac and Ctrl elsewhere. */
  keys?: string;
}

/** The program's menus from left to right. Null is a separator line. */
export const MENUS = [
  {
    id: 'file',
    label: ['File', 'Fichier'],
    entries: [
      { id: 'importGpx', label: ['Import GPX…', 'Importer GPX…'], keys: 'Mod+O' },
      null,
      { id: 'quit', label: ['Quit', 'Quitter'], host: true, keys: 'Mod+Q' },
    ],
  },
  {
    id: 'edit',
    label: ['Edit', 'Édition'],
    entries: [
      { id: 'undo', label: ['Undo', 'Annuler'], host: true, keys: 'Mod+Z' },
      { id: 'redo', label: ['Redo', 'Rétablir'], host: true, keys: 'Mod+Shift+Z' },
      null,
      { id: 'cut', label: ['Cut', 'Couper'], host: true, keys: 'Mod+X' },
      { id: 'copy', label: ['Copy', 'Copier'], host: true, keys: 'Mod+C' },
      { id: 'paste', label: ['Paste', 'Coller'], host: true, keys: 'Mod+V' },
      { id: 'selectAll', label: ['Select all', 'Tout sélectionner'], host: true, keys: 'Mod+A' },
    ],
  },
  {
    id: 'view',
    label: ['View', 'Affichage'],
    entries: [
      { id: 'reload', label: ['Reload', 'Recharger'], host: true, keys: 'Mod+R' },
      {
        id: 'forceReload',
        label: ['Force reload', 'Forcer le rechargement'],
        host: true,
        keys: 'Mod+Shift+R',
      },
      // Does the same as `developerTools` in the menu "Help", which shows the shortcut.
      { id: 'toggleDevTools', label: ['Developer tools', 'Outils de développement'], host: true },
      null,
      { id: 'resetZoom', label: ['Actual size', 'Taille réelle'], host: true, keys: 'Mod+0' },
      { id: 'zoomIn', label: ['Zoom in', 'Zoom avant'], host: true, keys: 'Mod++' },
      { id: 'zoomOut', label: ['Zoom out', 'Zoom arrière'], host: true, keys: 'Mod+-' },
      null,
      { id: 'toggleFullScreen', label: ['Full screen', 'Plein écran'], host: true, keys: 'F11' },
    ],
  },
  {
    id: 'window',
    label: ['Window', 'Fenêtre'],
    entries: [
      { id: 'minimise', label: ['Minimise', 'Réduire'], host: true },
      // "Zoom" is the macOS term for maximising a window.
      { id: 'maximise', label: ['Zoom', 'Agrandir'], host: true },
      { id: 'close', label: ['Close', 'Fermer'], host: true, keys: 'Mod+W' },
    ],
  },
  {
    id: 'help',
    label: ['Help', 'Aide'],
    entries: [
      { id: 'documentation', label: ['Documentation', 'Documentation'] },
      null,
      {
        id: 'developerTools',
        label: ['Developer tools', 'Outils de développement'],
        host: true,
        keys: 'Mod+Shift+I',
      },
    ],
  },
] as const satisfies readonly { id: string; label: Label; entries: readonly (Entry | null)[] }[];

export type MenuEntry = NonNullable<(typeof MENUS)[number]['entries'][number]>;

/** Ids of the entries that the host carries out. */
export type HostMenuEntry = Extract<MenuEntry, { host: true }>['id'];
