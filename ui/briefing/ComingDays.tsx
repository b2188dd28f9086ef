import { DaysAtAGlance } from '../ahead/danger/RouteWeatherAlertsPanel';
import type { RouteAlertCheck } from '../ahead/danger/routeDanger';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { legWeather as texts } from './briefingTexts';
import { coversWholeRoute } from './quietDays';

/** A chip for each coming day with the worst weather on the checked part of the route. */
export function ComingDays({ check, routeNm }: { check: RouteAlertCheck; routeNm: number }) {
  const t = useText();
  const isWholeRoute = coversWholeRoute(check, routeNm);
  const miles = { looked: Math.round(check.checkedNm), all: Math.round(routeNm) };
  return (
    <Section title={t(texts.comingDays)} note={t(isWholeRoute ? texts.anywhere : texts.firstMiles, miles)}>
      <DaysAtAGlance check={check} showsClear={isWholeRoute} />
    </Section>
  );
}
