import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { Notice, StateMark } from '../../core/kit/signals';
import { useFolded } from '../../core/kit/useFolded';
import { flyTo } from '../../core/session/useFlyTo';
import styles from '../planning.module.css';
import { landCheck, safeRoute } from '../routes/routeTexts';
import type { UserWaypoint } from '../routes/userRoute';
import { landSamples, legName } from './landCrossings';
import { useLandOnRoute } from './useLandLegs';

/** Says which legs of the route run over land, and which of them safe routing takes round it. */
export function LandCheckPanel({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const { crossing, affected, isChecking } = useLandOnRoute(waypoints, true);
  const overLand = useFolded(affected);
  const ledRound = useFolded(crossing.filter((leg) => !affected.includes(leg)));
  return (
    <Section title={t(landCheck.title)} note={<Mark busy={isChecking} affected={affected.length} />}>
      {overLand.rows.map((leg) => {
        const onLand = landSamples(leg);
        const [first] = onLand;
        return (
          <Notice key={leg.legIndex} signal="danger">
            <button
              type="button"
              className={styles.zone}
              onClick={() => first && flyTo(first.sampleLat, first.sampleLng)}
            >
              {t(landCheck.legCrossesLand, { leg: legName(leg) })}
            </button>{' '}
            {onLand.length} pts
          </Notice>
        );
      })}
      {overLand.button}
      {ledRound.rows.map((leg) => (
        <Notice key={leg.legIndex} signal="good">
          {legName(leg)} — {t(safeRoute.avoidingLand).toLowerCase()}
        </Notice>
      ))}
      {ledRound.button}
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
