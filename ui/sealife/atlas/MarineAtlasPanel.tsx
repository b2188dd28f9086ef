/*
 * Lets the user choose an area, lists the marine species recorded there and gives way to the page
 * of one species once it is picked. The place of the chart, the active route and the drawn zone
 * are resolved together with the chosen context into one scope, which feeds either the list or the
 * species page. The context and the open species live in the useAtlas store, so a click on a row
 * goes through openSpecies and comes back as a new render of the panel. Search text and filters
 * are local state of the list, so they are lost when a species page replaces it.
 */
import { TextInput } from '@mantine/core';
import { useDebouncedValue } from '@mantine/hooks';
import { useMemo, useState } from 'react';
import { formatCount } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import { dayText } from '../../core/i18n/times';
import { Fold } from '../../core/kit/Fold';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import { Empty, Failed, Waiting, WaitingLines } from '../../core/kit/phases';
import { ChoiceChip } from '../../core/kit/signals';
import { Tabs } from '../../core/kit/Tabs';
import { Tooltip } from '../../core/kit/Tooltip';
import { useChartPlace } from '../../core/session/useChartPlace';
import { SETTINGS_STORAGE_KEYS, typedNumber, useSetting } from '../../core/settings/settings';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { FISHING_SPECIES, isInSeason } from '../fishing/fishingModel';
import { useFishing } from '../fishing/useFishing';
import styles from '../sealife.module.css';
import { type AtlasScope, resolveAtlasScope } from './atlasScope';
import { KIND_TEXTS, atlas as texts } from './atlasTexts';
import type { CommonNames, SpeciesFound } from './findSpecies';
import { SpeciesDetail } from './SpeciesDetail';
import { ATLAS_KIND_ORDER, type MarineSpecies, type SpeciesKind } from './species';
import { displayName } from './speciesName';
import { type AtlasContext, openSpecies, useAtlas } from './useAtlas';
import { useSpeciesList } from './useSpeciesList';

/** Debounce time after the chart moves, because OBIS, the database of marine species, responds slowly. */
const REST_MS = 800;
/** Maximum depth of the depth filter, as a multiple of the keel's depth. */
const KEEL_FACTOR = 20;
/**
 * One shared empty array, so that the route keeps its identity between renders. A new [] each time
 * would make the memo of the scope below run on every render.
 */
const NO_WAYPOINTS: never[] = [];

/** Tab: the marine animals recorded in an area of choice, or the page of one species. */
export function MarineAtlasPanel() {
  const t = useText();
  const { context, species } = useAtlas();
  // The scope is built from this delayed place, so dragging the chart does not produce a new scope
  // for each movement. A change of context, route or drawn zone is not delayed.
  const [place] = useDebouncedValue(
    useChartPlace((s) => s),
    REST_MS,
  );
  const route = useUserRoutes(activeRoute)?.waypoints ?? NO_WAYPOINTS;
  const drawn = useFishing((s) => s.zone);
  // Memoised because the box of the scope is an effect dependency in SpeciesDetail: a new object
  // on every render would start its requests again. A context that can't be resolved yields no
  // scope, and the panel then asks for another choice.
  const scope = useMemo(
    () => resolveAtlasScope(context, { centre: place.center, view: place.view, route, drawn }),
    [context, place, route, drawn],
  );
  // The key remounts the page when another species is opened, so names, records and failed photos
  // of the previous one can't show under the new heading. An open species without a scope falls
  // through to the tabs, because the page needs a box.
  if (species && scope) return <SpeciesDetail key={species.aphiaID} species={species} box={scope.box} />;

  // `as const` keeps each id a literal type, which lets the list fit the ids of AtlasContext in
  // Tabs. Route and drawn zone are faded while they have nothing to show, and their tooltip then
  // changes to a hint.
  const contexts = [
    { id: 'visible', label: texts.ctxVisible, tooltip: texts.ctxVisibleTip },
    {
      id: 'route',
      label: texts.ctxRoute,
      tooltip: route.length > 0 ? texts.ctxRouteTip : texts.ctxRouteHint,
      faded: route.length === 0,
    },
    {
      id: 'drawn',
      label: texts.ctxDrawn,
      tooltip: drawn ? texts.ctxDrawnTip : texts.ctxDrawnHint,
      faded: !drawn,
    },
    { id: 'fao', label: texts.ctxFao, tooltip: texts.ctxFaoTip },
    { id: 'country', label: texts.ctxCountry, tooltip: texts.ctxCountryTip },
    { id: 'anchorage', label: texts.ctxSeaSeek, tooltip: texts.ctxSeaSeekTip },
  ] as const;
  return (
    <div className={kit.stack}>
      <Fold head={t(texts.showHelp)}>{t(texts.help)}</Fold>
      <Tabs<AtlasContext>
        level="boxes"
        label={t(texts.context)}
        selected={context}
        onSelect={(next) => useAtlas.setState({ context: next })}
        tabs={contexts.map(({ label, tooltip, ...tab }) => ({
          ...tab,
          label: t(label),
          tooltip: t(tooltip),
        }))}
      />
      {scope ? <SpeciesList scope={scope} /> : <Empty>{t(texts.selectContext)}</Empty>}
    </div>
  );
}

/** Only the species of the fishing panel have a known season; all others count as in season. */
function isOutOfSeason({ aphiaID }: MarineSpecies, month: number, lat: number): boolean {
  // A species that isn't found here gives false below, so the season filter keeps it in the list.
  const fishingSpecies = FISHING_SPECIES.find((species) => species.aphiaID === aphiaID);
  return fishingSpecies !== undefined && !isInSeason(fishingSpecies, month, lat);
}

/** The list of an area's animals, with a search field and filters. */
function SpeciesList({ scope }: { scope: AtlasScope }) {
  const t = useText();
  const language = useContentLanguage();
  const keelM = typedNumber(useSetting(SETTINGS_STORAGE_KEYS.keelDepth), 'm');
  // The middle of the box stands for the whole area when the season is judged: a box from 40 to 50
  // degrees north is treated as lying at 45.
  const lat = (scope.box.south + scope.box.north) / 2;
  const [search, setSearch] = useState('');
  const [kind, setKind] = useState<SpeciesKind | null>(null);
  const [isSeasonal, setSeasonal] = useState(false);
  const [isShallow, setShallow] = useState(false);
  // A keel of 2.1 m gives a limit of 42 m. Without a usable keel depth, zero included, this is
  // null, which disables the chip and changes its text and tooltip to the hint.
  const deepestM = keelM ? Math.round(KEEL_FACTOR * keelM) : null;
  // Spaces alone don't count as a search, in line with the trimming in matchesSearch.
  const isSearching = search.trim() !== '';
  // Depth is handed to useSpeciesList, while kind, search and season are applied to its result
  // further down. If the keel depth is cleared while the chip is on, the limit becomes null and no
  // depth is asked for.
  const maxDepthM = isShallow ? deepestM : null;
  const { answer, names, isBusy, isNaming, retry } = useSpeciesList(scope, maxDepthM, isSearching);
  const result: SpeciesFound | null = answer.phase === 'ready' ? answer.value : null;
  // getUTCMonth counts from 0, so January becomes 1 here.
  const month = new Date().getUTCMonth() + 1;
  // Compares without regard to case against the scientific, English and French names joined into
  // one string. Names that haven't arrived count as empty, so until then a species is found by its
  // scientific name alone. An empty search matches everything, as every string includes ''.
  const matchesSearch = (species: MarineSpecies) => {
    const { en = '', fr = '' } = names[species.aphiaID] ?? {};
    return `${species.scientificName} ${en} ${fr}`.toLowerCase().includes(search.trim().toLowerCase());
  };
  // The filters add up: a species must pass all of them. Before a result is ready the list is
  // empty, and the message for an empty list is held back by the check of `result` below.
  const filteredSpecies = (result?.species ?? []).filter(
    (species) =>
      (!kind || species.kind === kind) &&
      matchesSearch(species) &&
      !(isSeasonal && isOutOfSeason(species, month, lat)),
  );
  return (
    <>
      <div>
        <b>{t(scope.label)}</b>{' '}
        {result?.widenedTo && (
          <Tooltip content={t(texts.escalationHint)}>
            <span className={kit.note}>{t(texts.escalated, { scope: result.widenedTo })}</span>
          </Tooltip>
        )}
      </div>
      <TextInput
        aria-label={t(texts.searchPlaceholder)}
        placeholder={t(texts.searchPlaceholder)}
        value={search}
        onChange={(event) => setSearch(event.currentTarget.value)}
      />
      <KindChips species={result?.species ?? null} chosen={kind} onChoose={setKind} />
      <div className={styles.chips}>
        <Tooltip content={t(texts.filterSeasonTip)}>
          <span>
            <ChoiceChip chosen={isSeasonal} onChoose={() => setSeasonal(!isSeasonal)}>
              {t(texts.filterSeason)}
            </ChoiceChip>
          </span>
        </Tooltip>
        <Tooltip content={t(deepestM ? texts.filterDepthTip : texts.filterDepthHint)}>
          <span>
            <ChoiceChip chosen={isShallow} disabled={!deepestM} onChoose={() => setShallow(!isShallow)}>
              {deepestM ? t(texts.filterDepthVal, { m: deepestM }) : t(texts.filterDepth)}
            </ChoiceChip>
          </span>
        </Tooltip>
      </div>
      {isBusy && (result ? <WaitingLines lines={1} /> : <Waiting>{t(texts.loading)}</Waiting>)}
      {answer.phase === 'failed' && !isBusy && (
        <Failed isOffline={answer.isOffline} title={t(answer.reason)} onRetry={retry} />
      )}
      {result &&
        filteredSpecies.length === 0 &&
        !isBusy &&
        (isSearching && isNaming ? <WaitingLines lines={1} /> : <Empty>{t(texts.empty)}</Empty>)}
      <div>
        {filteredSpecies.map((species) => (
          <SpeciesListRow key={species.aphiaID} species={species} names={names[species.aphiaID]} />
        ))}
      </div>
      <p className={kit.note}>
        {answer.phase === 'ready' && answer.isOld && (
          <>{t(texts.ofDay, { day: dayText(answer.fetchedAt, language) })}. </>
        )}
        {t(texts.attribution)}
      </p>
    </>
  );
}

interface KindChipsProps {
  /**
   * Null means that no list is ready, and the first chip then shows no number. An empty list is
   * different: it shows (0).
   */
  species: readonly MarineSpecies[] | null;
  chosen: SpeciesKind | null;
  onChoose: (kind: SpeciesKind | null) => void;
}

/** Filter by kind of animal. Each kind says how many species it has; empty ones are left out. */
function KindChips({ species, chosen, onChoose }: KindChipsProps) {
  const t = useText();
  // Counts in the whole list of the area, before search, kind and season are applied, so the
  // numbers stay put while the user types or switches chips.
  const countOf = (kind: SpeciesKind) => species?.filter((animal) => animal.kind === kind).length ?? 0;
  return (
    <div className={styles.chips}>
      <ChoiceChip chosen={chosen === null} onChoose={() => onChoose(null)}>
        {t(texts.all)} {species && `(${species.length})`}
      </ChoiceChip>
      {ATLAS_KIND_ORDER.filter((kind) => countOf(kind) > 0).map((kind) => (
        <ChoiceChip key={kind} chosen={chosen === kind} onChoose={() => onChoose(kind)}>
          {t(KIND_TEXTS[kind])} ({countOf(kind)})
        </ChoiceChip>
      ))}
    </div>
  );
}

/**
 * A row falls back on what displayName makes of the species when its common names are undefined.
 * The scientific name is added in italics just where it differs from the name shown, so it doesn't
 * appear twice.
 */
function SpeciesListRow({ species, names }: { species: MarineSpecies; names: CommonNames | undefined }) {
  const t = useText();
  const name = displayName(species, names, useContentLanguage());
  const { scientificName, occurrenceCount: count } = species;
  return (
    <Row>
      <RowButton onClick={() => openSpecies(species)}>
        <span className={styles.names}>
          <span>{name}</span>
          <span className={kit.note}>
            {name !== scientificName && <i>{scientificName} · </i>}
            {t(texts.obs, { count, n: formatCount(count) })}
          </span>
        </span>
      </RowButton>
    </Row>
  );
}
