import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Notice, StateMark } from '../../core/kit/signals';
import { useFolded } from '../../core/kit/useFolded';
import { flyTo } from '../../core/session/useFlyTo';
import styles from '../planning.module.css';
import { landCheck, safeRoute } from '../routes/routeTexts';
import type { UserWaypoint } from '../routes/userRoute';
import { crossedText } from './dangerTexts';
import { useOpenings } from './LandOnRoute';
import { type LegOverLand, landSamples, legName } from './landCrossings';
import { useLandOnRoute } from './useLandLegs';

/** Lists the legs of the route that cross land, and those that are led round it. */
export function LandCheckPanel({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const { crossing, affected, isChecking } = useLandOnRoute(waypoints);
  const overLand = useFolded(affected);
  const ledRound = useFolded(
    crossing.filter(({ legIndex }) => affected.every((leg) => leg.legIndex !== legIndex)),
  );
  return (
    <Section title={t(landCheck.title)} note={<CheckState isChecking={isChecking} affected={affected} />}>
      {overLand.rows.map((leg) => {
        const samples = landSamples(leg);
        const [firstSample] = samples;
        return (
          <Notice key={leg.legIndex} signal="danger">
            <button
              type="button"
              className={styles.link}
              onClick={() => firstSample && flyTo(firstSample.sampleLat, firstSample.sampleLng)}
            >
              {t(landCheck.legCrossesLand, { leg: legName(leg), what: crossedText([leg], t) })}
            </button>{' '}
            {samples.length} pts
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
      <span className={kit.soft}>{t(landCheck.unchecked)}</span>
    </Section>
  );
}

interface CheckStateProps {
  isChecking: boolean;
  affected: readonly LegOverLand[];
}

function CheckState({ isChecking, affected }: CheckStateProps) {
  const t = useText();
  const openings = useOpenings();
  if (isChecking) return <StateMark condition="starting">{t(landCheck.checking)}</StateMark>;
  if (affected.length === 0)
    return (
      <StateMark condition={openings.length > 0 ? 'warning' : 'connected'}>{t(landCheck.clear)}</StateMark>
    );
  return (
    <StateMark condition="failed">
      {t(landCheck.overLand, { count: affected.length, what: crossedText(affected, t) })}
    </StateMark>
  );
}
