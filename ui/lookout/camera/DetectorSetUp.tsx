import { Button } from '@mantine/core';
import { Download } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Busy } from '../../core/kit/Busy';
import { formatBytes } from '../../core/kit/formatBytes';
import { Failed } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { shipDetection as texts } from '../lookoutTexts';
import { useShipDetections } from '../ships/useShipDetections';
import {
  detectionHost,
  installDetectionProgram,
  startDetectionProgram,
  stopDetectionProgram,
  useDetectionProgram,
} from './detectionProgram';

/**
 * Offers to install the detector, the program that finds ships in the camera's images. Then shows the download, or says why the
 * detector couldn't be started. Renders nothing once it runs.
 */
export function DetectorSetUp() {
  const t = useText();
  const status = useDetectionProgram((s) => s.status);
  const isReachable = useShipDetections((s) => Boolean(s.health));
  if (!detectionHost()) return isReachable ? null : <Notice signal="info">{t(texts.webHint)}</Notice>;
  if (!status) return null;
  const { state, message, offeredBytes, progress = 0 } = status;
  if (state === 'downloading')
    return (
      <div role="status">
        {t(texts.installing)}
        <Busy percent={progress} label={t(texts.installing)} onCancel={stopDetectionProgram} />
      </div>
    );
  if (offeredBytes !== undefined)
    return (
      <Notice signal={state === 'error' ? 'warn' : 'info'} title={t(texts.offer)}>
        {state === 'error' && <p>{t(message)}</p>}
        <Button
          mt="sm"
          variant="filled"
          leftSection={<Download size={16} aria-hidden />}
          onClick={installDetectionProgram}
        >
          {t(texts.install, { size: formatBytes(offeredBytes) })}
        </Button>
      </Notice>
    );
  if (state !== 'error') return null;
  return (
    <Failed title={t(texts.notStarted)} onRetry={startDetectionProgram}>
      {t(message)}
    </Failed>
  );
}

/** Whether the detector is installed. True while that is unknown, as on the web. */
export const useIsInstalled = () =>
  useDetectionProgram(({ status }) => status?.offeredBytes === undefined && status?.state !== 'downloading');
