/*
 * Draws rings at sea points of the chart, coloured by how closely the wave models agree over the
 * shown time. Once the land data is ready, the lattice points of the resting view that aren't on
 * land go into one request. Each ensemble in the answer is reduced to an agreement over the shown
 * hours, and becomes a ring, an unknown mark or nothing. Ensembles are matched to places by index,
 * so the list of places must keep the order in which it was requested.
 */
import { useCallback, useMemo } from 'react';
import { isLand } from '../../../common/land/landTest';
import { foldLongitude, type LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import type { MarkLook } from '../../core/map/canvas/CanvasMarks';
import { CHART_FONT, writeOnChart } from '../../core/map/canvas/chartText';
import { GridLayer } from '../../core/map/GridLayer';
import { useRestingView } from '../../core/map/useChartView';
import type { AnswerState } from '../../core/net/answer';
import { useReportState } from '../../core/net/reportState';
import { useAnswer } from '../../core/net/useAnswer';
import { useLayerTime } from '../../core/session/useLayerTime';
import { hoursIn } from '../../core/session/useShown';
import { useLandReady } from '../../geo/land/useLandReady';
import { useAlertThresholds } from '../alertThresholds';
import { tooltips } from '../chart/texts';
import { drawUnknown } from '../fog/unknownMark';
import { nodesOf } from '../passage/lattice';
import { viewLattice } from '../view/viewLattice';
import { modelComparison, waveModels as texts } from './comparisonTexts';
import {
  WAVE_MODEL_LABELS,
  type WaveAgreement,
  WaveEnsembles,
  waveAgreement,
  waveModelsPath,
} from './waveModels';

/** Debounce: each pan and zoom costs part of the service's allowance. */
const REST_MS = 1000;
const MAX_POINTS = 50;
const CLOSEST_DEG = 0.5;
const COLOURS = { high: '#4ade80', medium: '#fbbf24', low: '#f87171' };

interface WaveMark extends LatLng {
  agreement: WaveAgreement;
  /** Only some hours of the shown day are known, and their waves are within the sailor's limit. */
  isUnsure: boolean;
}

const metres = (value: number) => formatWithUnit(value, 'm', 1);

const LOOK: MarkLook<WaveMark> = {
  draw(context, { agreement: { confidence, maxSpreadM, highestM }, isUnsure }) {
    // Replaces the whole ring, since a height and a colour from a few hours would look like a
    // statement about the day.
    if (isUnsure) return drawUnknown(context);
    context.strokeStyle = COLOURS[confidence];
    context.fillStyle = COLOURS[confidence];
    // Models that agree get a line of 1.5 px, and the width stops growing at 4 px, reached at a
    // difference of 2.5 m.
    context.lineWidth = Math.min(4, 1.5 + maxSpreadM);
    context.beginPath();
    context.arc(0, 0, 13, 0, 2 * Math.PI);
    context.stroke();
    context.beginPath();
    context.arc(0, 0, 3, 0, 2 * Math.PI);
    context.fill();
    context.textAlign = 'center';
    context.font = CHART_FONT;
    writeOnChart(context, `±${formatNumber(maxSpreadM / 2, 1)}`, 0, -19);
    context.font = `bold ${CHART_FONT}`;
    writeOnChart(context, metres(highestM), 0, 28);
  },
  radiusPx: 24,
};

/** Layer that shows at several places how well the wave models agree on the shown hour, or on the worst of the shown day. */
export function WaveConfidenceLayer() {
  const t = useText();
  const isLandKnown = useLandReady();
  const view = useRestingView(REST_MS);
  // Without the land data no point can be told to be at sea, so the list stays empty and no path
  // is built. Longitudes are folded for the land test only; the places keep those of the lattice,
  // which may run past 180 degrees.
  const places = useMemo(
    () =>
      isLandKnown
        ? nodesOf(viewLattice(view, MAX_POINTS, CLOSEST_DEG)).filter(
            ({ lat, lng }) => !isLand(lat, foldLongitude(lng)),
          )
        : [],
    [view, isLandKnown],
  );
  const path = places.length > 0 ? waveModelsPath(places) : null;
  const answer = useAnswer('openMeteoMarine', path, WaveEnsembles);
  const ensembles = answer?.phase === 'ready' ? answer.value : null;
  const moment = useLayerTime();
  const limitM = useAlertThresholds((s) => s.thresholds.waveHeightWarn);
  const marks = useMemo(() => {
    const { length } = hoursIn(moment);
    return (ensembles ?? []).flatMap((ensemble, i): WaveMark[] => {
      const agreement = waveAgreement(ensemble, moment.from, moment.from + length * HOUR_MS);
      // Null means that no shown hour has values from two models, so there is nothing to draw
      // here.
      if (!agreement) return [];
      // The missing hours could bring higher waves, so low ones in the known hours don't settle
      // the day. Waves at or above the limit do, whatever the other hours hold. With a limit of 2
      // m and 10 of 24 hours known, a highest value of 1 m is unsure, but 3 m is drawn as a ring.
      const isUnsure = agreement.hours < length && agreement.highestM < limitM;
      return [{ ...(places[i] as LatLng), agreement, isUnsure }];
    });
  }, [ensembles, places, moment, limitM]);
  // Null means that no answer is ready yet, which isn't reported. An empty list, from an answer
  // without data, is.
  const hasNone = ensembles !== null && marks.length === 0;
  useReportState(
    useMemo(
      (): AnswerState | null => (hasNone ? { phase: 'failed', reason: { text: texts.onlyOne } } : null),
      [hasNone],
    ),
  );
  const tooltipHtml = useCallback(
    ({ agreement: { confidence, meanM, spreadM, maxSpreadM, models }, isUnsure }: WaveMark) => {
      // Matches the drawing, which shows no figures for such a mark either.
      if (isUnsure) return t(tooltips.partOfDay);
      return [
        `<b>${t(texts.title)}</b>`,
        `<b class="scaled" style="--scale: ${COLOURS[confidence]}">${t(texts[confidence])}</b>`,
        `${t(texts.average)} ${metres(meanM)} · ${t(texts.spread)} ±${metres(spreadM / 2)}`,
        `${t(texts.mostSpread)} ${metres(maxSpreadM)}`,
        ...models.map(
          ({ id, stats }) =>
            `${id === null ? t(modelComparison.onlyOne) : WAVE_MODEL_LABELS[id]}: ${metres(stats.mean)} (${t(texts.most)} ${metres(stats.max)})`,
        ),
      ].join('<br>');
    },
    [t],
  );
  return <GridLayer symbols={marks} look={LOOK} tooltipHtml={tooltipHtml} />;
}
