/*
 * Sends a preset to one of three downloads by its `source` and returns the same `GribDownload`
 * whichever is taken. The GFS and Open Data routes get the exact hours, fields and box. The
 * Open-Meteo route knows only whole days, so the days and the progress are worked out here.
 */
import type { Box } from '../../../../common/sphere';
import { downloadEcmwfOpenData } from './ecmwfOpenData';
import { fetchOpenMeteoGrib } from './fetchOpenMeteoGrib';
import type { GribDownloadPreset } from './gribDownloadPresets';
import type { GribDownload, GribDownloadProgress } from './gribRuns';
import { downloadNomadsGfs } from './nomads';

const MAX_HRES_DAYS = 10;

/** Downloads a preset's forecast for a box. Errors have messages for the sailor. */
export async function downloadPreset(
  preset: GribDownloadPreset,
  bounds: Box,
  onProgress: (progress: GribDownloadProgress) => void,
  signal: AbortSignal,
): Promise<GribDownload> {
  const { hours, params } = preset;
  if (preset.source === 'gfs') {
    return downloadNomadsGfs(
      { model: preset.model, forecastHours: hours, params, bounds },
      onProgress,
      signal,
    );
  }
  if (preset.source === 'ecmwf-opendata') {
    const request = { model: preset.ecmwfModel, forecastHours: hours, params, bounds };
    return downloadEcmwfOpenData(request, onProgress, signal);
  }
  // The ECMWF's high-resolution forecast (HRES) is fetched from Open-Meteo.
  const lastHour = hours.at(-1) ?? 0;
  // Whole days that reach the last hour: 72 gives 3, 240 gives 10, and an empty list still gives
  // 1.
  const forecastDays = Math.min(MAX_HRES_DAYS, Math.max(1, Math.ceil(lastHour / 24)));
  const file = await fetchOpenMeteoGrib(bounds, signal, {
    weatherModel: 'ecmwf_ifs025',
    marineModel: 'ecmwf_wam025',
    forecastDays,
    filename: `ECMWF HRES (${forecastDays}d)`,
    onProgress(currentStep, totalSteps, waitsUntilMs) {
      // The divisor is at least 1, so a total of zero gives 0 percent instead of NaN.
      const share = currentStep / Math.max(1, totalSteps);
      const currentHour = Math.round(share * lastHour);
      const percent = Math.round(share * 100);
      onProgress({ currentStep, totalSteps, currentHour, percent, phase: 'atmos', waitsUntilMs });
    },
  });
  // One request series covers the whole span, so it gives a file or throws.
  return { file, missingHours: [] };
}
