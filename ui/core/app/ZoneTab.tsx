/*
 * Looks up the selected zone and its data for the chosen month, and passes null for both when no
 * zone is selected or none has that id.
 */
import { findZoneById, zoneMonthData } from '../../geo/oceanZones';
import { ZoneClimatePanel } from '../../geo/ZoneClimatePanel';
import { clearZone, setMonth } from './actions';
import { useApp } from './state';

/** What is known of the ocean zone chosen on the chart. */
export function ZoneTab() {
  const zoneId = useApp((s) => s.selectedZoneId);
  const month = useApp((s) => s.month);
  const zone = zoneId === null ? null : findZoneById(zoneId);
  return (
    <ZoneClimatePanel
      zone={zone}
      monthData={zone && zoneMonthData(zone.id, month)}
      month={month}
      onMonthChange={setMonth}
      onClose={clearZone}
    />
  );
}
