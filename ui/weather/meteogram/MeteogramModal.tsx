import { Modal } from '@mantine/core';
import { HOUR_MS } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { Age, Failed, Waiting } from '../../core/kit/phases';
import { common } from '../../core/kit/texts';
import { formatLatLng } from '../../planning/format';
import { forecast } from '../texts';
import { formatUpdatedAgo } from '../times';
import { usePointForecast } from '../usePointForecast';
import { MeteogramChart } from './MeteogramChart';
import { METEOGRAM_HOURS } from './meteogramLayout';
import { meteogram } from './texts';

/** What the service couldn't renew is told with its age. */
const OLD_MS = HOUR_MS;

interface MeteogramModalProps {
  lat: number;
  lng: number;
  onClose: () => void;
}

/** Six days of the forecast at one position. */
export function MeteogramModal({ lat, lng, onClose }: MeteogramModalProps) {
  const t = useText();
  const { load, retry } = usePointForecast(lat, lng);
  return (
    <Modal
      opened
      onClose={onClose}
      closeButtonProps={{ 'aria-label': t(common.close) }}
      size={780}
      title={`${t(meteogram.title)} · ${formatLatLng(lat, lng, 2)}`}
    >
      {load.phase === 'loading' && <Waiting lines={6}>{t(meteogram.loading)}</Waiting>}
      {load.phase === 'failed' && <Failed title={t(meteogram.error)} onRetry={retry} />}
      {load.phase === 'ready' && (
        <>
          {Date.now() - load.forecast.fetchedAt > OLD_MS && (
            <Age>{t(forecast.old, { age: formatUpdatedAgo(load.forecast.fetchedAt) })}</Age>
          )}
          <MeteogramChart hours={load.forecast.hours.slice(0, METEOGRAM_HOURS)} />
        </>
      )}
    </Modal>
  );
}
