/*
 * Draws the page of one voyage from the legs that analyzeDavivuLegs derives from its plan. The
 * facts on top sum up the voyage, and each leg below shows its own season, distance and warnings.
 * The page keeps no state of its own: its buttons set the selected passage, voyage or country, and
 * going back clears the voyage.
 */
import { Button } from '@mantine/core';
import { useMemo } from 'react';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { seasonText } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { BrowsedPage } from '../core/kit/BrowsedPage';
import { Fold } from '../core/kit/Fold';
import kit from '../core/kit/kit.module.css';
import { LongText } from '../core/kit/LongText';
import { Section } from '../core/kit/Panel';
import { Chip } from '../core/kit/signals';
import { Tooltip } from '../core/kit/Tooltip';
import { countryOf } from '../countries/destinations';
import { selectDestination } from '../countries/useOpenCountry';
import { type AreaName, areaOf } from './areas';
import { Identifier } from './CatalogueList';
import styles from './catalogue.module.css';
import { dangers, planTypes, catalogue as texts, voyagePage } from './catalogueTexts';
import { HarboursAlong } from './HarboursAlong';
import { groupName, groupOf, routeName, voyageName } from './names';
import { OCEANS } from './oceans';
import { DAVIVUS, type DavivuPlan, dangersOf, routesOf } from './passages';
import { passageTexts } from './passageTexts';
import { selectCatalogRoute, selectDavivu } from './selectCatalogRoute';
import { clearDavivu } from './useSelectedPassageRoute';
import { analyzeDavivuLegs, type DavivuLegAnalysis, stormsOnTheWay, totalDistanceNm } from './voyageLegs';

/** The page of a voyage, which the code calls a "davivu": its legs with season and passage, and the harbours on the way. */
export function VoyagePage({ plan }: { plan: DavivuPlan }) {
  const t = useText();
  const language = useContentLanguage();
  const name = voyageName(plan, t);
  const legs = analyzeDavivuLegs(plan);
  // Only the first variant of each passage is followed, and a passage without variants adds
  // nothing. The memo keeps the same array while the plan is the same, so HarboursAlong does not
  // get a new prop on every render.
  const ways = useMemo(
    () => routesOf(plan).flatMap(({ variants: [usual] }) => (usual ? [usual.waypoints] : [])),
    [plan],
  );
  // The best time is the season of the first leg, as that is when the voyage sets out. If
  // seasonText gives an empty text for the storms, the || puts the words for "rare" in its place.
  return (
    <BrowsedPage
      name={name}
      note={<Identifier id={plan.id} colour={OCEANS[plan.ocean].colour} />}
      onBack={clearDavivu}
    >
      <dl className={styles.facts}>
        <dt>{t(texts.bestTime)}</dt>
        <dd>{seasonText(legs[0]?.months ?? [], language)}</dd>
        <dt>{t(texts.distance)}</dt>
        <dd>{formatCount(totalDistanceNm(plan), language)} NM</dd>
        <dt>{t(texts.stormSeason)}</dt>
        <dd>{seasonText(stormsOnTheWay(plan), language) || t(texts.rare)}</dd>
      </dl>
      <div className={styles.chips}>
        <Chip>{t(OCEANS[plan.ocean].label)}</Chip>
        {plan.type !== 'rtw' && <Chip>{t(planTypes[plan.type])}</Chip>}
      </div>
      <LongText texts={passageTexts}>
        {({ voyages }) => <p className={styles.text}>{voyages[plan.id]}</p>}
      </LongText>
      <Section title={t(voyagePage.legs)} note={legs.length}>
        <ol className={styles.legs}>
          {legs.map((leg, i) => (
            <Leg key={i} leg={leg} />
          ))}
        </ol>
        <div className={kit.note}>
          {t(voyagePage.reckoned)} {t(texts.forPlanning)}
        </div>
      </Section>
      <Fold head={t(voyagePage.harbours)}>
        <HarboursAlong ways={ways} />
      </Fold>
      <VoyagesOfGroup plan={plan} />
    </BrowsedPage>
  );
}

/**
 * One leg as a list item. Its button opens the matching passage; a leg without one gets a note
 * instead, and shows no dangers, since these come from the passage.
 */
function Leg({ leg }: { leg: DavivuLegAnalysis }) {
  const t = useText();
  const language = useContentLanguage();
  const { areas, months, route, distanceNm, estimatedDays, storms } = leg;
  const [from, to] = areas;
  // An unknown distance gives false and missing or zero days give an empty text. The filter drops
  // both before joining, so no stray dots appear: a season and 1200 miles without days become two
  // parts with one dot between them.
  const facts = [
    seasonText(months, language),
    distanceNm !== null && `${formatCount(distanceNm, language)} NM`,
    estimatedDays ? t(voyagePage.days, { count: estimatedDays }) : '',
  ];
  // The storms have three cases: months give a warning, an empty list gives the good sign, and a
  // missing list gives neither, because then nothing is known about them.
  return (
    <li>
      <div className={styles.title}>
        <span>
          <Place area={from} /> → <Place area={to} />
        </span>
        {route && (
          <Button
            size="compact-sm"
            aria-label={t(voyagePage.openPassage, { name: routeName(route, t) })}
            onClick={() => selectCatalogRoute(route.id)}
          >
            {route.id}
          </Button>
        )}
      </div>
      <div className={styles.chips}>
        <span className={kit.note}>{facts.filter(Boolean).join(' · ')}</span>
        {storms && storms.length > 0 && (
          <Chip signal="warn">{t(voyagePage.stormsIn, { season: seasonText(storms, language) })}</Chip>
        )}
        {route &&
          dangersOf(route).map((danger) => (
            <Chip key={danger} signal="warn">
              {t(dangers[danger])}
            </Chip>
          ))}
        {storms?.length === 0 && <Chip signal="good">{t(voyagePage.noStorms)}</Chip>}
      </div>
      {!route && <div className={kit.note}>{t(voyagePage.noPassage)}</div>}
    </li>
  );
}

/** The name of an area, as a link if its country has a page. */
function Place({ area }: { area: AreaName }) {
  const t = useText();
  const { text, country } = areaOf(area);
  const guide = countryOf(country);
  // Without a guide there is no page to open, so the name stays plain text.
  if (!guide) return t(text);
  return (
    <Tooltip content={t(voyagePage.openCountry)}>
      <button type="button" className={styles.link} onClick={() => selectDestination(guide)}>
        {t(text)}
      </button>
    </Tooltip>
  );
}

/** Buttons for the other voyages that begin in the same region. */
function VoyagesOfGroup({ plan }: { plan: DavivuPlan }) {
  const t = useText();
  // The current voyage is left out by object identity, so the plan must be the very object from
  // DAVIVUS; a copy would be listed among its own neighbours.
  const otherPlans = DAVIVUS.filter((other) => other !== plan && groupOf(other) === groupOf(plan));
  // A voyage alone in its group gets no section, rather than a title with nothing below.
  if (otherPlans.length === 0) return null;
  // Inside the map, plan means the other voyage and hides the prop of the same name. The title
  // still uses the prop, which works because both share a group.
  return (
    <Section title={groupName(plan, t)}>
      <div className={styles.chips}>
        {otherPlans.map((plan) => (
          <Button key={plan.id} size="compact-md" onClick={() => selectDavivu(plan.id)}>
            {voyageName(plan, t)}
          </Button>
        ))}
      </div>
    </Section>
  );
}
