/*
 * Lists the full record of a community point as sections of figures and chips, followed by its
 * review. A constant table says which fields belong to which section, and one component renders
 * each entry of it against the matching part of the record. Sections without a usable value
 * disappear, so a sparse record gives a short page. To show another field of an existing section,
 * add it to the table with its label.
 */
import type { ReactNode } from 'react';
import { formatDate, formatNumber } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Chip } from '../../core/kit/signals';
import styles from '../card/card.module.css';
import { FactRows } from '../card/FactRows';
import { communityDetails as texts } from '../harbourTexts';
import { type ActiveCaptainSummary, lengthUnitOf } from './activeCaptain';

/**
 * The values stay unknown because the record's parts are not validated field by field when they
 * are read. Whoever reads a value here has to check its type first.
 */
type Answers = Readonly<Record<string, unknown>>;
type Labels = Readonly<Record<string, Text>>;

/** One section of the details, with the labels of the fields that it shows. */
interface Part {
  /**
   * These names are also keys of the summary, which lets a part look up its own record.
   */
  field: 'dockage' | 'fuel' | 'mooring' | 'navigation' | 'amenity' | 'services';
  title: Text;
  /** Fields that hold a count or a length. */
  figures?: Labels;
  /** Fields that hold "Yes", "No" or "Unknown". */
  answers: Labels;
}

/**
 * The sections appear in this order. The keys under figures and answers must match the record's
 * field names exactly: a misspelt one compiles, but its value would never be found.
 */
const PARTS: readonly Part[] = [
  {
    field: 'dockage',
    title: texts.dockage,
    figures: {
      total: texts.totalSlips,
      loaMax: texts.loaMax,
      beamMax: texts.beamMax,
      depthDockage: texts.depth,
    },
    answers: {
      floatingDock: texts.floating,
      fixedDock: texts.fixed,
      transient: texts.transient,
      isFree: texts.free,
      secureAccess: texts.secure,
      acPower30: texts.power30,
      acPower50: texts.power50,
      acPower100: texts.power100,
    },
  },
  {
    field: 'fuel',
    title: texts.fuel,
    figures: { depthFuel: texts.depth },
    answers: {
      diesel: texts.diesel,
      gas: texts.gas,
      propane: texts.propane,
      electric: texts.electric,
      ethanolFree: texts.ethanolFree,
    },
  },
  {
    field: 'mooring',
    title: texts.mooring,
    figures: { total: texts.totalMoorings },
    answers: {
      transient: texts.transient,
      isFree: texts.free,
      dinghy: texts.dinghy,
      launch: texts.launch,
      liveaboard: texts.liveaboard,
    },
  },
  {
    field: 'navigation',
    title: texts.navigation,
    figures: { bridgeHeight: texts.bridgeHeight },
    answers: { fixedBridge: texts.fixedBridge, current: texts.current },
  },
  {
    field: 'amenity',
    title: texts.amenities,
    answers: {
      wifi: texts.wifi,
      shower: texts.shower,
      laundry: texts.laundry,
      restaurant: texts.restaurant,
      bar: texts.bar,
      restroom: texts.restroom,
      water: texts.water,
      trash: texts.trash,
      pets: texts.pets,
      lodging: texts.lodging,
      transportation: texts.transport,
      boatRamp: texts.boatRamp,
    },
  },
  {
    field: 'services',
    title: texts.services,
    answers: {
      haulOut: texts.haulOut,
      pumpOut: texts.pumpOut,
      mechanical: texts.mechanical,
      electronics: texts.electronics,
      fiberglass: texts.fiberglass,
      sailsAndRigging: texts.rigging,
      bottomPainting: texts.bottomPainting,
      welding: texts.welding,
      repair: texts.repair,
      storage: texts.storage,
      towing: texts.towing,
      charter: texts.charter,
    },
  },
];

/**
 * Figures named here are plain numbers; the others are lengths and get a unit.
 */
const COUNTS = new Set(['total']);
const MAX_REVIEW_LETTERS = 500;

/**
 * Turns "Unknown" and values that aren't strings into an empty string, so that callers only need
 * to test for emptiness.
 */
const textOf = (value: unknown) => (typeof value === 'string' && value !== 'Unknown' ? value : '');

/** All details of a place from ActiveCaptain, a harbour guide that sailors write themselves. */
export function CommunityDetails({ summary }: { summary: ActiveCaptainSummary | null }) {
  const t = useText();
  if (!summary) return <div className={kit.note}>{t(texts.none)}</div>;
  const { contact } = summary;
  // Ordered from street to country. Parts that are unknown or absent are filtered out before
  // joining, so no stray commas remain.
  const address = [contact.addressStreet, contact.addressCity, contact.addressState, contact.addressCountry];
  return (
    <>
      <FactRows
        rows={[
          [texts.email, contact.email && <a href={`mailto:${contact.email}`}>{contact.email}</a>],
          [texts.address, address.map(textOf).filter(Boolean).join(', ')],
        ]}
      />
      {PARTS.map((part) => (
        <Details key={part.field} part={part} record={summary[part.field]} />
      ))}
      <Review summary={summary} />
    </>
  );
}

/** One section of the details. */
function Details({ part, record }: { part: Part; record: Answers }) {
  const t = useText();
  const unit = lengthUnitOf(record);
  // With a distance unit of "m", a loaMax of 20 is shown in m, a total of 20 has no unit, and a
  // depthFuel of 3 is still in ft. Absent, zero and negative values become null, which the test
  // for an empty section below relies on.
  const figures = Object.entries(part.figures ?? {}).map(([field, label]): [Text, ReactNode] => {
    const value = record[field];
    if (typeof value !== 'number' || value <= 0) return [label, null];
    const isFeet = field === 'depthFuel'; // always in feet
    return [label, COUNTS.has(field) ? value : `${formatNumber(value)} ${isFeet ? 'ft' : unit}`];
  });
  // An unknown answer gives no chip, while a known one other than "Yes" is shown as a negation.
  // Chips of the navigation section never get the good signal, since a fixed bridge or a current
  // is no advantage.
  const answers = Object.entries(part.answers).flatMap(([field, label]) => {
    const answer = textOf(record[field]);
    return answer ? [{ field, label, isThere: answer === 'Yes' }] : [];
  });
  // Without this, a section with nothing to show would still put its title on the page.
  if (answers.length === 0 && figures.every(([, value]) => !value)) return null;
  return (
    <Section title={t(part.title)}>
      <FactRows rows={figures} />
      <div className={styles.chips}>
        {answers.map(({ field, label, isThere }) => (
          <Chip key={field} signal={isThere && part.field !== 'navigation' ? 'good' : undefined}>
            {isThere ? t(label) : t(texts.not, { name: t(label) })}
          </Chip>
        ))}
      </div>
    </Section>
  );
}

function Review({ summary: { reviewSummary, featuredReview } }: { summary: ActiveCaptainSummary }) {
  const t = useText();
  const language = useContentLanguage();
  // The fallback for an unreadable review holds only a rating of 0, so text and date need defaults
  // here.
  const { text = '', dateVisited = '', rating } = featuredReview;
  // An absent or unreadable date gives NaN, which fails the comparison with 0 below, so no date is
  // shown. A date without a time is parsed as midnight UTC; formatting it in UTC keeps the day
  // from slipping back in time zones west of Greenwich.
  const visited = Date.parse(dateVisited);
  // Has to stay below the hooks, which React requires to run in the same order at each render. A
  // featured rating alone, without text or a summary, is not enough for a section.
  if (!reviewSummary && !text) return null;
  const { averageRating = 0, numberOfReviews = 0 } = reviewSummary ?? {};
  return (
    <Section
      title={t(texts.review)}
      note={
        reviewSummary &&
        `${formatNumber(averageRating, 1)}/5 (${t(texts.reviews, { count: numberOfReviews })})`
      }
    >
      {text && (
        <div className={styles.notes}>
          {text.slice(0, MAX_REVIEW_LETTERS)}
          {text.length > MAX_REVIEW_LETTERS && '…'}
        </div>
      )}
      <div className={kit.note}>
        {visited > 0 &&
          formatDate(visited, { day: 'numeric', month: 'long', year: 'numeric', timeZone: 'UTC' }, language)}
        {rating > 0 && ` ★ ${formatNumber(rating)}`}
      </div>
    </Section>
  );
}
