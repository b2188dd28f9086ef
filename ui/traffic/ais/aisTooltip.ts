import { formatNumber } from '../../core/i18n/format';
import type { TextLookup } from '../../core/i18n/texts';
import { escapeHtml } from '../../core/map/markup';
import { ifKnown } from '../../onboard/signalk/units';
import { encounterLines } from '../collision/encounterLines';
import type { Encounter } from '../collision/encounters';
import { ais } from '../texts';
import { AIS_FADED_AGE_MS, type AisTarget, aisVesselColor, aisVesselTypeLabel } from './aisTarget';

/** A ship on the chart, with the age of its last report. */
export interface ShownShip extends AisTarget {
  ageMs: number;
}

/** The tooltip of a ship, with its CPA and the collision rule (COLREGs) that applies if it comes near the boat. */
export function aisTooltipHtml(ship: ShownShip, encounter: Encounter | undefined, t: TextLookup): string {
  const { mmsi, name, sog, cog, vesselType, ageMs } = ship;
  const seconds = Math.round(ageMs / 1000);
  const age =
    seconds < 60
      ? t(ais.secondsAgo, { count: seconds })
      : t(ais.minutesAgo, { count: Math.round(seconds / 60) });
  return [
    `<b class="scaled" style="--scale: ${aisVesselColor(vesselType)}">${escapeHtml(name || t(ais.unknown))}</b>`,
    `${t(aisVesselTypeLabel(vesselType))} · MMSI: ${mmsi}`,
    ...(encounter
      ? encounterLines(encounter, t)
      : [
          `SOG: ${ifKnown(sog, (kn) => formatNumber(kn, 1)) ?? '--'} kts · COG: ${ifKnown(cog, (deg) => `${Math.round(deg) % 360}°`) ?? '--'}`,
        ]),
    ageMs > AIS_FADED_AGE_MS
      ? age
      : `<span class="scaled" style="--scale: #4ade80">● ${t(ais.live)} · ${age}</span>`,
  ].join('<br>');
}
