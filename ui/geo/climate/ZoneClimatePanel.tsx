/*
 * Renders the climate of the zone whose id the shared zone choice holds, for the month in the
 * shared month store. The id is looked up and localized, then its position and best months go with
 * that month's data to the statistics below. The month buttons write to the same store that the
 * panel reads, so a click comes back through the hook and no month is kept here. The hooks stand
 * before the early return, because React needs them in the same order on each render.
 */
import { Wind, X } from 'lucide-react';
import { useMemo } from 'react';
import { formatLetters } from '../../core/i18n/format';
import { MONTHS, MONTHS_ABBR } from '../../core/i18n/months';
import { useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { LongText, longTexts } from '../../core/kit/LongText';
import { Section } from '../../core/kit/Panel';
import { Empty } from '../../core/kit/phases';
import { common } from '../../core/kit/texts';
import { useOverlays } from '../../core/session/overlays';
import { setMonth, useMonth } from '../../core/session/useMonth';
import { useZoneLocalizer } from './namedZones';
import { findZoneById, isNamedZone, wholeDegrees, zoneMonthData } from './oceanZones';
import { cycloneBasinAt } from './stormSeasons';
import { zone as texts } from './texts';
import { ZoneMonthStats } from './ZoneMonthStats';
import { closeZone, useChosenZoneId } from './zoneChoice';
import styles from './zonePanels.module.css';

/**
 * Functions around dynamic imports leave it to `longTexts` when a language is loaded.
 */
const zoneTexts = longTexts(
  async () => (await import('../../../content/zones/en')).zones,
  async () => (await import('../../../content/zones/fr')).zones,
);

/** The sidebar's panel with the climate of the selected ocean zone. */
export function ZoneClimatePanel() {
  const month = useMonth((s) => s.month);
  const zoneId = useChosenZoneId();
  const hasRoses = useOverlays((s) => s.showWindRoses);
  const t = useText();
  const localize = useZoneLocalizer();
  // `localize` is one of two fixed functions, so the memo holds until the zone or the language
  // changes; a new month doesn't make a new French copy of the zone.
  const selectedZone = useMemo(() => {
    const zone = zoneId === null ? null : findZoneById(zoneId);
    return zone && localize(zone);
  }, [zoneId, localize]);
  if (!selectedZone) {
    // The hint asks for a click on a wind rose, so it appears only while roses are shown.
    // Otherwise the result is `false`, which React renders as nothing.
    return (
      hasRoses && (
        <Empty icon={Wind}>
          <b>{t(texts.noZoneSelected)}</b>
          <p>{t(texts.clickWindRose)}</p>
        </Empty>
      )
    );
  }
  const { id, lat, lng, bestMonths } = selectedZone;
  // Without data the month buttons stay in place and only the statistics give way to a message.
  const monthData = zoneMonthData(id, month);
  return (
    <>
      <Section>
        <div className={`${kit.titleLine} ${styles.head}`}>
          <h2>{selectedZone.name}</h2>
          <span className={kit.soft}>
            {wholeDegrees(lat, 'NS')} {formatLetters(wholeDegrees(lng, 'EW'))}
          </span>
          <IconButton icon={X} label={t(common.close)} onClick={closeZone} />
        </div>
        {isNamedZone(selectedZone) ? (
          <LongText texts={zoneTexts}>{(zones) => <p>{zones[selectedZone.id]}</p>}</LongText>
        ) : (
          <p>{selectedZone.description}</p>
        )}
        <p className={kit.soft}>
          {t(texts.pilotChartExplanation)} {t(texts.estimates)}
        </p>
      </Section>
      <Section title={t(texts.bestMonths)}>
        <div className={styles.months}>
          {MONTHS_ABBR.map((abbreviation, i) => {
            // `i` counts from 0 but months from 1: best months 12 and 1 mark the buttons with `i`
            // 11 and 0.
            const best = bestMonths.includes(i + 1);
            const name = t(MONTHS[i] ?? abbreviation);
            return (
              <button
                key={name}
                type="button"
                aria-label={best ? t(texts.isBestMonth, { month: name }) : name}
                aria-pressed={month === i + 1}
                data-best={best || undefined}
                onClick={() => setMonth(i + 1)}
              >
                {t(abbreviation)}
              </button>
            );
          })}
        </div>
      </Section>
      {monthData ? (
        <ZoneMonthStats
          data={monthData}
          bestMonths={bestMonths}
          cycloneBasin={cycloneBasinAt(lat, lng, month)}
        />
      ) : (
        <p>{t(texts.noData)}</p>
      )}
    </>
  );
}
