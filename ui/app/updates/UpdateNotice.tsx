/*
 * Draws the panel that offers an update, driven by the offer and the step from `useAppUpdate`. The
 * step's name selects icon, title and content together: release notes when available, a progress
 * bar while downloading, the error after a failure. The same `install` serves the first attempt
 * and the retry.
 */
import { Button, Group, Progress, Stack, Text } from '@mantine/core';
import { Download, LoaderCircle, OctagonX } from 'lucide-react';
import { formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Panel } from '../../core/kit/Panel';
import { update as texts } from './texts';
import { useAppUpdate } from './useAppUpdate';

/**
 * Keyed by the step's name, as are the titles in the texts. A new step needs an entry in both.
 */
const ICONS = { available: Download, downloading: LoaderCircle, failed: OctagonX };

/** Offers a newer version of the program and shows the progress of its installation. */
export function UpdateNotice() {
  const t = useText();
  // A mandatory offer gets neither a close handler nor the button "Later". An optional one that
  // failed loses "Later" too, but can still be closed.
  const { offer, step, install, putOff } = useAppUpdate();
  // Must stay below the hooks, which React requires in the same order at each rendering.
  if (!offer) return null;
  // While this is true, the progress bar replaces the buttons and the panel gets no close handler,
  // so the notice offers no second installation.
  const isBusy = step.name === 'downloading';
  return (
    <div role="status">
      <Panel
        icon={ICONS[step.name]}
        title={t(texts[step.name])}
        onClose={offer.mandatory || isBusy ? undefined : putOff}
      >
        <Stack gap="sm">
          <Text size="md">Brivanta v{offer.version}</Text>
          {step.name === 'available' && offer.releaseNotes && (
            <Text size="sm" lineClamp={3} style={{ whiteSpace: 'pre-line' }}>
              {offer.releaseNotes}
            </Text>
          )}
          {step.name === 'failed' && <Text size="sm">{step.error}</Text>}
          {isBusy ? (
            <Group gap="sm" wrap="nowrap">
              <Progress value={step.percent} flex={1} aria-label={t(texts.downloading)} />
              <Text size="sm">{formatWithUnit(step.percent, '%')}</Text>
            </Group>
          ) : (
            <Group gap="sm" justify="flex-end">
              {!offer.mandatory && step.name === 'available' && (
                <Button onClick={putOff}>{t(texts.later)}</Button>
              )}
              <Button variant="filled" color="blue" onClick={install}>
                {t(step.name === 'failed' ? texts.retry : texts.install)}
              </Button>
            </Group>
          )}
        </Stack>
      </Panel>
    </div>
  );
}
