/*
 * Builds the card of one community point and gathers what is known about it into text for the
 * language model. The card reads the point's record from the store, shows its contact rows, and
 * then either short service chips in the popup or the full details on the page. The same record,
 * flattened to English lines, goes to the enrichment together with the facts of nearby points.
 * Hazards get neither a description nor an enrichment.
 */
import { PanelRightOpen } from 'lucide-react';
import { haversineNm } from '../../../common/sphere';
import { formatNumber } from '../../core/i18n/format';
import { type TextLookup, textsIn, useText } from '../../core/i18n/texts';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Chip } from '../../core/kit/signals';
import { AboutPlace, FirstAboutPlace } from '../../core/map/places/AboutPlace';
import { openCommunityPoint } from '../browse/openPlaces';
import styles from '../card/card.module.css';
import { contactRows } from '../card/contactRows';
import { FactRows } from '../card/FactRows';
import { PlaceHeader } from '../card/PlaceHeader';
import { Enrichment } from '../enrich/Enrichment';
import { harbourServices, place as placeTexts, communityPoints as texts } from '../harbourTexts';
import {
  type ActiveCaptainPoi,
  type ActiveCaptainSummary,
  getActiveCaptainSummary,
  useCommunityPoints,
} from './activeCaptain';
import { CommunityDetails } from './CommunityDetails';
import { COMMUNITY_KINDS, cardPlaceOf } from './communityKinds';

/** Short labels of the services that a place from ActiveCaptain has. */
function offers(t: TextLookup, { fuel, amenity, dockage, mooring }: ActiveCaptainSummary): string[] {
  // Only the exact string "Yes" yields a label, so "No", "Unknown" and an absent field add
  // nothing. The labels' order decides the order of the chips.
  const labelsOfYes = (answers: Readonly<Record<string, unknown>>, labels: Record<string, string>) =>
    Object.entries(labels).flatMap(([field, label]) => (answers[field] === 'Yes' ? [label] : []));
  // A total of 0 also stands for an absent count, so it is left out rather than shown as no slips.
  return [
    ...labelsOfYes(fuel, { diesel: t(texts.diesel), gas: t(texts.gas), electric: t(texts.electric) }),
    ...labelsOfYes(amenity, {
      wifi: t(harbourServices.wifi),
      shower: t(harbourServices.showers),
      laundry: t(harbourServices.laundry),
      restaurant: t(texts.restaurant),
      water: t(harbourServices.water),
    }),
    ...(dockage.total ? [t(texts.slips, { count: dockage.total })] : []),
    ...(mooring.total ? [t(texts.moorings, { count: mooring.total })] : []),
  ];
}

/** The place's details as a source for the language model, in English. */
const factsOf = (summary: ActiveCaptainSummary) =>
  [
    summary.contact.vhfChannel && `VHF Ch ${summary.contact.vhfChannel}`,
    summary.contact.phone && `Phone: ${summary.contact.phone}`,
    summary.contact.website && `Web: ${summary.contact.website}`,
    ...offers(textsIn('en'), summary),
    summary.featuredReview.text?.slice(0, 500),
  ]
    .filter(Boolean)
    .join('\n');

const MAX_NEARBY = 6;
const NEARBY_NM = 18;
const MAX_NEARBY_CHARS = 1500;

/** The facts of the nearest other places, as a source for the language model. */
function factsNearby(
  points: ReturnType<typeof useCommunityPoints.getState>,
  poi: ActiveCaptainPoi,
): string[] {
  // Distance is checked first, so records are validated only for points closer than 18 nautical
  // miles. The limit of six comes after the lookup: a near point without a readable record doesn't
  // use up one of the places.
  const lines = points.pois
    .filter(({ id }) => id !== poi.id)
    .map((other) => ({ other, nm: haversineNm(poi.lat, poi.lng, other.lat, other.lng) }))
    .filter(({ nm }) => nm < NEARBY_NM)
    .sort((a, b) => a.nm - b.nm)
    .flatMap(({ other }) => {
      const summary = getActiveCaptainSummary(points, other.id);
      // The facts are separated by line breaks, and a review may hold more of them. Commas keep
      // each place on a single line, which the prompt's list of nearby places relies on.
      return summary ? `[${other.name}] (${other.type}): ${factsOf(summary).replaceAll('\n', ', ')}` : [];
    })
    .slice(0, MAX_NEARBY);
  // Keeps whole lines while the running total fits. Lines of 700, 600 and 400 characters give
  // totals of 700, 1300 and 1700, so the third is dropped, and so is whatever follows it. If the
  // nearest line alone exceeds the limit, the result is empty.
  return lines.filter((_, i) => lines.slice(0, i + 1).join('').length <= MAX_NEARBY_CHARS);
}

/** The card of a place from ActiveCaptain: short in the chart's popup, with all details on its page in the sidebar. */
export function CommunityCard({ poi, isPage }: { poi: ActiveCaptainPoi; isPage?: boolean }) {
  const t = useText();
  // Takes the whole store instead of one field, because the nearby facts need both the points and
  // their records. The card also renders again when the records arrive after the points.
  const summaries = useCommunityPoints();
  const { id, type, rating, reviewCount, isDanger } = poi;
  // Null until the records are loaded, and for a point whose record is absent or invalid. The
  // contact is then undefined, and the rows and the enrichment below work without it.
  const summary = getActiveCaptainSummary(summaries, id);
  const contact = summary?.contact;
  return (
    <>
      <PlaceHeader
        position={poi}
        action={
          !isPage && (
            <IconButton
              icon={PanelRightOpen}
              label={t(placeTexts.openPage)}
              onClick={() => openCommunityPoint(id)}
            />
          )
        }
      >
        {!(type in COMMUNITY_KINDS) && type}
      </PlaceHeader>
      {!isPage && !isDanger && <FirstAboutPlace place={cardPlaceOf(poi)} />}
      <FactRows
        rows={[
          [texts.rating, rating > 0 && `★ ${formatNumber(rating, 1)} (${reviewCount})`],
          ...contactRows({ ...contact, vhf: contact?.vhfChannel }, t),
        ]}
      />
      {isPage && <CommunityDetails summary={summary} />}
      {summary && !isPage && (
        <div className={styles.chips}>
          {offers(t, summary).map((offer) => (
            <Chip key={offer}>{offer}</Chip>
          ))}
        </div>
      )}
      {!isDanger && <AboutPlace place={cardPlaceOf(poi)} />}
      {!isDanger && (
        <Enrichment
          place={{
            ...poi,
            where: [contact?.addressCity, contact?.addressCountry].filter(Boolean).join(' '),
            guide: summary ? factsOf(summary) : '',
            nearby: factsNearby(summaries, poi),
          }}
        />
      )}
      <div className={kit.note}>{t(texts.source)}</div>
    </>
  );
}
