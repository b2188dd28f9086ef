/*
 * Offers two ways to download a forecast for the given bounds: a default grid from Open-Meteo, or
 * a preset that the user selects. Both hand `fetchGrib` a function that receives an abort signal
 * and a `report` callback, and the shared job then carries the progress that GribJobStatus shows.
 * While a job is busy, both buttons and the preset list are disabled. The facts on display are
 * computed from the preset and the bounds before anything is fetched.
 */
import { Button, Select } from '@mantine/core';
import { CloudDownload, Download } from 'lucide-react';
import { useState } from 'react';
import type { Box } from '../../../common/sphere';
import { formatCount } from '../../core/i18n/format';
import { type Text, useText, type Values } from '../../core/i18n/texts';
import { clockText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import { service } from '../../core/net/services';
import { weather } from '../texts';
import styles from '../weather.module.css';
import { downloadPreset } from './download/downloadPreset';
import { describeOpenMeteoGrid, fetchOpenMeteoGrib } from './download/fetchOpenMeteoGrib';
import {
  GRIB_DOWNLOAD_PRESETS,
  type GribDownloadPreset,
  presetDownloadSummary,
} from './download/gribDownloadPresets';
import { Facts } from './Facts';
import { useGribJob } from './files/useGribJob';
import { NoArea } from './NoArea';
import { gribDownload } from './texts';

/**
 * The cast hides a failed search: if this id left the list, the section would start with an
 * undefined preset.
 */
const DEFAULT_PRESET = GRIB_DOWNLOAD_PRESETS.find(({ id }) => id === 'ecmwf-standard') as GribDownloadPreset;

/** The progress text. While the download pauses because of a service's request limit, it says until when. */
function progressText(text: Text, values?: Values, waitsUntilMs?: number): [Text, Values | undefined] {
  // The pair is spread into the first two arguments of `report`. A pause replaces both the text
  // and its values, since the waiting text needs a time and not a step. The comparison is with
  // undefined, so a time of 0 would still count as a pause.
  return waitsUntilMs === undefined ? [text, values] : [weather.waits, { time: clockText(waitsUntilMs) }];
}

/** Downloads a forecast for an area from the weather services: with default settings, or with a chosen model and length. */
export function GribDownloadSection({ bounds }: { bounds: Box | null }) {
  const t = useText();
  const [preset, setPreset] = useState(DEFAULT_PRESET);
  const fetchGrib = useGribJob((s) => s.fetchGrib);
  const isBusy = useGribJob((s) => s.job.phase === 'busy');
  // Stands below the hooks because React needs them to run in the same order at each render, with
  // or without bounds.
  if (!bounds) return <NoArea noRoute={gribDownload.noRoute} />;

  const { modelLabel, files, maxForecastHour, estimatedKb, resolution } = presetDownloadSummary(
    preset,
    bounds,
  );
  // Only presets with the source `gfs` count a pause between files; a service without a configured
  // pause counts as 0.
  const pauseMs = preset.source === 'gfs' ? (service('nomads').pauseMs ?? 0) : 0;
  // Counts the pauses alone, not the transfer. With a pause of 3000 ms, 41 files give 123,000 ms,
  // or 2 minutes, while 9 files give 0.45, which rounds to 0 and hides the hint.
  const minutes = Math.round((files * pauseMs) / 60_000);

  const fetchDefaultGrid = () =>
    fetchGrib(gribDownload.fetchingGrid, async (signal, report) => {
      // Turns counts into a percentage: 3 of 12 done reports 25.
      const onProgress = (done: number, total: number, waitsUntilMs?: number) =>
        report(...progressText(gribDownload.fetchingGrid, undefined, waitsUntilMs), (done / total) * 100);
      // The empty list keeps GribJobStatus from warning about missing hours after this download.
      return { file: await fetchOpenMeteoGrib(bounds, signal, { onProgress }), missingHours: [] };
    });
  // Here `downloadPreset` supplies the percentage itself, and its result goes to the job as it is.
  const download = () =>
    fetchGrib(gribDownload.fetchingGrid, (signal, report) =>
      downloadPreset(
        preset,
        bounds,
        ({ currentStep: step, totalSteps: total, currentHour: hour, percent, waitsUntilMs }) =>
          report(...progressText(gribDownload.step, { step, total, hour }, waitsUntilMs), percent),
        signal,
      ),
    );
  return (
    <div className={styles.rows}>
      <div className={styles.choices}>
        <Button leftSection={<CloudDownload size={16} />} disabled={isBusy} onClick={fetchDefaultGrid}>
          {t(gribDownload.auto)}
        </Button>
        <span className={kit.soft}>{t(gribDownload.autoSize, { ...describeOpenMeteoGrid(bounds) })}</span>
      </div>
      <span className={kit.note}>{t(gribDownload.description)}</span>
      <Select
        label={t(gribDownload.profile)}
        data={GRIB_DOWNLOAD_PRESETS.map(({ id, label }) => ({ value: id, label: t(label) }))}
        value={preset.id}
        allowDeselect={false}
        disabled={isBusy}
        onChange={(id) => setPreset(GRIB_DOWNLOAD_PRESETS.find((p) => p.id === id) ?? DEFAULT_PRESET)}
      />
      <Facts
        facts={[
          [t(gribDownload.model), modelLabel],
          [t(gribDownload.resolution), resolution],
          [t(gribDownload.steps), t(gribDownload.stepsValue, { files, hours: maxForecastHour })],
          [t(gribDownload.size), t(gribDownload.sizeValue, { kilobytes: formatCount(estimatedKb) })],
        ]}
      />
      {minutes > 0 && <span className={kit.soft}>{t(gribDownload.slow, { minutes })}</span>}
      <div className={styles.choices}>
        <Button variant="filled" leftSection={<Download size={16} />} disabled={isBusy} onClick={download}>
          {t(gribDownload.fetchNow)}
        </Button>
      </div>
    </div>
  );
}
