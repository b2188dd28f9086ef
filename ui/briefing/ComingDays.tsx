import { DaysAtAGlance } from '../ahead/danger/RouteWeatherAlertsPanel';
import type { RouteAlertCheck } from '../ahead/danger/routeDanger';
import { useText } from '../core/i18n/texts';
import { Section } from '../core/kit/Panel';
import { legWeather as texts } from './briefingTexts';
import { looksAtAll } from './quietDays';

/** The risk of each day, wherever the boat is then. */
export function ComingDays({ check, routeNm }: { check: RouteAlertCheck; routeNm: number }) {
  const t = useText();
  const isAll = looksAtAll(check, routeNm);
  const miles = { looked: Math.round(check.checkedNm), all: Math.round(routeNm) };
  return (
    <Section title={t(texts.comingDays)} note={t(isAll ? texts.anywhere : texts.firstMiles, miles)}>
      <DaysAtAGlance check={check} showsClear={isAll} />
    </Section>
  );
}
