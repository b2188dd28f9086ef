import type { HeadFigure } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { useShown } from '../../core/session/useShown';
import { weather } from '../texts';
import { useForecastView } from './useForecastView';

/** The text in the head of the forecast panel: a hint while a zone is drawn, or "GRIB" while a file is in use. */
export function useForecastFigure(): HeadFigure | null {
  const t = useText();
  const isDrawing = useForecastView((s) => s.drawingArea !== null);
  const hasFile = useShown((s) => s.steps !== null); // time steps of the GRIB file in use
  if (isDrawing) return { text: t(weather.gribDrawing) };
  return hasFile ? { text: t(weather.gribTab) } : null;
}
