/*
 * Renders the controls for fishing scores and reports on the scan. Filter, zone, drawing mode and
 * cells live in the `useFishing` store, which the map layer reads too. So the draw button only
 * flips `isDrawing` and the layer does the drawing, while the growing list of cells comes back
 * here as progress. Clearing the zone is also how a running scan is cancelled. The time from
 * `useNow` decides the moon phase, the season and whether the cells are from an earlier day.
 */
import { Button } from '@mantine/core';
import { BookOpen, Moon, SquareDashed, X } from 'lucide-react';
import { HOUR_MS, utcDate } from '../../../common/utcTime';
import { formatCount } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { Busy } from '../../core/kit/Busy';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { ChoiceChip, Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { useChartPlace } from '../../core/session/useChartPlace';
import { openInAtlas } from '../atlas/useAtlas';
import styles from '../sealife.module.css';
import { FISHING_API_DAILY_BUDGET, useFishingApiCount } from './fishingBudget';
import { FISHING_SPECIES, isInSeason, moonPhaseFraction } from './fishingModel';
import { fishing as texts } from './fishingTexts';
import { moonPhaseName } from './scoreLook';
import { setZone, toggleSpecies, useFishing } from './useFishing';

/** Panel: chooses the species to score and the zone to scan. */
export function FishingZonesPanel() {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(HOUR_MS);
  const chartLat = useChartPlace((s) => s.center.lat);
  const count = useFishingApiCount();
  const { filter, zone, isDrawing, cells, total } = useFishing();
  // Seasons depend on the latitude. A zone from 46° to 48° is judged at its middle, 47°, wherever
  // the chart has been moved since; without a zone, the chart's centre counts.
  const lat = zone ? (zone.south + zone.north) / 2 : chartLat;
  // `getUTCMonth` counts from 0, so January becomes 1, the same numbering as in the gathered
  // environments.
  const month = new Date(now).getUTCMonth() + 1;
  // One cell is enough to tell the age of the scan, as `gatherEnvironments` gives all places of a
  // call the same time.
  const [first] = cells;
  const spent = count / FISHING_API_DAILY_BUDGET;
  // With a budget of 2000, the text turns to the warning colour at 1400 requests and to the danger
  // colour at 1800. The higher limit must be tested first, or it would never be reached. The
  // colour is only a hint: no request is held back here.
  const spentColour = spent >= 0.9 ? 'var(--danger)' : spent >= 0.7 ? 'var(--warn)' : undefined;
  // Requiring fewer cells than `total` also rules out a total of 0, so the percentage below never
  // divides by zero. A zone with a total of 0 gets the note about land instead.
  const isScanning = zone !== null && total !== null && cells.length < total;
  return (
    <div className={kit.stack}>
      <div>
        {t(texts.moonNow)}: {t(moonPhaseName(moonPhaseFraction(now)))}
      </div>
      <div className={styles.chips}>
        <Button
          leftSection={<SquareDashed size={16} aria-hidden />}
          aria-pressed={isDrawing}
          onClick={() => useFishing.setState({ isDrawing: !isDrawing })}
        >
          {t(isDrawing ? texts.drawCancel : zone ? texts.drawRedraw : texts.drawZone)}
        </Button>
        {zone && !isDrawing && (
          <Button leftSection={<X size={16} aria-hidden />} onClick={() => setZone(null)}>
            {t(texts.clearZone)}
          </Button>
        )}
      </div>
      {first && utcDate(first.environment.gatheredMs) !== utcDate(now) && (
        <Notice signal="warn">
          {t(texts.zoneIsOld, { day: dayText(first.environment.gatheredMs, language) })}
        </Notice>
      )}
      {zone && total === 0 && <p className={kit.note}>{t(texts.ashore)}</p>}
      {isScanning && (
        <Busy
          percent={(100 * cells.length) / total}
          label={t(texts.scanning, { done: cells.length, all: total })}
          onCancel={() => setZone(null)}
        />
      )}
      <div className={styles.chips}>
        {FISHING_SPECIES.map((species) => (
          <span key={species.id} className={styles.species}>
            <ChoiceChip chosen={filter.includes(species.id)} onChoose={() => toggleSpecies(species.id)}>
              {t(species.label)}
              {!isInSeason(species, month, lat) && (
                <Moon size={12} color="var(--warn)" role="img" aria-label={t(texts.outOfSeason)} />
              )}
            </ChoiceChip>
            <IconButton
              icon={BookOpen}
              size={32}
              label={`${t(texts.openInAtlas)}: ${t(species.label)}`}
              onClick={() => openInAtlas(species)}
            />
          </span>
        ))}
      </div>
      <p className={kit.note}>
        <Moon size={12} color="var(--warn)" aria-hidden /> {t(texts.outOfSeason)} ·{' '}
        {t(isDrawing ? texts.drawHint : zone ? texts.zoneHint : texts.clickHint)}
      </p>
      <p className={kit.note}>
        <span style={{ color: spentColour }}>
          {t(texts.budget, { count: formatCount(count), budget: formatCount(FISHING_API_DAILY_BUDGET) })}.
        </span>{' '}
        {t(texts.sources)}
      </p>
    </div>
  );
}
