/*
 * Lets the user pick a satellite link and a budget preset, and turns them into a size, a transfer
 * time, a cost and a request text. The section holds just the link and the preset as state;
 * `Estimate` works out everything else again at each render. Choosing a link also selects the
 * preset that suits it, while choosing a preset leaves the link alone. Without bounds there is
 * nothing to estimate, so a notice takes the place of the figures.
 */
import { useState } from 'react';
import type { Box } from '../../../common/sphere';
import { formatNumber, formatWithUnit } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { formatBytes } from '../../core/kit/formatBytes';
import kit from '../../core/kit/kit.module.css';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { ChoiceRow } from '../ChoiceRow';
import styles from '../weather.module.css';
import {
  budgetForecastSteps,
  budgetPresetForLink,
  buildSailDocsRequest,
  estimateGribSize,
  estimateLinkTransfer,
  GRIB_BUDGET_PRESETS,
  type GribBudgetPreset,
  type LinkId,
  SATELLITE_LINKS,
} from './download/gribRequest';
import { Facts } from './Facts';
import { GribRequestText } from './GribMail';
import { NoArea } from './NoArea';
import { gribBudget, gribMail } from './texts';

/**
 * The cast promises that the id is in the list. An id without an entry would give undefined, and
 * `Estimate` would fail when it takes the preset apart.
 */
const presetOf = (id: GribBudgetPreset['id']) =>
  GRIB_BUDGET_PRESETS.find((preset) => preset.id === id) as GribBudgetPreset;

/** Estimates how long the download of a forecast takes over the chosen connection, and what it costs. */
export function GribBudgetSection({ bounds }: { bounds: Box | null }) {
  const t = useText();
  const [link, setLink] = useState<LinkId>('iridium_go');
  // The link named here has to match the initial link above, or the section opens with a preset
  // meant for another connection. The state holds the list's own object, because the chips compare
  // presets by identity.
  const [preset, setPreset] = useState(presetOf(budgetPresetForLink('iridium_go')));
  // Overwrites a preset picked by hand, so that the profile fits the new link.
  const chooseLink = (id: LinkId) => {
    setLink(id);
    setPreset(presetOf(budgetPresetForLink(id)));
  };
  return (
    <div className={styles.rows}>
      <b>{t(gribBudget.connection)}</b>
      <div className={styles.choices}>
        {SATELLITE_LINKS.map(({ id, name }) => (
          <ChoiceChip key={id} chosen={id === link} onChoose={() => chooseLink(id)}>
            {name}
          </ChoiceChip>
        ))}
      </div>
      <span className={kit.soft}>{t(gribBudget.hint)}</span>
      <ChoiceRow label={t(gribBudget.profile)}>
        {GRIB_BUDGET_PRESETS.map((p) => (
          <ChoiceChip key={p.id} chosen={p === preset} onChoose={() => setPreset(p)}>
            {t(p.label)}
          </ChoiceChip>
        ))}
      </ChoiceRow>
      {bounds ? (
        <Estimate bounds={bounds} preset={preset} link={link} />
      ) : (
        <NoArea noRoute={gribMail.noRoute} />
      )}
    </div>
  );
}

function Estimate({ bounds, preset, link }: { bounds: Box; preset: GribBudgetPreset; link: LinkId }) {
  const t = useText();
  const { resolution, params, forecastHours, stepInterval } = preset;
  const size = estimateGribSize(bounds, preset);
  // The transfer is worked out from the estimated bytes, so the size has to come first. With a
  // `costUsd` of 0 the row for the cost is left out.
  const { label, costUsd, warning } = estimateLinkTransfer(size.estimatedBytes, link);
  // The request text takes its steps, resolution and parameters from the same preset as the
  // estimate, so the two describe the same download.
  const steps = budgetForecastSteps(preset);
  return (
    <>
      <Facts
        facts={[
          [t(gribBudget.gridPoints), size.gridPoints],
          [t(gribBudget.parameters), params.join(', ')],
          [
            t(gribBudget.steps),
            `${size.forecastSteps} (${formatWithUnit(forecastHours, 'h')} / ${formatWithUnit(stepInterval, 'h')})`,
          ],
          [t(gribBudget.resolution), `${resolution}°`],
          [t(gribBudget.size), formatBytes(size.estimatedBytes)],
          [t(gribBudget.time), <b key="time">{label}</b>],
          ...(costUsd > 0 ? [[t(gribBudget.cost), `$${formatNumber(costUsd, 2)}`] as const] : []),
        ]}
      />
      {warning && <Notice signal="warn">{t(warning)}</Notice>}
      <GribRequestText text={buildSailDocsRequest(bounds, { resolution, params, steps })} />
    </>
  );
}
