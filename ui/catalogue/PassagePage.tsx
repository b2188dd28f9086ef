import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import { useMemo } from 'react';
import { create } from 'zustand';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { isInSeason, monthName, seasonText } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { BrowsedPage } from '../core/kit/BrowsedPage';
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
import { selectDavivu, selectVariant, variantOf } from './choose';
import { HarboursAlong } from './HarboursAlong';
import { routeName, voyageName } from './names';
import { type CruisingRoute, dangersOf, davivusForRoute, type RouteVariant } from './passages';
import { passageTexts } from './passageTexts';
import { isSeaMark, placeName } from './placeNames';
import { isGaleMonth, type RouteScore } from './routeScore';
import { Stopovers, useStopovers } from './Stopovers';
import { clearRoute, useSelectedPassageRoute } from './selection';
import { takeOver } from './takeOver';

type Part = 'ways' | 'stopovers' | 'harbours';

/** The open part stays open from one passage to the next. */
const usePart = create<{ part: Part }>()(() => ({ part: 'ways' }));

/** A passage with its season, its ways, and what lies along the one that is drawn. */
export function PassagePage({ route, score }: { route: CruisingRoute; score: RouteScore | null }) {
  const t = useText();
  const variant = variantOf(
    route,
    useSelectedPassageRoute((s) => s.selectedVariantId),
  );
  const { id, region } = route;
  const name = routeName(route, t);
  const language = useContentLanguage();
  const marks = [variant?.waypoints[0], variant?.waypoints.at(-1)]
    .flatMap((end) => (end && isSeaMark(end.name) ? placeName(end.name, language) : []))
    .join(', ');
  return (
    <BrowsedPage
      name={name}
      note={<Identifier id={id} colour={ROUTE_REGIONS[region].color} />}
      onBack={clearRoute}
    >
      <SeasonFacts route={route} score={score} />
      <LongText of={passageTexts}>{({ routes }) => <p className={styles.text}>{routes[id]}</p>}</LongText>
      {variant ? (
        <>
          <Button
            fullWidth
            variant="filled"
            leftSection={<Route size={16} aria-hidden />}
            onClick={() => takeOver(variant, name)}
          >
            {t(passagePage.use)}
          </Button>
          <p className={styles.soft}>
            {t(texts.forPlanning)} {marks && t(passagePage.endsAtMark, { marks })}
          </p>
          <Parts key={variant.id} route={route} variant={variant} />
        </>
      ) : (
        <Empty>{t(passagePage.noWay)}</Empty>
      )}
      <UsedIn id={id} />
    </BrowsedPage>
  );
}

function SeasonFacts({ route, score }: { route: CruisingRoute; score: RouteScore | null }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const { region, bestTime, tropicalStorms } = route;
  const inMonth = { month: monthName(month, language) };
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
          {score && <span className={styles.soft}> {scoreParts(score)}</span>}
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

  function scoreParts({ seasonScore: season, conditionsScore: conditions, polarScore: boat }: RouteScore) {
    return boat === null
      ? t(passagePage.scoreOf, { season, conditions })
      : t(passagePage.scoreOfBoat, { season, conditions, boat });
  }
}

/** The way's harbours and stops are sought again when another way is chosen. */
function Parts({ route, variant }: { route: CruisingRoute; variant: RouteVariant }) {
  const t = useText();
  const part = usePart((s) => s.part);
  const stopovers = useStopovers(variant);
  const ways = useMemo(() => [variant.waypoints], [variant]);
  const counted = (label: string, count: number) => (count > 0 ? `${label} (${count})` : label);
  const all: { id: Part; label: string }[] = [
    { id: 'ways', label: counted(t(passagePage.waysTab), route.variants.length) },
    ...(stopovers
      ? [{ id: 'stopovers' as const, label: counted(t(passagePage.stopoversTab), stopovers.count) }]
      : []),
    { id: 'harbours', label: t(passagePage.harboursTab) },
  ];
  const selected = all.some(({ id }) => id === part) ? part : 'ways';
  return (
    <div>
      <Tabs
        level="boxes"
        label={t(passagePage.parts)}
        tabs={all}
        selected={selected}
        onSelect={(next) => usePart.setState({ part: next })}
      />
      {selected === 'ways' && <Ways route={route} shown={variant} />}
      {selected === 'stopovers' && stopovers && <Stopovers {...stopovers} />}
      {selected === 'harbours' && <HarboursAlong ways={ways} />}
    </div>
  );
}

function Ways({ route: { variants, region }, shown }: { route: CruisingRoute; shown: RouteVariant }) {
  const t = useText();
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
        <Card key={variant.id} chosen={variant === shown} onChoose={() => selectVariant(variant)}>
          <VariantSummary variant={variant} colour={ROUTE_REGIONS[region].color} />
        </Card>
      ))}
    </div>
  );
}

function VariantSummary({
  variant: { id, distanceNm, waypoints },
  colour,
}: {
  variant: RouteVariant;
  colour: string;
}) {
  const t = useText();
  const language = useContentLanguage();
  const named = waypoints.flatMap(({ name }) => (name ? [placeName(name, language)] : []));
  const atSea = waypoints.length - named.length;
  return (
    <>
      <div className={styles.title}>
        <b>
          {named[0]} → {named.at(-1)}
        </b>
        <span>{formatCount(distanceNm, language)} NM</span>
      </div>
      <div className={styles.soft}>
        <Identifier id={id} colour={colour} />
        {[...named.slice(1, -1), ...(atSea > 0 ? [t(passagePage.atSea, { count: atSea })] : [])].map(
          (text) => (
            <span key={text}> · {text}</span>
          ),
        )}
      </div>
    </>
  );
}

function UsedIn({ id }: { id: string }) {
  const t = useText();
  const voyages = davivusForRoute(id);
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
