import { NumberInput } from '@mantine/core';
import { POLL_MINUTES, SHELTER_CONFIG_DEFAULTS, useShelterConfig } from '../../ahead/danger/useShelterConfig';
import { useText } from '../../core/i18n/texts';
import { Section } from '../../core/kit/Panel';
import { shelterTexts as texts } from './shelterTexts';

/** The typed number of minutes, clamped to its limits; the default if it is 0 or not a number. */
const clampedMinutes = (typed: string | number) =>
  Math.max(
    POLL_MINUTES.min,
    Math.min(
      POLL_MINUTES.max,
      Number.parseInt(String(typed), 10) || SHELTER_CONFIG_DEFAULTS.alertPollMinutes,
    ),
  );

/** The settings field for the interval at which the weather on the active route is checked. */
export function ShelterRouteSettings() {
  const t = useText();
  const { config, updateConfig } = useShelterConfig();
  return (
    <Section title={t(texts.title)}>
      <NumberInput
        key={config.alertPollMinutes}
        label={t(texts.interval)}
        description={t(texts.intervalHelp)}
        defaultValue={config.alertPollMinutes}
        min={POLL_MINUTES.min}
        max={POLL_MINUTES.max}
        step={POLL_MINUTES.step}
        onBlur={({ currentTarget }) =>
          updateConfig({ alertPollMinutes: clampedMinutes(currentTarget.value) })
        }
      />
    </Section>
  );
}
