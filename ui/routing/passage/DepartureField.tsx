import { Button } from '@mantine/core';
import { Clock } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { DateTimeField } from '../../core/kit/DateTimeField';
import { IconButton } from '../../core/kit/IconButton';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { useShownTime } from '../../core/session/useShown';
import { usePassagePlan } from '../../planning/passage/usePassagePlan';
import styles from '../../planning/planning.module.css';
import { departure as texts } from '../../planning/routes/routeTexts';
import { useUserRoutes } from '../../planning/routes/useUserRoutes';
import { useIsLeaving } from './isLeaving';

/** Field for the planned departure of the active route. */
export function DepartureField({ disabled }: { disabled?: boolean }) {
  const t = useText();
  const { plan, departureMs } = usePassagePlan();
  const chartTime = useShownTime();
  const now = useNow(60_000);
  const isLeaving = useIsLeaving();
  const leaveAt = (timeMs: number | null) => useUserRoutes.getState().planPassage({ departureMs: timeMs });
  return (
    <>
      <div className={styles.departure}>
        <DateTimeField
          inUtc
          label={t(texts.title)}
          value={new Date(plan.departureMs ?? departureMs)}
          disabled={disabled}
          onChange={(date) => leaveAt(date.getTime())}
        />
        {chartTime !== null && (
          <IconButton
            size={36}
            icon={Clock}
            label={t(texts.asChart)}
            color={chartTime === plan.departureMs ? 'green' : 'gray'}
            disabled={disabled}
            onClick={() => leaveAt(chartTime)}
          />
        )}
      </div>
      {plan.departureMs !== null && plan.departureMs < now && !isLeaving && (
        <Notice
          signal="warn"
          action={
            <Button size="xs" disabled={disabled} onClick={() => leaveAt(null)}>
              {t(texts.leaveNow)}
            </Button>
          }
        >
          {t(texts.past)}
        </Notice>
      )}
    </>
  );
}
