import type { CSSProperties } from 'react';
import { compass8 } from '../../../common/compass';
import { formatAge } from '../../core/i18n/durations';
import { formatLetters } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { weatherNames } from '../../core/i18n/weatherNames';
import kit from '../../core/kit/kit.module.css';
import { Age } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { useNow } from '../../core/kit/useNow';
import { FactRows } from '../../harbours/card/FactRows';
import type { Cyclone, CyclonePosition } from '../../weather/cyclones/cyclone';
import { isOldAdvisory } from '../../weather/cyclones/cycloneAdvisories';
import { cyclones as texts } from '../../weather/cyclones/cycloneTexts';
import styles from '../hazards.module.css';
import { categoryText, cycloneColour } from './cycloneKinds';

const MINUTE_MS = 60_000;
const MAX_ROWS = 8;

/** A sentence with the age of a cyclone's advisory. */
export function AdvisoryAge({ cyclone }: { cyclone: Cyclone | null }) {
  const t = useText();
  const now = useNow(MINUTE_MS);
  const advisoryMs = cyclone?.advisoryMs ?? null;
  return t(
    advisoryMs === null ? texts.unknownAge : texts.oldAdvisory,
    advisoryMs === null ? {} : { age: formatAge(Math.max(0, now - advisoryMs)) },
  );
}

interface CycloneCardProps {
  cyclone: Cyclone | null;
  /** The position whose mark was clicked; by default the current one. */
  position?: CyclonePosition;
  alert?: string;
}

/** Popup content: wind, movement and forecast of a cyclone. */
export function CycloneCard({ cyclone, position, alert }: CycloneCardProps) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(MINUTE_MS);
  const shownPosition = position ?? cyclone?.positions[0];
  const isNow = shownPosition === cyclone?.positions[0];
  const knots = (speed: number | null | undefined) => speed != null && `${speed} kts`;
  const isOld = isOldAdvisory(cyclone?.advisoryMs ?? null, now);
  const age = <AdvisoryAge cyclone={cyclone} />;
  const movement =
    isNow && cyclone?.towardsDeg != null
      ? [formatLetters(compass8(cyclone.towardsDeg)), knots(cyclone.speedKn)].filter(Boolean).join(' ')
      : null;
  return (
    <>
      {alert && <Notice signal="danger" title={alert} />}
      {cyclone && (
        <div className={kit.note}>
          {[cyclone.basin, shownPosition?.development].filter(Boolean).join(' · ')}
        </div>
      )}
      {shownPosition && (
        <FactRows
          rows={[
            [texts.at, shownPosition.timeMs !== null && dayAndClockText(shownPosition.timeMs, language)],
            [
              texts.wind,
              knots(shownPosition.windKn) &&
                `${knots(shownPosition.windKn)} · ${categoryText(shownPosition.category)}`,
            ],
            [weatherNames.gusts, knots(shownPosition.gustKn)],
            [texts.movement, movement],
          ]}
        />
      )}
      {cyclone && cyclone.positions.length > 1 && (
        <table className={styles.track}>
          <caption>{t(texts.forecast)}</caption>
          <tbody>
            {cyclone.positions.slice(0, MAX_ROWS).map(({ timeMs, windKn, category }, i) => (
              <tr key={i}>
                <td>{timeMs === null ? '--' : dayAndClockText(timeMs, language)}</td>
                <td className="scaled" style={{ '--scale': cycloneColour(category) } as CSSProperties}>
                  {categoryText(category)}
                </td>
                <td>{knots(windKn) || '--'}</td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
      {cyclone && <div className={kit.note}>{isOld ? <Age>{age}</Age> : age}</div>}
      <div className={kit.note}>{t(texts.coneMeaning)}</div>
    </>
  );
}
