import { useCallback, useEffect, useMemo } from 'react';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { writeOnChart } from '../../core/map/canvas/chartText';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { drawShip } from '../../core/map/canvas/shapes';
import { MovingMarks } from '../../core/map/MovingMarks';
import { escapeHtml } from '../../core/map/markup';
import { useRestingView } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { cogVectorEnd } from '../../onboard/ship/ownShipMarks';
import { known } from '../../onboard/signalk/units';
import { useCollisions } from '../collision/collisionWatch';
import { encounterLines } from '../collision/encounterLines';
import { ais } from '../texts';
import { useAisFeeds } from './aisFeeds';
import {
  AIS_FADED_AGE_MS,
  type AisTarget,
  aisVesselColor,
  aisVesselTypeLabel,
  distressBeacon,
  OTHER_COLOUR,
  reckonedOn,
} from './aisTarget';
import { useLackOfShips } from './lackOfShips';
import { aisTrack, useAisVessels } from './useAisVessels';

const REST_MS = 500;

interface ShownShip extends AisTarget {
  ageMs: number;
}

const FADED_OPACITY = 0.45;

const SHIP: MarkLook<ShownShip> = {
  draw(context, { cog, heading, vesselType, ageMs }) {
    const isFaded = ageMs > AIS_FADED_AGE_MS;
    context.globalAlpha = isFaded ? FADED_OPACITY : 1;
    context.save();
    drawShip(context, cog ?? heading, aisVesselColor(vesselType));
    context.restore();
    context.globalAlpha = 1;
    if (isFaded) writeOnChart(context, `${Math.floor(ageMs / 60_000)} min`, 12, 4);
  },
  radiusPx: 10,
};

/** Where the ship was, and where it will be in six minutes; not after an old report. */
function linesOf(ship: ShownShip): ChartLine[] {
  const track = aisTrack(ship.mmsi);
  const isNew = ship.ageMs <= AIS_FADED_AGE_MS;
  const ahead = isNew && cogVectorEnd(ship, { course: ship.cog, speed: ship.sog, heading: null });
  return [
    ...(track.length > 1
      ? [{ path: track, colour: OTHER_COLOUR, width: 1.5, opacity: 0.4, dash: [4, 4] }]
      : []),
    ...(ahead
      ? [{ path: [ship, ahead], colour: aisVesselColor(ship.vesselType), width: 1.5, opacity: 0.8 }]
      : []),
  ];
}

export function aisTooltipHtml(ship: ShownShip, t: TextLookup): string {
  const { mmsi, name, sog, cog, vesselType, ageMs } = ship;
  const seconds = Math.round(ageMs / 1000);
  const age =
    seconds < 60
      ? t(ais.secondsAgo, { count: seconds })
      : t(ais.minutesAgo, { count: Math.round(seconds / 60) });
  const encounter = useCollisions.getState().encounters.find((one) => one.mmsi === mmsi);
  return [
    `<b class="scaled" style="--scale: ${aisVesselColor(vesselType)}">${escapeHtml(name || t(ais.unknown))}</b>`,
    `${t(aisVesselTypeLabel(vesselType))} · MMSI: ${mmsi}`,
    ...(encounter
      ? encounterLines(encounter, t)
      : [
          `SOG: ${known(sog, (kn) => formatNumber(kn, 1)) ?? '--'} kts · COG: ${known(cog, (deg) => `${Math.round(deg) % 360}°`) ?? '--'}`,
        ]),
    ageMs > AIS_FADED_AGE_MS
      ? age
      : `<span class="scaled" style="--scale: #4ade80">● ${t(ais.live)} · ${age}</span>`,
  ].join('<br>');
}

/** The ships around, as their transponders tell. */
export function AisLayer() {
  const t = useText();
  const targets = useAisVessels((s) => s.targets);
  const tick = useNow(5000);
  const ships = useMemo(() => {
    void tick;
    const now = Date.now();
    const ships = targets.filter(({ mmsi }) => !distressBeacon(mmsi));
    return ships.map((target) => ({ ...reckonedOn(target, now), ageMs: now - target.timestamp }));
  }, [targets, tick]);
  const view = useRestingView(REST_MS);
  useEffect(() => {
    useAisFeeds.setState({ view });
    return () => useAisFeeds.setState({ view: null });
  }, [view]);
  const lack = useLackOfShips();
  const hasShips = ships.length > 0;
  useReportState(
    useMemo(() => {
      if (lack) return { phase: lack.isFailure ? 'failed' : 'nothing', reason: t(lack.text, lack.values) };
      return hasShips ? null : { phase: 'nothing', reason: t(ais.nobodyHeard) };
    }, [lack, hasShips, t]),
  );
  const tell = useCallback((ship: ShownShip) => aisTooltipHtml(ship, t), [t]);
  return <MovingMarks marks={ships} look={SHIP} linesOf={linesOf} tell={tell} />;
}
