import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { DaysAtAGlance } from '../weather/danger/RouteWeatherAlertsPanel';
import type { RouteAlertCheck } from '../weather/danger/routeDanger';
import { legWeather as texts } from './briefingTexts';

/** The risk of each day, wherever the boat is then. */
export function ComingDays({ check }: { check: RouteAlertCheck }) {
  const t = useText();
  return (
    <Section title={t(texts.comingDays)} note={t(texts.comingDaysNote)}>
      <DaysAtAGlance check={check} />
    </Section>
  );
}
