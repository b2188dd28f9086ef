/*
 * Holds the English and French texts for the layers of model spread and wave confidence.
 */
import { defineTexts } from '../../core/i18n/texts';

/**
 * The names in double braces must match the values that the tooltip passes. `half` is half a
 * spread, but `degrees` is already the largest deviation from the mean, so it isn't halved.
 */
export const modelSpread = defineTexts({
  layer: ['Model Spread', 'Écart modèles'],
  layerTooltip: [
    'Multi-model forecast uncertainty overlay (GFS, ECMWF, ICON...)',
    'Incertitude entre modèles de prévision (GFS, ECMWF, ICON...)',
  ],
  confidence: ['Confidence {{percent}}%', 'Confiance {{percent}} %'],
  wind: ['Wind: ±{{half}} kts (mean {{mean}} kts)', 'Vent : ±{{half}} kts (moy. {{mean}} kts)'],
  pressure: ['Pressure: ±{{half}} hPa', 'Pression : ±{{half}} hPa'],
  direction: ['Direction: ±{{degrees}}°', 'Direction : ±{{degrees}}°'],
});

export const waveConfidence = defineTexts({
  layer: ['Wave Confidence', 'Confiance Houle'],
  layerTooltip: [
    'Forecast confidence — compares ECMWF WAM, GFS Wave & DWD GWAM models',
    'Confiance de la prévision — compare les modèles ECMWF WAM, GFS Wave et DWD GWAM',
  ],
});
