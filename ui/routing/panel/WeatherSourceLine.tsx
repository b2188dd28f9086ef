/*
 * Tells the sailor which weather a routing result rests on, one line for each source. The main
 * source comes first, followed by any further ones listed with it, and each line is worded as a
 * named file or as an Open-Meteo forecast.
 */
import { useContentLanguage } from '../../core/i18n/language';
import { defineTexts, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import kit from '../../core/kit/kit.module.css';
import type { IsochroneResult } from '../isochroneResult';

const texts = defineTexts({
  file: ['Weather: {{filename}}, run of {{time}}', 'Météo : {{filename}}, calcul du {{time}}'],
  forecast: [
    'Weather: Open-Meteo forecast, fetched {{time}}',
    'Météo : prévision Open-Meteo, chargée le {{time}}',
  ],
});

/**
 * Names each forecast that a result's figures come from. Shows nothing for climate data, which has a warning of its own.
 */
export function WeatherSourceLine({
  result,
}: {
  result: Pick<IsochroneResult, 'reckonedIn' | 'forecastAt'>;
}) {
  const t = useText();
  const language = useContentLanguage();
  const { reckonedIn, forecastAt } = result;
  // Without a source or a time there is nothing to name. The check against undefined lets a time
  // of 0 through.
  if (!reckonedIn || forecastAt === undefined) return null;
  const { filename, toldBy = [] } = reckonedIn;
  // The main source takes its time from forecastAt, while those in toldBy bring their own.
  return [{ filename, at: forecastAt }, ...toldBy].map(({ filename, at }) => {
    const time = dayAndClockText(at, language);
    return (
      <span key={filename ?? ''} className={kit.note} style={{ overflowWrap: 'anywhere' }}>
        {filename ? t(texts.file, { filename, time }) : t(texts.forecast, { time })}
      </span>
    );
  });
}
