/*
 * Turns the sight in the useShipDetections store into selectable cards, preceded by the reasons
 * why bearings or the comparison with AIS are missing. DetectionList ranks the ships and gives one
 * to each DetectionListItem, which adds AisFigures for a ship with an AIS match. The parent keeps
 * the selection: a click passes the id up, and the new choice comes back as a prop.
 */
import { Button } from '@mantine/core';
import { Ship, TriangleAlert } from 'lucide-react';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { Card } from '../../core/kit/lists';
import styles from '../lookout.module.css';
import { cameraConfig, comparison, shipDetection as texts } from '../lookoutTexts';
import type { AisMatch } from './compareWithAis';
import { formatBearing16 } from './formatBearing16';
import { type SeenShip, useShipDetections } from './useShipDetections';

/** A relative bearing in words: "20° to port". */
function relativeBearingText(degrees: number, t: TextLookup): string {
  // Rounded before the test for zero, so that 0.4 and -0.4 both read as ahead. Negative degrees
  // are to port: -19.6 gives 20° to port.
  const offBow = Math.abs(Math.round(degrees));
  if (offBow === 0) return t(texts.ahead);
  return t(degrees < 0 ? texts.toPort : texts.toStarboard, { degrees: offBow });
}

interface DetectionListProps {
  selected: string | null;
  onSelect: (id: string) => void;
  /** Opens the form in which the camera's angle of view is set. */
  onAngle: () => void;
}

/** The ships that the camera sees, those without AIS first, and why they may lack bearings or a comparison with AIS. */
export function DetectionList({ selected, onSelect, onAngle }: DetectionListProps) {
  const t = useText();
  const sight = useShipDetections((s) => s.sight);
  if (!sight) return null;
  // These are text entries compared by identity below, so a reason behind both gaps is shown once,
  // and noAngle alone brings up the button for the angle.
  const { ships, noBearings, notCompared } = sight;
  // toSorted copies, so the store's array keeps its order. The sort is stable, so ships within
  // either group stay in the order of the sight.
  const ranked = ships.toSorted((a, b) => Number(b.isDark) - Number(a.isDark));
  return (
    <>
      <p className={styles.soft}>
        {notCompared ? t(comparison.none, { reason: t(notCompared) }) : t(comparison.done)}
      </p>
      {noBearings && noBearings !== notCompared && (
        <p className={styles.soft}>{t(comparison.noBearings, { reason: t(noBearings) })}</p>
      )}
      {noBearings === comparison.noAngle && (
        <Button size="xs" w="fit-content" onClick={onAngle}>
          {t(cameraConfig.angle)}
        </Button>
      )}
      {ships.length === 0 && <p className={styles.soft}>{t(texts.noTargets)}</p>}
      <ul className={styles.ships} aria-label={t(texts.title)}>
        {ranked.map((ship) => (
          <li key={ship.id}>
            <Card chosen={ship.id === selected} onChoose={() => onSelect(ship.id)}>
              <DetectionListItem ship={ship} />
            </Card>
          </li>
        ))}
      </ul>
    </>
  );
}

function DetectionListItem({ ship }: { ship: SeenShip }) {
  const t = useText();
  const { ais, isDark, confidence, bearing, relativeBearing, framesSeen } = ship;
  const Icon = isDark ? TriangleAlert : Ship;
  return (
    <div className={styles.ship}>
      <span className={styles.name} data-without-ais={isDark || undefined}>
        <Icon size={16} aria-hidden />
        {isDark ? t(texts.darkVessel) : ais?.target.name || t(texts.ship)}
      </span>
      <span className={styles.soft}>{t(texts.sure, { percent: (100 * confidence).toFixed(0) })}</span>
      <span>
        {t(texts.bearing)} {formatBearing16(bearing)}
        {relativeBearing !== null && ` · ${relativeBearingText(relativeBearing, t)}`}
      </span>
      <span className={styles.soft}>{t(texts.pictures, { count: framesSeen })}</span>
      {ais && <AisFigures match={ais} />}
    </div>
  );
}

function AisFigures({ match: { target, distanceNm } }: { match: AisMatch }) {
  const t = useText();
  const { sog, cog, mmsi } = target;
  // A null speed or course becomes false and is filtered out before joining, while a speed of 0
  // stays. The modulo turns a course of 359.7, which rounds to 360, into 0.
  const figures = [
    `${formatNumber(distanceNm, 1)} NM`,
    sog !== null && `SOG ${formatNumber(sog, 1)} kts`,
    cog !== null && `COG ${Math.round(cog) % 360}°`,
  ];
  return (
    <>
      <span className={styles.soft}>
        {t(texts.byAis)} {figures.filter(Boolean).join(' · ')}
      </span>
      <span className={styles.soft}>MMSI {mmsi}</span>
    </>
  );
}
