/*
 * Shows a cancel button during drawing; the button and Escape both call `endDrawing`.
 */
import { X } from 'lucide-react';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { common } from '../core/kit/texts';
import { useEscape } from '../core/kit/useEscape';
import { useForecastView } from './chart/useForecastView';

/** In the forecast's head, while a zone is being drawn. */
export function CancelDrawing() {
  const t = useText();
  const { drawingArea, endDrawing } = useForecastView();
  useEscape(drawingArea !== null, endDrawing);
  // When nothing is being drawn `drawingArea` is null, which React renders as nothing.
  return drawingArea && <IconButton icon={X} label={t(common.cancel)} onClick={endDrawing} />;
}
