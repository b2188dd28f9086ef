import { Modal } from '@mantine/core';
import { formatLatLng } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Failed, Waiting } from '../../core/kit/phases';
import { common } from '../../core/kit/texts';
import { ForecastOrigin } from '../ForecastOrigin';
import { usePointForecast } from '../usePointForecast';
import { MeteogramChart } from './MeteogramChart';
import { METEOGRAM_HOURS } from './meteogramLayout';
import { meteogram } from './texts';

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
          <ForecastOrigin load={load} />
          <MeteogramChart hours={load.forecast.hours.slice(0, METEOGRAM_HOURS)} />
        </>
      )}
    </Modal>
  );
}
