import type { HeadFigure } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { useShown } from '../../core/session/useShown';
import { weather } from '../texts';
import { useForecastView } from './useForecastView';

/** In the forecast's head: what to do while a zone is drawn, and whether a file stands in for the forecast. */
export function useForecastFigure(): HeadFigure | null {
  const t = useText();
  const isDrawing = useForecastView((s) => s.drawingArea !== null);
  const hasFile = useShown((s) => s.steps !== null); // the moments of the file in use
  if (isDrawing) return { text: t(weather.gribDrawing) };
  return hasFile ? { text: t(weather.gribTab) } : null;
}
