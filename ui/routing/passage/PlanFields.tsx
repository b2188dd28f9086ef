import { Input } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import styles from '../../planning/planning.module.css';
import { departure } from '../../planning/routes/routeTexts';
import { DepartureField } from './DepartureField';
import { SpeedField } from './SpeedField';

/** Input fields for departure and speed of the active route. Under way the departure is left out. */
export function PlanFields({ isUnderWay = false }: { isUnderWay?: boolean }) {
  const t = useText();
  return (
    <div className={styles.plan}>
      {!isUnderWay && (
        <Input.Wrapper label={t(departure.title)} labelElement="div">
          <DepartureField />
        </Input.Wrapper>
      )}
      <SpeedField />
    </div>
  );
}
