import { useMemo } from 'react';
import { HOUR_MS } from '../../../common/utcTime';
import { useText } from '../../core/i18n/texts';
import { useZoom } from '../../core/map/useChartView';
import { useReportState } from '../../core/net/reportState';
import { useOverlays } from '../../core/session/overlays';
import { useLayerTime } from '../../core/session/useLayerTime';
import { type Moment, momentOfHour } from '../../core/session/useShown';
import { shownFrame, useImagery } from '../imagery/useImagery';
import { forecast } from '../texts';
import { useViewForecast } from '../view/useViewWeather';
import type { IsobarStyle } from './isobarStyle';
import type { Isobar } from './isobars';
import { PressureChart } from './PressureChart';
import { synopticIsobarColor } from './synopticIsobarColor';
import { pressure as texts } from './texts';
import { usePublishPressure } from './usePressureOnChart';

/** The layer is drawn at these zooms only. */
const ZOOMS = { lowest: 3, highest: 10 };

/**
 * Age from which the isobars are marked as old. While the chart shows a satellite image, the isobars are those of the hour of
 * the image, which can be past.
 */
const PAST_MS = 1.5 * HOUR_MS;

const styleOf = ({ isMajor }: Isobar): IsobarStyle =>
  isMajor ? { weight: 2.2, opacity: 0.9 } : { weight: 1.2, opacity: 0.5, dashArray: '6 3' };

/** Layer with a synoptic chart of the public forecast, even while a GRIB file is in use. */
export function SynopticChartLayer() {
  const zoom = Math.round(useZoom());
  return zoom >= ZOOMS.lowest && zoom <= ZOOMS.highest ? <SynopticChart /> : <OtherZoom />;
}

function OtherZoom() {
  const t = useText();
  useReportState(useMemo(() => ({ phase: 'nothing', reason: t(texts.synopticZooms) }), [t]));
  return null;
}

function SynopticChart() {
  const imageHourMs = useSatelliteImageHour();
  const layerTime = useLayerTime({ hourOnly: forecast.isobars, isDrawn: imageHourMs === null });
  const moment = useMemo(
    (): Moment => (imageHourMs ? momentOfHour(imageHourMs) : layerTime),
    [imageHourMs, layerTime],
  );
  const isPast = imageHourMs !== null && Date.now() - imageHourMs > PAST_MS;
  useReportState(
    useMemo(
      () => (isPast ? { phase: 'ready', fetchedAt: imageHourMs, isOld: true } : null),
      [isPast, imageHourMs],
    ),
  );
  const weather = useViewForecast('pressure', moment);
  usePublishPressure('synoptic', weather, moment);
  const { grid, timeMs } = weather;
  return (
    grid && (
      <PressureChart
        weather={grid}
        timeMs={timeMs}
        colourOf={synopticIsobarColor}
        styleOf={styleOf}
        hasNumbers
      />
    )
  );
}

/** The hour of the satellite image on the chart, which the isobars must match; null without one. */
function useSatelliteImageHour(): number | null {
  const hasImage = useOverlays((s) => s.showSatellite);
  const takenAtMs = useImagery((s) => (s.layer.wmsLayer ? shownFrame(s) : undefined));
  return hasImage && takenAtMs ? Math.round(takenAtMs / HOUR_MS) * HOUR_MS : null;
}
