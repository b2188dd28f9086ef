/*
 * Draws a tree of tabs by recursion: `Contents` renders the panels of a tab and then `TabsWithin`,
 * which renders `Contents` again for the level below. At each level `useTabsIn` works out which
 * tabs are visible and which one is selected, from the choices that the sidebar's store keeps by
 * parent id. The components hold no selection of their own; a press on a tab goes to `chooseTab`.
 * The recursion ends at a tab without visible inner tabs.
 */
import { ChevronsDown, ChevronsUp, PanelRightClose } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import kit from '../core/kit/kit.module.css';
import { Tabs } from '../core/kit/Tabs';
import { foldOpenPanel } from '../core/session/chartPanels';
import { useBelowChart } from '../core/session/useBelowChart';
import { chooseTab, closeSidebar, hasRoomForOne, useSidebar } from '../core/session/useSidebar';
import { tabs, tabsIn } from './features';
import { PanelsAt } from './Registered';
import styles from './shell.module.css';
import { useTabStates } from './tabStates';
import { nav } from './texts';

/** The sidebar with its bar of tabs. Tabs can hold further tabs, up to three levels. */
export function Sidebar() {
  const t = useText();
  const { bar, selected } = useTabsIn('');
  const [isTall, setTall] = useState(false);
  useBelowChart(() => hasRoomForOne() && closeSidebar());
  // Runs once, when the sidebar is mounted: where only one of them has room, the open chart panel
  // gives way to the sidebar.
  useEffect(() => {
    if (hasRoomForOne()) foldOpenPanel();
  }, []);
  return (
    <aside className={styles.sidebar} aria-label={t(nav.sidebar)} data-tall={isTall || undefined}>
      <h2 className={kit.visuallyHidden}>{t(nav.sidebar)}</h2>
      <div className={styles.sidebarTabs}>
        <Tabs
          level="icons"
          label={t(nav.sidebar)}
          tour="tour-sidebar-tabs"
          tabs={bar}
          selected={selected}
          onSelect={chooseTab}
        />
        <div className={styles.sidebarButtons}>
          <div className={styles.onPhone}>
            <IconButton
              icon={isTall ? ChevronsDown : ChevronsUp}
              label={t(isTall ? nav.shrinkSidebar : nav.enlargeSidebar)}
              size={40}
              iconSize={20}
              onClick={() => setTall(!isTall)}
            />
          </div>
          <IconButton
            icon={PanelRightClose}
            label={t(nav.hideSidebar)}
            size={40}
            iconSize={20}
            onClick={closeSidebar}
          />
        </div>
      </div>
      <Contents parent="" selected={selected} className={styles.tabContent} />
      <PanelsAt place="sidebar" />
    </aside>
  );
}

/** The visible tabs inside a parent tab ("" for the sidebar itself), and the selected one's id. */
function useTabsIn(parent: string) {
  const t = useText();
  const chosen = useSidebar((s) => s.chosen[parent]);
  const states = useTabStates();
  const bar = tabsIn(parent).flatMap(({ id, icon, label, description }) => {
    // A tab without an entry in the states counts as shown; only an explicit `isShown: false`
    // takes it out of the bar.
    const { isShown = true, badge, dot, alarm } = states[id] ?? {};
    const tooltip = description && `${t(label)}\n${t(description)}`;
    return isShown ? { id, icon, label: t(label), badge, dot, alarm, tooltip, tour: `tour-tab-${id}` } : [];
  });
  // Falls back to the first visible tab if none was chosen or the chosen one is hidden. With "a"
  // and "b" visible and "c" chosen, "a" is selected. The stored choice is left alone, so "c" is
  // selected again once it is visible. With no visible tab the id is "".
  const selected = (bar.find(({ id }) => id === chosen) ?? bar[0])?.id ?? '';
  return { bar, selected };
}

interface ContentsProps {
  parent: string;
  selected: string;
  className?: string;
}

/** The content of the selected tab. Tabs with `keepsWorking` stay mounted, hidden, once they have been selected. */
function Contents({ parent, selected, className }: ContentsProps) {
  // A ref rather than state, because adding an id needs no further render. The set belongs to this
  // instance: when an outer tab is unmounted, its inner levels forget which tabs were selected.
  const selectedBefore = useRef(new Set<string>());
  selectedBefore.current.add(selected);
  return tabsIn(parent).map(({ id, keepsWorking }) => {
    const isSelected = id === selected;
    // Going from a tab with `keepsWorking` to one without leaves the first mounted but hidden.
    // Going back unmounts the second, which loses its state.
    if (!isSelected && !(keepsWorking && selectedBefore.current.has(id))) return null;
    return (
      <div key={id} role={parent ? undefined : 'tabpanel'} hidden={!isSelected} className={className}>
        <PanelsAt place={`tab:${id}`} />
        <TabsWithin parent={id} />
      </div>
    );
  });
}

/** The inner tabs of a tab, if it has any. A single one is shown without a bar. */
function TabsWithin({ parent }: { parent: string }) {
  const t = useText();
  const { bar, selected } = useTabsIn(parent);
  const label = tabs.find(({ id }) => id === parent)?.label;
  // No selected id means that no inner tab is visible, which is the case for a tab without any and
  // stops the recursion.
  if (!selected || !label) return null;
  return (
    <>
      {bar.length > 1 && (
        <Tabs
          level={parent.includes('/') ? 'boxes' : 'words'}
          label={t(label)}
          tabs={bar}
          selected={selected}
          onSelect={chooseTab}
        />
      )}
      <Contents parent={parent} selected={selected} className={styles.innerTab} />
    </>
  );
}
