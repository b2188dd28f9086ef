import { Input } from '@mantine/core';
import { useText } from '../../core/i18n/texts';
import { DepartureField } from '../../planning/passage/DepartureField';
import styles from '../../planning/planning.module.css';
import { departure } from '../../planning/routes/routeTexts';
import { SpeedField } from './SpeedField';

/** When the active route is sailed, and how fast. Under way only the speed is left to plan. */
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
