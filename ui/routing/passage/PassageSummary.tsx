import { TextInput } from '@mantine/core';
import { formatCount } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { common } from '../../core/kit/texts';
import { useFolded } from '../../core/kit/useFolded';
import { numberInUnit, SETTINGS_STORAGE_KEYS, useSetting, writeSetting } from '../../core/settings/settings';
import { fuelEstimate } from '../../planning/passage/routeStats';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import styles from '../../planning/planning.module.css';
import { nameOfWaypoint } from '../../planning/routes/alongRoute';
import { departure, routeStats } from '../../planning/routes/routeTexts';
import type { CalculatedRoute, UserWaypoint } from '../../planning/routes/userRoute';
import { useHasArrived } from '../../planning/routes/useUserRoutes';
import { activePolar, usePolarSelection } from '../polar/usePolarSelection';
import { DepartureField } from './DepartureField';
import { PassageFigures } from './PassageFigures';
import { SpeedField } from './SpeedField';
import { useForecastOnTheWay, usePassage, useWholePassage } from './usePassage';

const FUEL_SETTING = SETTINGS_STORAGE_KEYS.fuelLph;

/** Shows distance, duration and fuel of the active route, with its departure and speed. */
export function PassageSummary({ route }: { route: CalculatedRoute }) {
  const t = useText();
  const { plan } = usePassagePlan();
  const passage = useWholePassage();
  const remaining = usePassage();
  const hasArrived = useHasArrived();
  const hasPolar = usePolarSelection((s) => activePolar(s) !== null);
  useForecastOnTheWay(hasPolar ? passage : null);
  const typedFuel = useSetting(FUEL_SETTING);
  const litresPerHour = numberInUnit(typedFuel, 'L/h') ?? 0;
  if (!passage) return null;
  const { waypoints } = route;
  const { motoringHours } = passage.outcome.optimizedRoute;
  const fuel = fuelEstimate(litresPerHour, passage.distanceNm, plan.speedKn, motoringHours);
  const fuelFigure = {
    label: t(routeStats.fuelEstimate),
    value: fuel.litres.toFixed(0),
    unit: `L · ${fuel.gallons.toFixed(0)} gal`,
  };
  return (
    <>
      <PassageFigures
        passage={passage}
        remaining={remaining}
        extraFigures={litresPerHour > 0 ? [fuelFigure] : []}
      />
      <Section title={t(departure.title)}>
        {!hasArrived && <DepartureField />}
        <div className={styles.fields}>
          <SpeedField />
          <TextInput
            label={t(routeStats.fuelConsumption)}
            placeholder="0 L/h"
            inputMode="decimal"
            value={typedFuel}
            error={
              typedFuel !== '' &&
              numberInUnit(typedFuel, 'L/h') === null &&
              t(common.otherUnit, { unit: 'L/h' })
            }
            onChange={(event) => writeSetting(FUEL_SETTING, event.currentTarget.value)}
          />
        </div>
      </Section>
      {waypoints.length > 2 && (
        <LegsList
          waypoints={waypoints}
          legsNm={[...passage.legs.map((leg) => leg.distanceNm), ...passage.laterLegsNm]}
        />
      )}
    </>
  );
}

function LegsList({ waypoints, legsNm }: { waypoints: readonly UserWaypoint[]; legsNm: readonly number[] }) {
  const t = useText();
  const legs = waypoints
    .slice(1)
    .map((to, i) => ({ from: waypoints[i] as UserWaypoint, to, i, nm: legsNm[i] }));
  const { rows, button } = useFolded(legs, (a, b) => (b.nm ?? 0) - (a.nm ?? 0));
  return (
    <Section title={t(routeStats.legsTitle)} note={`${waypoints.length - 1} ${t(routeStats.legs)}`}>
      <table className={styles.legs}>
        <tbody>
          {rows.map(({ from, to, i, nm }) => (
            <tr key={to.id}>
              <td>{`WPT ${i + 1} → ${i + 2}`}</td>
              <td className={styles.legName}>
                {(from.name || to.name) &&
                  `${nameOfWaypoint(waypoints, i)} – ${nameOfWaypoint(waypoints, i + 1)}`}
              </td>
              <td className={styles.legDistance}>
                {nm != null && formatCount(nm)}
                <span className={kit.soft}> NM</span>
              </td>
            </tr>
          ))}
        </tbody>
      </table>
      {button}
    </Section>
  );
}
