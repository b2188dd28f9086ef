import { useText } from '../../core/i18n/texts';
import { desktopBridge } from '../../core/net/desktopBridge';
import { EncDepth } from './EncSettings';
import { enc } from './texts';
import { useEncChartDisplay } from './useEncChartDisplay';

/** The details below the switch of the layer "ENC Charts": the field for the safety depth, or the reason why nothing is drawn. */
export function EncDetails() {
  const t = useText();
  const hasCharts = useEncChartDisplay((s) => s.encCharts.length > 0);
  const isAllHidden = useEncChartDisplay((s) => s.encCharts.every(({ visible }) => !visible));
  if (!desktopBridge()) return t(enc.desktopOnly);
  if (isAllHidden) return t(hasCharts ? enc.allHidden : enc.noCharts);
  return <EncDepth name="safetyDepth" />;
}
