/*
 * Draws how well a place is sheltered from wind and sea, now and in the hours ahead.
 * `AnchorageProtectionPanel` gets the protection from `useProtection` and hands it to
 * `ProtectionContent`, which picks the view for its phase. Once ready, the hours feed both the
 * scores and the compass with its hour buttons. The first hour counts as the present one
 * throughout, so the list must be in order of time. Scores, wind and sea can be missing in an
 * hour, and each part handles that itself. The only state kept here is the hour chosen for the
 * compass.
 */
import { RotateCw, Shield, ShieldAlert, ShieldCheck, ShieldX } from 'lucide-react';
import { useState } from 'react';
import { compass8, compass16 } from '../../../common/compass';
import type { LatLng } from '../../../common/sphere';
import { HOUR_MS } from '../../../common/utcTime';
import { formatLetters, formatNumber, formatWithUnit } from '../../core/i18n/format';
import { type ContentLanguage, useContentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { beaufort, weatherNames } from '../../core/i18n/weatherNames';
import { Figures } from '../../core/kit/Figures';
import { Fold } from '../../core/kit/Fold';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { WeatherOrigins } from '../../weather/at/WeatherOrigins';
import { PresentSky } from './PresentSky';
import {
  dominantSea,
  leastSheltered,
  type ProtectionHour,
  protectionScoreColor,
  rollingHour,
  STAY_HOURS,
} from './protection';
import styles from './protection.module.css';
import { protection as texts } from './protectionTexts';
import { ShelterCompass } from './ShelterCompass';
import { openArcs, SHELTER_SECTOR_COUNT, type ShelterSector } from './sectors';
import { type Protection, useProtection } from './useProtection';

/** Gusts are shown if they exceed the wind by this much. */
const GUSTY_KN = 5;

/**
 * Must stay sorted from the highest score down, since the first match wins: 65 fails the 80 and
 * takes `Shield` at 50.
 */
const ICONS = [
  { minScore: 80, icon: ShieldCheck },
  { minScore: 50, icon: Shield },
  { minScore: 25, icon: ShieldAlert },
  { minScore: 0, icon: ShieldX },
];

/** A shield whose shape shows the score's band without the need of colour. */
export function ProtectionScoreIcon({ score }: { score: number }) {
  // The fallback serves a score that matches no band, such as a negative one.
  const Icon = ICONS.find(({ minScore }) => score >= minScore)?.icon ?? ShieldX;
  return <Icon size={16} className={styles.icon} aria-hidden />;
}

/** "72 %" in the colour of its band; unknown is "--". */
export const Score = ({ score }: { score: number | null }) =>
  score === null ? (
    <span className={kit.soft}>--</span>
  ) : (
    <b className="scaled" style={{ ['--scale' as string]: protectionScoreColor(score) }}>
      {score} %
    </b>
  );

/** "WSW (250°)" */
const fromText = (degrees: number, language: ContentLanguage) =>
  `${formatLetters(compass16(degrees), language)} (${Math.round(degrees) % 360}°)`;

function windText(
  wind: { speed: number; gust: number | null; direction: number },
  language: ContentLanguage,
) {
  // Compares the unrounded speeds, and the gust must exceed the wind by more than the limit: 15
  // and 20 kts show no gust, 14.6 and 19.8 become "15 kts G20".
  const gust = wind.gust !== null && wind.gust - wind.speed > GUSTY_KN ? ` G${Math.round(wind.gust)}` : '';
  return `${Math.round(wind.speed)} kts${gust} ${fromText(wind.direction, language)}`;
}

/** "Open: SE–SW". Also the compass's label for screen readers. */
export function sidesText(
  sectors: readonly ShelterSector[],
  t: TextLookup,
  language: ContentLanguage,
): string {
  const arcs = openArcs(sectors);
  if (arcs.length === 0) return t(texts.openNone);
  // Has to be tested before the sides are named: a circle open all round has no two ends that
  // could describe it.
  if (sectors.filter((sector) => !sector.protected).length === SHELTER_SECTOR_COUNT) return t(texts.openAll);
  // The set merges the ends of a narrow arc: if both round to SE, it reads "SE", not "SE–SE".
  const sides = arcs.map(({ fromDeg, toDeg }) =>
    [...new Set([compass8(fromDeg), compass8(toDeg)])].map((side) => formatLetters(side, language)).join('–'),
  );
  // Separate arcs can round to the same sides, which are then named only once.
  return t(texts.openTo, { sides: [...new Set(sides)].join(', ') });
}

interface SectorsAndHours {
  sectors: readonly ShelterSector[];
  hours: readonly ProtectionHour[];
}

/** The present score, with its wind and sea, and the lowest score of the next 24 hours. */
function Scores({ hours }: { hours: readonly ProtectionHour[] }) {
  const t = useText();
  const language = useContentLanguage();
  const [now] = hours;
  const least = leastSheltered(hours);
  // Without a score and a wind for the first hour nothing is drawn here, not even the lowest score
  // of the later hours.
  if (!now?.scores || !least?.scores || !now.wind) return null;
  const figure = (label: string, { overallScore }: { overallScore: number }) => ({
    label,
    value: overallScore,
    unit: '%',
    scale: protectionScoreColor(overallScore),
    icon: <ProtectionScoreIcon score={overallScore} />,
  });
  // Compares the objects, not their scores, so `leastSheltered` has to return an element of
  // `hours` rather than a copy. If the present hour is the least sheltered, its label needs no
  // time.
  const lowest =
    least === now ? t(texts.lowestNow) : t(texts.lowest, { time: dayAndClockText(least.timeMs, language) });
  const sea = now.sea && dominantSea(now.sea.value);
  // The present hour isn't part of the hours ahead, hence the minus one: for a stay of 24 hours,
  // 25 scored entries give 24 and no note, 19 give 18 and a note. It can't become negative,
  // because the first hour has a score at this point. Gaps between known hours lower the count
  // too.
  const knownHours = hours.filter(({ scores }) => scores).length - 1;
  const rolling = rollingHour(hours);
  return (
    <>
      {rolling && (
        <Notice signal="warn">
          {t(texts.rolling, {
            height: formatNumber(rolling.heightM, 1, language),
            time: dayAndClockText(rolling.timeMs, language),
          })}
        </Notice>
      )}
      <Figures figures={[figure(t(texts.now), now.scores), figure(lowest, least.scores)]} />
      {knownHours < STAY_HOURS && (
        <div className={kit.note}>{t(texts.knownFor, { known: knownHours, hours: STAY_HOURS })}</div>
      )}
      <div className={styles.line}>
        <span>
          {t(weatherNames.wind)} {windText(now.wind.value, language)},{' '}
          {t(beaufort(now.wind.value.speed).label)}
        </span>
        <Score score={now.scores.windScore} />
      </div>
      {sea && now.scores.swellScore !== null ? (
        <div className={styles.line}>
          <span>
            {t(weatherNames.swell)} {formatNumber(sea.heightM, 1, language)} m{' '}
            {fromText(sea.fromDeg, language)}
            {sea.periodS !== undefined &&
              `, ${t(texts.period, { seconds: formatWithUnit(sea.periodS, 's', 0) })}`}
          </span>
          <Score score={now.scores.swellScore} />
        </div>
      ) : (
        <div className={kit.note}>{t(texts.seaUnknown)}</div>
      )}
    </>
  );
}

const STEP_HOURS = 3;

/** The shelter compass for the chosen hour, and a button for every third hour. */
function SidesAndHours({ sectors, hours }: SectorsAndHours) {
  const t = useText();
  const language = useContentLanguage();
  // The start of the chosen hour rather than the hour itself, so that the choice survives new hour
  // objects after a refresh. Null stands for the first hour; pressing the chosen button again
  // returns to it.
  const [chosenMs, setChosenMs] = useState<number | null>(null);
  // Counts from the first hour, not by the clock: hours from 14:00 give 14:00, 17:00, 20:00, and
  // 25 hours give nine buttons. If the list later starts an hour further on, the steps shift with
  // it.
  const steps = hours.filter((_, i) => i % STEP_HOURS === 0);
  // A chosen time that is no longer among the steps falls back to the first one.
  const shownHour = steps.find(({ timeMs }) => timeMs === chosenMs) ?? steps[0];
  // Only an empty list of hours ends here; an hour without scores is still shown, with "--" on its
  // button.
  if (!shownHour) return null;
  const sea = shownHour.sea && dominantSea(shownHour.sea.value);
  return (
    <div className={styles.body}>
      <div className={styles.sides}>
        <ShelterCompass
          sectors={sectors}
          windDirection={shownHour.wind?.value.direction ?? null}
          swellDirection={sea?.fromDeg ?? null}
          score={shownHour.scores?.overallScore ?? null}
          isRolling={rollingHour([shownHour]) !== null}
          label={sidesText(sectors, t, language)}
        />
        <CompassLegend />
      </div>
      <fieldset className={styles.hours} aria-label={t(texts.hours)}>
        {steps.map((hour, i) => (
          <button
            key={hour.timeMs}
            type="button"
            aria-pressed={hour === shownHour}
            onClick={() => setChosenMs(hour === shownHour ? null : hour.timeMs)}
          >
            {i === 0 ? t(texts.now) : new Date(hour.timeMs).toISOString().slice(11, 16)}
            <span>
              {i === 0
                ? 'UTC'
                : `+${formatWithUnit((hour.timeMs - (steps[0]?.timeMs ?? 0)) / HOUR_MS, 'h', 0)}`}
            </span>
            <Score score={hour.scores?.overallScore ?? null} />
          </button>
        ))}
      </fieldset>
    </div>
  );
}

function CompassLegend() {
  const t = useText();
  // The marks use the same classes as the sectors and arrows in `ShelterCompass`, so a change of
  // style there reaches the legend too.
  const line = (className: string | undefined) => <path className={className} d="M2 6H22" />;
  const area = (className: string | undefined) => <rect className={className} width="24" height="12" />;
  const rows = [
    { text: texts.protected, mark: area(styles.protected) },
    { text: texts.exposed, mark: area(styles.exposed) },
    { text: weatherNames.wind, mark: line(styles.windArrow) },
    { text: weatherNames.swell, mark: line(styles.swellArrow) },
  ];
  return (
    <ul className={styles.legend}>
      {rows.map(({ text, mark }) => (
        <li key={t(text)}>
          <svg width={24} height={12} aria-hidden>
            {mark}
          </svg>
          {t(text)}
        </li>
      ))}
    </ul>
  );
}

interface ProtectionContentProps {
  protection: Protection;
  /**
   * Used by the button in the notice when the protection is unavailable. When it is ready, the
   * section's head offers the button instead.
   */
  refresh: () => void;
  /** The compass and the hours begin folded, as in a harbour's card. */
  isShort?: boolean;
}

/** The protection of a place in all its phases: loading, unavailable or ready. */
export function ProtectionContent({ protection, refresh, isShort }: ProtectionContentProps) {
  const t = useText();
  const language = useContentLanguage();
  if (protection.phase === 'loading') return <Waiting lines={2}>{t(texts.analyzing)}</Waiting>;
  if (protection.phase === 'unavailable')
    return (
      <Notice
        signal="warn"
        title={t(texts.unavailable)}
        action={<IconButton icon={RotateCw} label={t(texts.refresh)} onClick={refresh} />}
      >
        {t(protection.reason)}
      </Notice>
    );
  // Sectors and hours exist only in the ready phase, so both other phases must have returned
  // before this.
  const { sectors, hours } = protection;
  // Wind and sea of every hour in one flat list, 50 entries for 25 hours. Unknown ones are passed
  // on as they are, so `WeatherOrigins` has to cope with them.
  const values = hours.flatMap(({ wind, sea }) => [wind, sea]);
  return (
    <div className={styles.body}>
      <Scores hours={hours} />
      <div>{sidesText(sectors, t, language)}</div>
      {isShort ? (
        <Fold head={t(texts.sidesAndHours)}>
          <SidesAndHours sectors={sectors} hours={hours} />
        </Fold>
      ) : (
        <SidesAndHours sectors={sectors} hours={hours} />
      )}
      <div className={kit.note}>{t(texts.limits)}</div>
      <WeatherOrigins values={values} />
    </div>
  );
}

/** How a place is protected from wind and sea, now and for the next 24 hours. */
export function AnchorageProtectionPanel({ place, isShort }: { place: LatLng; isShort?: boolean }) {
  const t = useText();
  // Called here rather than in the content, so that the button in the head and the one in the
  // notice refresh the same protection.
  const { protection, refresh } = useProtection(place);
  return (
    <Section
      title={t(texts.title)}
      note={
        protection.phase === 'ready' && (
          <IconButton icon={RotateCw} label={t(texts.refresh)} onClick={refresh} />
        )
      }
    >
      <PresentSky place={place} />
      <ProtectionContent protection={protection} refresh={refresh} isShort={isShort} />
    </Section>
  );
}
