import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Notice, StateMark } from '../../core/kit/signals';
import { useFolded } from '../../core/kit/useFolded';
import { flyTo } from '../../core/session/useFlyTo';
import { land } from '../../geo/texts';
import styles from '../planning.module.css';
import { legCheck, safeRoute } from '../routes/routeTexts';
import type { UserWaypoint } from '../routes/userRoute';
import { useOpenings } from './ClosedLegsNotice';
import { closedSamples, legName } from './closedLegs';
import { closedLegsText, crossedText } from './dangerTexts';
import { type ClosedLegs, useClosedLegs } from './useClosedLegs';

/** Lists the closed legs of the route, and those that are led round land. */
export function LandCheckPanel({ waypoints }: { waypoints: readonly UserWaypoint[] }) {
  const t = useText();
  const closed = useClosedLegs(waypoints);
  const { crossing, affected } = closed;
  const closedLegs = useFolded(affected);
  const ledRound = useFolded(
    crossing.filter(({ legIndex }) => affected.every((leg) => leg.legIndex !== legIndex)),
  );
  return (
    <Section title={t(legCheck.title)} note={<CheckState {...closed} />}>
      {closedLegs.rows.map((leg) => {
        const samples = closedSamples(leg);
        const [firstSample] = samples;
        return (
          <Notice key={`${leg.legIndex} ${leg.from.lat} ${leg.from.lng}`} signal="danger">
            <button
              type="button"
              className={styles.link}
              onClick={() => firstSample && flyTo(firstSample.sampleLat, firstSample.sampleLng)}
            >
              {t(legCheck.legCrosses, { leg: legName(leg), what: crossedText([leg], t) })}
            </button>{' '}
            {samples.length} pts
          </Notice>
        );
      })}
      {closedLegs.button}
      {ledRound.rows.map((leg) => (
        <Notice key={leg.legIndex} signal="good">
          {legName(leg)} — {t(safeRoute.avoidingLand).toLowerCase()}
        </Notice>
      ))}
      {ledRound.button}
      <span className={kit.soft}>{t(legCheck.unchecked)}</span>
    </Section>
  );
}

function CheckState({ isChecking, hasFailed, affected }: ClosedLegs) {
  const t = useText();
  const openings = useOpenings();
  if (isChecking) return <StateMark condition="starting">{t(legCheck.checking)}</StateMark>;
  if (affected.length > 0) return <StateMark condition="failed">{closedLegsText(affected, t)}</StateMark>;
  if (hasFailed) return <StateMark condition="warning">{t(land.unchecked)}</StateMark>;
  return <StateMark condition={openings.length > 0 ? 'warning' : 'connected'}>{t(legCheck.clear)}</StateMark>;
}
