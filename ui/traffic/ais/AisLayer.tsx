import { useCallback, useEffect, useMemo } from 'react';
import { useText } from '../../core/i18n/texts';
import { useNow } from '../../core/kit/useNow';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { writeOnChart } from '../../core/map/canvas/chartText';
import type { ChartLine } from '../../core/map/canvas/paintLines';
import { drawShip } from '../../core/map/canvas/shapes';
import { MovingMarks } from '../../core/map/MovingMarks';
import { useRestingView } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { cogVectorEnd } from '../../onboard/ship/ownShipMarks';
import { useCollisions } from '../collision/collisionWatch';
import { ais } from '../texts';
import { AIS_FADED_AGE_MS, aisVesselColor, deadReckoned, distressBeacon, OTHER_COLOUR } from './aisTarget';
import { aisTooltipHtml, type ShownShip } from './aisTooltip';
import { useMissingShipsReason } from './aisUnavailable';
import { useAisFeeds } from './useAisFeeds';
import { aisTrack, useAisVessels } from './useAisVessels';

/** Debounce: the ships of a new view are requested once the chart has been still for this time. */
const REST_MS = 500;

const FADED_OPACITY = 0.45;

const SHIP: MarkLook<ShownShip> = {
  draw(context, { cog, heading, vesselType, ageMs }) {
    const isFaded = ageMs > AIS_FADED_AGE_MS;
    if (isFaded) writeOnChart(context, `${Math.floor(ageMs / 60_000)} min`, 12, 4);
    context.globalAlpha = isFaded ? FADED_OPACITY : 1;
    drawShip(context, cog ?? heading, aisVesselColor(vesselType));
  },
  radiusPx: 10,
};

/** The ship's track, and unless its report is old, the vector to where it will be in six minutes. */
function linesOf(ship: ShownShip): ChartLine[] {
  const track = aisTrack(ship.mmsi);
  const isRecent = ship.ageMs <= AIS_FADED_AGE_MS;
  const vectorEnd = isRecent && cogVectorEnd(ship, { course: ship.cog, speed: ship.sog, heading: null });
  return [
    ...(track.length > 1
      ? [{ path: track, colour: OTHER_COLOUR, width: 1.5, opacity: 0.4, dash: [4, 4] }]
      : []),
    ...(vectorEnd
      ? [{ path: [ship, vectorEnd], colour: aisVesselColor(ship.vesselType), width: 1.5, opacity: 0.8 }]
      : []),
  ];
}

const encounterWith = ({ mmsi }: ShownShip) =>
  useCollisions.getState().encounters.find((encounter) => encounter.mmsi === mmsi);

/** The chart layer "AIS": all ships that were heard lately, moved on by dead reckoning between their reports. */
export function AisLayer() {
  const t = useText();
  const targets = useAisVessels((s) => s.targets);
  const tick = useNow(5000);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `tick` moves the ships on between their reports
  const ships = useMemo(() => {
    const now = Date.now();
    const ships = targets.filter(({ mmsi }) => !distressBeacon(mmsi)); // beacons have a layer of their own
    return ships.map((target) => ({ ...deadReckoned(target, now), ageMs: now - target.timestamp }));
  }, [targets, tick]);
  const view = useRestingView(REST_MS);
  useEffect(() => {
    useAisFeeds.setState({ view });
    return () => useAisFeeds.setState({ view: null });
  }, [view]);
  const missingReason = useMissingShipsReason();
  const hasShips = ships.length > 0;
  useReportState(
    useMemo(() => {
      const reason = missingReason && t(missingReason.text, missingReason.values);
      if (reason)
        return missingReason.isFailure
          ? { phase: 'failed', reason, isShort: true } // fits into `LayerNotes`, the line at the chart's edge
          : { phase: 'nothing', reason };
      return hasShips ? null : { phase: 'nothing', reason: t(ais.nobodyHeard) };
    }, [missingReason, hasShips, t]),
  );
  const tooltipHtml = useCallback((ship: ShownShip) => aisTooltipHtml(ship, encounterWith(ship), t), [t]);
  return <MovingMarks marks={ships} look={SHIP} linesOf={linesOf} tooltipHtml={tooltipHtml} />;
}
