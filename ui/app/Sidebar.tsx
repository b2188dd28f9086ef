import { PanelRightClose } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { Boundary } from '../core/kit/Boundary';
import { IconButton } from '../core/kit/IconButton';
import { lazyView } from '../core/kit/lazyView';
import { Empty } from '../core/kit/phases';
import { Tabs } from '../core/kit/Tabs';
import { useUserRoutes } from '../planning/routes/useUserRoutes';
import { closeSidebar, selectTab } from './actions';
import { RouteTab } from './RouteTab';
import styles from './shell.module.css';
import { SIDEBAR_TABS, type SidebarTab } from './sidebarTabs';
import { useApp } from './state';
import { nav, tabs } from './texts';
import { ZoneTab } from './ZoneTab';

const SettingsTab = lazyView(async () => (await import('./SettingsTab')).SettingsTab);

/** The content of each tab that has some. The route tab stands apart: it keeps its work while hidden. */
const CONTENT: Partial<Record<SidebarTab, React.ComponentType>> = {
  zone: ZoneTab,
  config: SettingsTab,
};

export function Sidebar() {
  const t = useText();
  const selected = useApp((s) => s.sidebarTab);
  const routeCount = useUserRoutes((s) => s.routes.length);
  const badges: Partial<Record<SidebarTab, number>> = { route: routeCount };
  const Content = CONTENT[selected];
  return (
    <aside className={styles.sidebar} aria-label={t(nav.sidebar)}>
      <div className={styles.sidebarTabs}>
        <Tabs
          level="icons"
          label={t(nav.sidebar)}
          tour="tour-sidebar-tabs"
          selected={selected}
          onSelect={selectTab}
          tabs={SIDEBAR_TABS.map(({ id, icon, label, description }) => {
            const isEmpty = id !== 'route' && !CONTENT[id];
            return {
              id,
              icon,
              label: t(label),
              badge: badges[id],
              faded: isEmpty,
              tooltip: [label, description, ...(isEmpty ? [tabs.notYet] : [])]
                .map((text) => t(text))
                .join('\n'),
              tour: `tour-tab-${id}`,
            };
          })}
        />
        <IconButton
          icon={PanelRightClose}
          label={t(nav.hideSidebar)}
          size={40}
          iconSize={20}
          onClick={closeSidebar}
        />
      </div>
      <div className={styles.tabContent} role="tabpanel" hidden={selected !== 'route'}>
        <Boundary>
          <RouteTab />
        </Boundary>
      </div>
      {selected !== 'route' && (
        <div className={styles.tabContent} role="tabpanel">
          {Content ? (
            <Boundary key={selected}>
              <Content />
            </Boundary>
          ) : (
            <Empty>{t(tabs.notYet)}</Empty>
          )}
        </div>
      )}
    </aside>
  );
}
