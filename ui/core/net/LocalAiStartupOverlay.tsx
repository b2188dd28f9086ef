/*
 * Draws the card from the status that `useLocalLlm` delivers: `state` picks the title and the
 * buttons, `message` the text. Retry goes back through the hook's `restart`, while the download is
 * started directly on the desktop bridge. Closing only sets local state and doesn't touch the
 * model.
 */
import { Button, Group, Stack } from '@mantine/core';
import { Bot } from 'lucide-react';
import { useState } from 'react';
import { useText } from '../i18n/texts';
import { Busy } from '../kit/Busy';
import { formatBytes } from '../kit/formatBytes';
import { Panel } from '../kit/Panel';
import { desktopBridge } from './desktopBridge';
import { llmCard as texts } from './texts';
import { useLocalLlm } from './useLocalLlm';

/**
 * A card that offers to download the local language model, and shows the progress of its download and start. Once closed, it
 * isn't shown again until the window is reloaded.
 */
export function LocalAiStartupOverlay() {
  const t = useText();
  const { status, restart } = useLocalLlm();
  const [isClosed, setIsClosed] = useState(false);
  // The hooks above must run in every render, so the early returns come after them.
  if (!status || isClosed || status.isMissing) return null;
  const { state, message, progress, offeredBytes } = status;
  // The check is against undefined, so an offer of 0 bytes still shows the card, with "?" as its
  // size. Past this line `state` can't be `running`, which is why the titles below have no entry
  // for it.
  if (state === 'running' || (state === 'stopped' && offeredBytes === undefined)) return null;
  const title = {
    downloading: texts.title,
    starting: texts.starting,
    error: texts.error,
    stopped: texts.offer,
  };
  return (
    <div role="status">
      <Panel icon={Bot} title={t(title[state])} onClose={() => setIsClosed(true)}>
        <Stack gap="sm">
          <span>{t(message)}</span>
          {state === 'downloading' && <Busy percent={progress ?? 0} label={t(texts.title)} />}
          {state === 'error' && (
            <Group justify="flex-end" gap="sm">
              <Button onClick={() => setIsClosed(true)}>{t(texts.skip)}</Button>
              <Button variant="filled" color="blue" onClick={restart}>
                {t(texts.retry)}
              </Button>
            </Group>
          )}
          {state === 'stopped' && (
            <Group justify="flex-end" gap="sm">
              <Button onClick={() => setIsClosed(true)}>{t(texts.skip)}</Button>
              <Button variant="filled" color="blue" onClick={() => void desktopBridge()?.llm.download()}>
                {t(texts.download, { size: offeredBytes ? formatBytes(offeredBytes) : '?' })}
              </Button>
            </Group>
          )}
        </Stack>
      </Panel>
    </div>
  );
}
