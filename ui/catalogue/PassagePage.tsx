/*
 * Shows one passage of the catalogue: its season facts, description, variants and the voyages that
 * use it. The chosen variant comes from the selection store and feeds the import button and the
 * tabs for ways, stopovers and harbours. The month in the top bar decides which warnings appear.
 * The open tab is kept in a store outside the components, so that it outlives a change of passage
 * or variant.
 */
import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import { useMemo } from 'react';
import { create } from 'zustand';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { isInSeason, monthName, seasonText } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { BrowsedPage } from '../core/kit/BrowsedPage';
import kit from '../core/kit/kit.module.css';
import { LongText } from '../core/kit/LongText';
import { Card } from '../core/kit/lists';
import { Section } from '../core/kit/Panel';
import { Empty } from '../core/kit/phases';
import { Chip, ChoiceChip, Notice } from '../core/kit/signals';
import { Tabs } from '../core/kit/Tabs';
import { useMonth } from '../core/session/useMonth';
import { ROUTE_REGIONS } from '../geo/climate/routeRegions';
import { Identifier, ScoreBadge } from './CatalogueList';
import styles from './catalogue.module.css';
import { dangers, passagePage, tags, catalogue as texts } from './catalogueTexts';
import { variantColour } from './chart/variantColour';
import { HarboursAlong } from './HarboursAlong';
import { importVariant } from './importVariant';
import { routeName, voyageName } from './names';
import { type CruisingRoute, dangersOf, davivusForRoute, type RouteVariant } from './passages';
import { passageTexts } from './passageTexts';
import { isSeaMark, placeName } from './placeNames';
import { isGaleMonth, type RouteScore } from './routeScore';
import { Stopovers, useStopovers } from './Stopovers';
import { selectDavivu, selectVariant, variantOf } from './selectCatalogRoute';
import { clearRoute, useSelectedPassageRoute } from './useSelectedPassageRoute';

type PassageTab = 'ways' | 'stopovers' | 'harbours';

/** The tab that is open on the page. Stays the same for the next passage. */
const usePassageTab = create<{ openTab: PassageTab }>()(() => ({ openTab: 'ways' }));

/** The page of a passage: season, description, variants, and stopovers and harbours along the chosen variant. */
export function PassagePage({ route, score }: { route: CruisingRoute; score: RouteScore | null }) {
  const t = useText();
  // Without a variant the page still shows the season, the description and the voyages, but a
  // short note takes the place of the import button and the tabs.
  const variant = variantOf(
    route,
    useSelectedPassageRoute((s) => s.selectedVariantId),
  );
  const { id, region } = route;
  const name = routeName(route, t);
  const language = useContentLanguage();
  // Names those ends of the variant that are sea marks. If the start is a mark and the last
  // waypoint is not, this holds the start alone; if both are, they are joined by a comma. With
  // neither it is an empty string, which is falsy, so the sentence about marks is left out below.
  const seaMarks = [variant?.waypoints[0], variant?.waypoints.at(-1)]
    .flatMap((end) => (end && isSeaMark(end.name) ? placeName(end.name, language) : []))
    .join(', ');
  // The tabs have the variant's id as their key, so choosing another variant mounts them anew and
  // discards local state from the previous one.
  return (
    <BrowsedPage
      name={name}
      note={<Identifier id={id} colour={ROUTE_REGIONS[region].color} />}
      onBack={clearRoute}
    >
      <SeasonFacts route={route} score={score} />
      <LongText texts={passageTexts}>{({ routes }) => <p className={styles.text}>{routes[id]}</p>}</LongText>
      {variant ? (
        <>
          <Button
            fullWidth
            variant="filled"
            leftSection={<Route size={16} aria-hidden />}
            onClick={() => importVariant(variant, name)}
          >
            {t(passagePage.use)}
          </Button>
          <div className={kit.note}>
            {t(texts.forPlanning)} {seaMarks && t(passagePage.endsAtMark, { marks: seaMarks })}
          </div>
          <PassageTabs key={variant.id} route={route} variant={variant} />
        </>
      ) : (
        <Empty>{t(passagePage.noWay)}</Empty>
      )}
      <VoyagesWithPassage id={id} />
    </BrowsedPage>
  );
}

/** The passage's season and dangers, with its score for the month in the top bar. */
function SeasonFacts({ route, score }: { route: CruisingRoute; score: RouteScore | null }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const { region, bestTime, tropicalStorms } = route;
  // Passed as the values for several texts, so that they name the same month as the one the season
  // is tested against.
  const inMonth = { month: monthName(month, language) };
  // The storm and gale notices are independent, and both can show. A passage without
  // `tropicalStorms` gets no row for the storm season, whereas a list whose text comes out empty
  // reads as rare. Without a score there is no gale notice, and a text replaces the badge. The
  // tags for tropical storms and ice are kept out of the plain chips; the warning chips come from
  // `dangersOf`.
  return (
    <>
      {isInSeason(tropicalStorms ?? [], month) && (
        <Notice signal="warn">{t(texts.stormsNow, inMonth)}</Notice>
      )}
      {score && isGaleMonth(score) && (
        <Notice signal="warn">{t(texts.galesNow, { ...inMonth, percent: score.galesPercent })}</Notice>
      )}
      <dl className={styles.facts}>
        <dt>{t(texts.bestTime)}</dt>
        <dd>{seasonText(bestTime, language)}</dd>
        {tropicalStorms && (
          <>
            <dt>{t(texts.stormSeason)}</dt>
            <dd>{seasonText(tropicalStorms, language) || t(texts.rare)}</dd>
          </>
        )}
        <dt>{t(passagePage.inMonth, inMonth)}</dt>
        <dd>
          {score ? <ScoreBadge score={score} /> : t(passagePage.noScore)}
          {score && <span className={kit.note}> {scoreParts(score)}</span>}
        </dd>
      </dl>
      <div className={styles.chips}>
        <Chip>{t(ROUTE_REGIONS[region].label)}</Chip>
        {route.tags
          .filter((tag) => tag !== 'tropical-storms' && tag !== 'ice-risk')
          .map((tag) => (
            <Chip key={tag}>{t(tags[tag])}</Chip>
          ))}
        {dangersOf(route).map((danger) => (
          <Chip key={danger} signal="warn">
            {t(dangers[danger])}
          </Chip>
        ))}
      </div>
    </>
  );

  // Can be called above because function declarations are hoisted. The comparison is with null and
  // not for a falsy value, because a boat score of 0 is still a score and has to be shown.
  function scoreParts({ seasonScore: season, conditionsScore: conditions, polarScore: boat }: RouteScore) {
    return boat === null
      ? t(passagePage.scoreOf, { season, conditions })
      : t(passagePage.scoreOfBoat, { season, conditions, boat });
  }
}

/** Tabs for the variants, and for the stopovers and harbours of the chosen one. */
function PassageTabs({ route, variant }: { route: CruisingRoute; variant: RouteVariant }) {
  const t = useText();
  const openTab = usePassageTab((s) => s.openTab);
  const stopovers = useStopovers(variant);
  // `HarboursAlong` searches again whenever it gets a new array, so one created in each render
  // would repeat the slow search every time.
  const ways = useMemo(() => [variant.waypoints], [variant]);
  // A count of 3 gives the label followed by "(3)"; a count of 0 leaves the label alone.
  const withCount = (label: string, count: number) => (count > 0 ? `${label} (${count})` : label);
  // The stopovers tab exists only if `useStopovers` returns something for this variant, so the set
  // of tabs can differ from one variant to the next.
  const tabs: { id: PassageTab; label: string }[] = [
    { id: 'ways', label: withCount(t(passagePage.waysTab), route.variants.length) },
    ...(stopovers
      ? [{ id: 'stopovers' as const, label: withCount(t(passagePage.stopoversTab), stopovers.count) }]
      : []),
    { id: 'harbours', label: t(passagePage.harboursTab) },
  ];
  // The remembered tab may not exist here. If "stopovers" was open and this variant has none,
  // "ways" is shown instead. The store keeps "stopovers", so it opens again for the next variant
  // that has them.
  const selected = tabs.some(({ id }) => id === openTab) ? openTab : 'ways';
  // Only the content of the selected tab is mounted. The search for harbours therefore starts when
  // its tab is opened, and leaving the tab clears the harbours from their store.
  return (
    <div>
      <Tabs
        level="boxes"
        label={t(passagePage.parts)}
        tabs={tabs}
        selected={selected}
        onSelect={(tab) => usePassageTab.setState({ openTab: tab })}
      />
      {selected === 'ways' && <Variants route={route} chosenVariant={variant} />}
      {selected === 'stopovers' && stopovers && <Stopovers {...stopovers} />}
      {selected === 'harbours' && <HarboursAlong ways={ways} />}
    </div>
  );
}

/** The variants to choose from. */
function Variants({ route, chosenVariant }: { route: CruisingRoute; chosenVariant: RouteVariant }) {
  const { variants, region } = route;
  const t = useText();
  // While all variants are shown, each id takes its colour from `variantColour`, which also
  // depends on the chosen one; otherwise they share the colour of the region. The chosen card is
  // found by object identity, so `chosenVariant` must be an element of `route.variants` and not a
  // copy.
  const isAllShown = useSelectedPassageRoute((s) => s.showAllVariants);
  return (
    <div className={styles.list}>
      {variants.length > 1 && (
        <div>
          <ChoiceChip
            chosen={isAllShown}
            onChoose={() => useSelectedPassageRoute.setState({ showAllVariants: !isAllShown })}
          >
            {t(passagePage.compare)}
          </ChoiceChip>
        </div>
      )}
      {variants.map((variant) => (
        <Card key={variant.id} chosen={variant === chosenVariant} onChoose={() => selectVariant(variant)}>
          <VariantSummary
            variant={variant}
            colour={isAllShown ? variantColour(route, chosenVariant, variant) : ROUTE_REGIONS[region].color}
          />
        </Card>
      ))}
    </div>
  );
}

/**
 * Describes a variant by its named waypoints: the first and last form the title, and those between
 * them follow in the note.
 */
function VariantSummary({
  variant: { id, distanceNm, waypoints },
  colour,
}: {
  variant: RouteVariant;
  colour: string;
}) {
  const t = useText();
  const language = useContentLanguage();
  // Waypoints without a name are dropped here and only counted. Of five waypoints with three names
  // A, B and C, the title reads "A → C", the note lists B, and `countAtSea` is 5 - 3 = 2.
  const placeNames = waypoints.flatMap(({ name }) => (name ? [placeName(name, language)] : []));
  const countAtSea = waypoints.length - placeNames.length;
  return (
    <>
      <div className={styles.title}>
        <b>
          {placeNames[0]} → {placeNames.at(-1)}
        </b>
        <span>{formatCount(distanceNm, language)} NM</span>
      </div>
      <div className={kit.note}>
        <Identifier id={id} colour={colour} />
        {[
          ...placeNames.slice(1, -1),
          ...(countAtSea > 0 ? [t(passagePage.atSea, { count: countAtSea })] : []),
        ].map((text) => (
          <span key={text}> · {text}</span>
        ))}
      </div>
    </>
  );
}

/** Buttons for the long voyages that contain the passage. The code calls such a voyage a "davivu". */
function VoyagesWithPassage({ id }: { id: string }) {
  const t = useText();
  const voyages = davivusForRoute(id);
  // Leaves out the whole section, so that no title stands above an empty row of buttons.
  if (voyages.length === 0) return null;
  return (
    <Section title={t(passagePage.usedIn)}>
      <div className={styles.chips}>
        {voyages.map((plan) => (
          <Button key={plan.id} size="compact-md" onClick={() => selectDavivu(plan.id)}>
            {voyageName(plan, t)}
          </Button>
        ))}
      </div>
    </Section>
  );
}
