/*
 * Lets the sailor choose one wind speed of a polar and shows the results for it. The chosen column
 * is the component's own state: the chips set it, and the highlighted curve and the two figures
 * follow from it. The explanation is about the whole polar, so it depends on the table and the
 * language but not on the chosen wind.
 */
import { useMemo, useState } from 'react';
import { formatNumber } from '../../../core/i18n/format';
import { useContentLanguage } from '../../../core/i18n/language';
import { useText } from '../../../core/i18n/texts';
import { AiAnalysis } from '../../../core/kit/AiAnalysis';
import { Figures } from '../../../core/kit/Figures';
import kit from '../../../core/kit/kit.module.css';
import { Empty } from '../../../core/kit/phases';
import { ChoiceChip } from '../../../core/kit/signals';
import { useAiTexts } from '../../../core/net/aiWriting';
import shared from '../../routing.module.css';
import { type Polar, polarSpeed, speedsKey } from '../polar';
import { polarDiagram as texts } from '../polarTexts';
import { PolarDiagram } from './PolarDiagram';
import { polarAnalysisRequest } from './polarAnalysis';
import { bestPointsAtTws, mostEfficientWind, polarTwsColor } from './polarPoints';

/** The diagram of a polar, with the best angles in a chosen wind speed and an explanation by the language model. */
export function PolarDiagramPanel({ polar }: { polar: Polar }) {
  const t = useText();
  const language = useContentLanguage();
  // The function runs only on mount, so another polar passed to the same instance keeps the chosen
  // column.
  const [column, setColumn] = useState(() => mostEfficientWind(polar));
  const tws = polar.tws[column] ?? 0;
  // Identifies the explanation in the store of AI texts. The language is part of it, so a text in
  // one language isn't shown for the other.
  const analysisId = `polar ${language} ${speedsKey(polar)}`;
  const isExplained = useAiTexts((s) => Boolean(s[analysisId]?.text));
  const best = useMemo(() => bestPointsAtTws(polar, tws), [polar, tws]);
  // This return must stay below the hooks, because React needs the same hooks in the same order on
  // each render.
  if (Math.max(...polar.speeds.flat()) <= 0.01) return <Empty>{t(texts.diagramEmpty)}</Empty>;
  // The main value is the boat speed at the best angle; the VMG is in the label and the angle
  // follows the unit. Without a positive VMG both value and unit are left out, because the angle
  // then means nothing.
  const vmgFigure = (label: string, twa: number, vmg: number) => ({
    label: `${label} · VMG ${formatNumber(vmg, 2)}`,
    value: vmg > 0 ? formatNumber(polarSpeed(polar, twa, tws), 1) : null,
    unit: vmg > 0 ? `kn ${twa}°` : undefined,
  });
  return (
    <div className={shared.stack}>
      <b>{polar.name}</b>
      <PolarDiagram polar={polar} column={column} />
      <fieldset
        className={shared.chips}
        style={{ border: 0, padding: 0, margin: 0 }}
        aria-label={t(texts.highlighted)}
      >
        {polar.tws.map((wind, i) => (
          <ChoiceChip key={wind} chosen={i === column} onChoose={() => setColumn(i)}>
            <span className="scaled" style={{ ['--scale' as string]: polarTwsColor(i, polar.tws.length) }}>
              {formatNumber(wind)}
            </span>
          </ChoiceChip>
        ))}
        <span className={kit.note}>kts</span>
      </fieldset>
      <Figures
        figures={[
          vmgFigure(`↑ ${t(texts.beat)}`, best.beatAngle, best.beatVmg),
          vmgFigure(`↓ ${t(texts.run)}`, best.runAngle, best.runVmg),
        ]}
      />
      <div>
        <AiAnalysis
          id={analysisId}
          title={t(texts.explain)}
          request={() => polarAnalysisRequest(polar, language)}
        />
        {isExplained && <span className={kit.note}>{t(texts.explainDisclaimer)}</span>}
      </div>
    </div>
  );
}
