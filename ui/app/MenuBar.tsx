import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { MENUS, type MenuEntry } from '../../common/menu';
import { contentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { isTextField } from '../core/kit/UndoNotice';
import { undoLast } from '../core/kit/undo';
import { desktopBridge } from '../core/net/desktopBridge';
import { showTab } from '../core/session/useSidebar';
import { reportProblem } from '../core/store/problems';
import { SYSTEM } from '../core/system';
import { importGpxFile } from '../planning/gpx/importGpxFile';
import { endProgram } from '../safety/interruptions';
import styles from './menuBar.module.css';
import { useApp } from './state';
import { menu } from './texts';

/** Opens a file dialog for a GPX file. Must be called right after a user gesture, because browsers open no dialog otherwise. */
function importGpx() {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: '.gpx' });
  input.onchange = async () => {
    const [file] = input.files ?? [];
    if (!file) return;
    await importGpxFile(file);
    showTab('route');
  };
  input.click();
}

/** Opens the manual in a window of its own, which is red in night mode. */
function openManual() {
  const hash = useApp.getState().nightMode ? '#night' : '';
  window.open(`docs/${contentLanguage()}.html${hash}`);
}

/** Runs a menu entry. "Undo" restores what was deleted last. In a text field, or if nothing was deleted, it undoes typing. */
async function runEntry(entry: MenuEntry) {
  if (entry.id === 'importGpx') importGpx();
  else if (entry.id === 'documentation') openManual();
  else if (entry.id === 'undo' && !isTextField(document.activeElement) && undoLast()) return;
  else {
    const run =
      entry.id === 'quit' || entry.id === 'close'
        ? endProgram(entry.id)
        : desktopBridge()?.menu.run(entry.id);
    await run?.catch(({ message }: Error) =>
      reportProblem({ id: 'menu', text: menu.failed, values: { message } }),
    );
  }
}

/** Entries whose keyboard shortcut is handled here. The browser itself handles the others, such as Ctrl+C. */
const ENTRIES_WITH_SHORTCUT: readonly MenuEntry['id'][] = ['importGpx', 'quit'];
const entriesWithShortcut = MENUS.flatMap(({ entries }) => entries.filter((entry) => entry !== null)).filter(
  ({ id }) => ENTRIES_WITH_SHORTCUT.includes(id),
);

const isMac = SYSTEM === 'macos';
const shortcutText = (keys: string) => keys.replace('Mod', isMac ? '⌘' : 'Ctrl');

function useMenuShortcuts() {
  useEffect(() => {
    const onKey = (event: globalThis.KeyboardEvent) => {
      if (!(isMac ? event.metaKey : event.ctrlKey)) return;
      const pressedKeys = `Mod+${event.key.toUpperCase()}`;
      const entry = entriesWithShortcut.find(
        (candidate) => 'keys' in candidate && candidate.keys === pressedKeys,
      );
      if (!entry) return;
      event.preventDefault();
      runEntry(entry);
    };
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, []);
}

/** The desktop program's menu. A click doesn't move the focus, so that "Paste" pastes into the focused field. */
export function MenuBar() {
  const t = useText();
  const bar = useRef<HTMLElement>(null);
  const [open, setOpen] = useState<string | null>(null);
  useMenuShortcuts();
  useEffect(() => {
    if (!open) return;
    const onPress = ({ target }: Event) => bar.current?.contains(target as Node) || setOpen(null);
    // Listens on the window, because the focus stays elsewhere while the menu is open.
    const onKey = (event: globalThis.KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      event.preventDefault();
      setOpen(null);
    };
    window.addEventListener('pointerdown', onPress, true);
    window.addEventListener('keydown', onKey, true);
    return () => {
      window.removeEventListener('pointerdown', onPress, true);
      window.removeEventListener('keydown', onKey, true);
    };
  }, [open]);

  function onKeyDown(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const buttons = [...(bar.current?.querySelectorAll('button') ?? [])];
    buttons[buttons.indexOf(event.target as HTMLButtonElement) + step]?.focus();
  }

  return (
    <nav
      ref={bar}
      className={styles.bar}
      onKeyDown={onKeyDown}
      onMouseDown={(event) => event.preventDefault()}
    >
      {MENUS.map(({ id, label, entries }) => (
        <div key={id} className={styles.menu}>
          <button
            type="button"
            aria-haspopup="menu"
            aria-expanded={open === id}
            onClick={() => setOpen(open === id ? null : id)}
            onPointerEnter={() => open && setOpen(id)}
          >
            {t(label)}
          </button>
          {open === id && (
            <div role="menu" aria-label={t(label)} className={styles.entries}>
              {entries.map((entry, index) =>
                entry === null ? (
                  <hr key={index} />
                ) : (
                  <button
                    key={entry.id}
                    type="button"
                    role="menuitem"
                    onClick={() => {
                      setOpen(null);
                      runEntry(entry);
                    }}
                  >
                    {t(entry.label)}
                    {'keys' in entry && <kbd>{shortcutText(entry.keys)}</kbd>}
                  </button>
                ),
              )}
            </div>
          )}
        </div>
      ))}
    </nav>
  );
}
