/*
 * Shows one of two panels about the selected ocean zone, with the choice between them and the
 * month kept in the app's store. The tabs appear only when a zone is found. Without one, the
 * climate panel is rendered with an empty zone, whatever sub-tab is stored.
 */
import { useText } from '../core/i18n/texts';
import { lazyView } from '../core/kit/lazyView';
import { Tabs } from '../core/kit/Tabs';
import { findZoneById, zoneMonthData } from '../geo/climate/oceanZones';
import { ZoneClimatePanel } from '../geo/climate/ZoneClimatePanel';
import { clearZone, selectZoneSubTab, setMonth } from './actions';
import { useApp } from './state';
import { tabs, zoneTabs } from './texts';

const ZoneIntelPanel = lazyView(async () => (await import('../geo/climate/ZoneIntelPanel')).ZoneIntelPanel);

/** What is known of the ocean zone chosen on the chart. */
export function ZoneTab() {
  const t = useText();
  const zoneId = useApp((s) => s.selectedZoneId);
  const month = useApp((s) => s.month);
  const subTab = useApp((s) => s.zoneSubTab);
  // Only null counts as no selection, so a falsy id such as 0 would still be looked up. An id that
  // yields no zone is treated like no selection.
  const zone = zoneId === null ? null : findZoneById(zoneId);
  return (
    <>
      {zone && (
        <Tabs
          level="words"
          label={t(tabs.chart)}
          tabs={[
            { id: 'climate', label: t(zoneTabs.climate) },
            { id: 'intelligence', label: t(zoneTabs.intelligence) },
          ]}
          selected={subTab}
          onSelect={selectZoneSubTab}
        />
      )}
      {zone && subTab === 'intelligence' ? (
        <ZoneIntelPanel zone={zone} month={month} />
      ) : (
        <ZoneClimatePanel
          zone={zone}
          monthData={zone && zoneMonthData(zone.id, month)}
          month={month}
          onMonthChange={setMonth}
          onClose={clearZone}
        />
      )}
    </>
  );
}
