import { useEffect, useState } from 'react';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Notice, StateMark } from '../../core/kit/signals';
import { flyTo } from '../../core/session/useFlyTo';
import styles from '../planning.module.css';
import { landCheck, safeRoute } from '../routes/texts';
import type { UserWaypoint } from '../routes/userRoute';
import { detectLandCrossings, type LandCrossingSample } from './landCrossings';
import { useSafeLegs } from './useSafeLegs';

/** The check waits for this pause in the changes. */
const PAUSE_MS = 1500;

interface Checked {
  waypoints: readonly UserWaypoint[];
  crossings: LandCrossingSample[];
}

function useLandCrossings(waypoints: readonly UserWaypoint[]): Checked | null {
  const [checked, setChecked] = useState<Checked | null>(null);
  useEffect(() => {
    let newest = true;
    const check = () =>
      detectLandCrossings(waypoints).then((crossings) => newest && setChecked({ waypoints, crossings }));
    const timer = setTimeout(() => void check(), PAUSE_MS);
    return () => {
      newest = false;
      clearTimeout(timer);
    };
  }, [waypoints]);
  return checked;
}

const legName = (legIndex: number) => `WPT ${legIndex + 1} → ${legIndex + 2}`;

/** Says which legs of the route run over land, and which of them safe routing takes round it. */
export function LandCheckPanel({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const safeLegs = useSafeLegs((s) => s.safeLegs);
  const checked = useLandCrossings(waypoints);
  const crossings = checked?.crossings ?? [];
  const legs = [...new Set(crossings.map(({ legIndex }) => legIndex))];
  const ledRound = (index: number) => safeLegs[index]?.status === 'success';
  const affected = legs.filter((index) => !ledRound(index));
  return (
    <Section
      title={t(landCheck.title)}
      note={<Mark busy={checked?.waypoints !== waypoints} affected={affected.length} />}
    >
      {affected.map((index) => {
        const onLand = crossings.filter(({ legIndex }) => legIndex === index);
        const [first] = onLand;
        return (
          <Notice key={index} signal="danger">
            <button
              type="button"
              className={styles.zone}
              onClick={() => first && flyTo(first.sampleLat, first.sampleLng)}
            >
              {t(landCheck.legCrossesLand, { leg: legName(index) })}
            </button>{' '}
            {onLand.length} pts
          </Notice>
        );
      })}
      {legs.filter(ledRound).map((index) => (
        <Notice key={index} signal="good">
          {legName(index)} — {t(safeRoute.avoidingLand).toLowerCase()}
        </Notice>
      ))}
    </Section>
  );
}

function Mark({ busy, affected }: { busy: boolean; affected: number }) {
  const t = useText();
  if (busy) return <StateMark condition="starting">{t(landCheck.checking)}</StateMark>;
  if (affected === 0) return <StateMark condition="connected">{t(landCheck.clear)}</StateMark>;
  return (
    <StateMark condition="failed">
      {affected} {t(landCheck.legsAffected)}
    </StateMark>
  );
}
