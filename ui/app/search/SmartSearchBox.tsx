/*
 * Turns typed text into a list of entries and acts on the one chosen. Matches by name come from
 * the finders on board, while a debounced language model call supplies keywords and passage ids
 * that are run through the same search for further suggestions. Whatever is chosen, by Enter or by
 * a press, calls `onChosen` first and then shows the entry, adds it to the active route, searches
 * online or asks the agent. The shared state of the search dialog says whether a route or a
 * harbour is meant, which changes both the search and the effect of choosing.
 */
import { Loader, TextInput } from '@mantine/core';
import { BotMessageSquare, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useMemo, useState } from 'react';
import type { LatLng } from '../../../common/sphere';
import type { SearchEntry } from '../../core/feature';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { takeTyped } from '../../core/kit/typeAhead';
import { FoundPlace } from '../../core/map/FoundPlace';
import { isLlmReachable } from '../../core/net/languageModel';
import { entryDescription, hasSearchedName, takenByEnter, useSearch } from '../../core/searchByName';
import { ASK_AGENT, askAgent } from '../../core/session/askAgent';
import { useSearchDialog } from '../../core/session/searchDialog';
import { useChartPlace } from '../../core/session/useChartPlace';
import { showPlace, showWay } from '../../core/session/useFlyTo';
import { nextStep } from '../../planning/routes/nextStepTexts';
import { activeRoute, useUserRoutes } from '../../planning/routes/useUserRoutes';
import { finders } from '../features';
import { map } from '../texts';
import { searchOnline } from '../tools/useTools';
import { classifySearchQuery, type SearchClassification } from './classifySearchQuery';
import { harboursFirst } from './harboursFirst';
import styles from './search.module.css';
import { search as texts } from './searchTexts';

const MAX_RESULTS = 8;
const SEARCH_DEBOUNCE_MS = 500;
const LLM_TIMEOUT_MS = 2000;
const PLACE_ZOOM = 12;

/**
 * An entry with its own `choose` handles everything itself. For the others the chart moves to the
 * place, which is also stored as found unless it is a waypoint.
 */
function openEntry({ kind, lat, lng, choose, open }: SearchEntry) {
  if (choose) return choose();
  open?.();
  if (kind !== 'waypoint') useSearchDialog.setState({ found: { lat, lng } });
  showPlace(lat, lng, PLACE_ZOOM);
}

function addToActiveRoute({ addToRoute, lat, lng }: SearchEntry) {
  addToRoute?.();
  // Read only after `addToRoute` has run, because the state fetched before would lack the new
  // waypoint. Two or more waypoints are shown as a whole way, a single one as a place.
  const { waypoints = [] } = activeRoute(useUserRoutes.getState()) ?? {};
  if (waypoints.length > 1) showWay(waypoints);
  else showPlace(lat, lng, PLACE_ZOOM);
}

/** The route's last waypoint, near which its next harbour is looked for. Without a route that is the chart's centre. */
const endOfRoute = (): LatLng =>
  activeRoute(useUserRoutes.getState())?.waypoints.at(-1) ?? useChartPlace.getState().center;

/** The arrow keys move between the field and its results, as Tab does. */
function moveByArrow(event: KeyboardEvent<HTMLElement>) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, button:not([data-beside] *)')];
  // From the field, index 0, ArrowDown leads to 1, while ArrowUp gives -1, where there is no
  // element, so the focus stays. The same happens after the last button.
  stops[stops.indexOf(document.activeElement as HTMLElement) + step]?.focus();
}

/**
 * The search field with its results: all features' entries by name, then those for the keywords that a language model
 * suggests.
 */
export function SmartSearchBox({ onChosen }: { onChosen: () => void }) {
  const t = useText();
  const [text, setText] = useState('');
  const query = text.trim();
  const isForRoute = useSearchDialog((s) => s.isForRoute);
  const { search: searchOnBoard, isAll, isLoading } = useSearch(finders);
  const isForHarbour = useSearchDialog((s) => s.isForHarbour);
  // For a harbour three times as many entries are fetched, 24 for a limit of 8, and cut only after
  // sorting. Otherwise a port ranked below the eighth place could never move to the front.
  const search = useMemo(() => {
    const end = isForRoute ? endOfRoute() : undefined;
    return (words: string, atMost: number) =>
      isForHarbour
        ? harboursFirst(searchOnBoard(words, 3 * atMost, end), words).slice(0, atMost)
        : searchOnBoard(words, atMost, end);
  }, [searchOnBoard, isForRoute, isForHarbour]);
  const results = useMemo(() => search(query, MAX_RESULTS), [search, query]);
  const { classification, isLoading: isAsking } = useClassification(query);
  const { keywords, routeIds, agentQuery } = classification ?? NOT_CLASSIFIED;
  const searchedKeywords = keywords.join(' ');
  const suggestions = useMemo(() => {
    // A search for an id may find something merely similar, so its one result counts only if the
    // id is among its other names.
    const passages = routeIds.flatMap((id) =>
      search(id, 1).filter(({ otherNames }) => otherNames?.includes(id)),
    );
    // The set drops an entry found both by id and by keyword, and passages keep their place in
    // front. Entries already among the results are then left out by identity, which needs the
    // search to return the same objects.
    const suggested = new Set([...passages, ...search(searchedKeywords, MAX_RESULTS)]);
    return [...suggested].filter((entry) => !results.includes(entry)).slice(0, MAX_RESULTS);
  }, [search, results, routeIds, searchedKeywords]);
  const placeholder = isForRoute ? nextStep.findNextHarbour : texts.placeholder;
  const add = (entry: SearchEntry) => {
    onChosen();
    addToActiveRoute(entry);
  };
  const choose = (entry: SearchEntry) => {
    if (isForRoute && entry.addToRoute) return add(entry);
    onChosen();
    openEntry(entry);
  };
  const ask = () => {
    onChosen();
    askAgent(agentQuery ?? query);
  };
  // Results alone are not enough: without suggestions, one of them must bear the searched name, or
  // the offer to search online appears below the list.
  const isOnBoard = suggestions.length > 0 || results.some((entry) => hasSearchedName(entry, query));
  const searchElsewhere = () => {
    onChosen();
    searchOnline(query);
  };
  // Enter takes a fitting result, else the first suggestion. If there are only results that don't
  // fit, it searches online, and with no results at all it asks the agent. An empty field without
  // entries does nothing.
  const chooseFirst = () => {
    const entry = takenByEnter(results, query, isForRoute ? endOfRoute() : undefined) ?? suggestions[0];
    if (entry) choose(entry);
    else if (results.length > 0) searchElsewhere();
    else if (query) ask();
  };
  // Enter pressed while the entries are still loading takes effect once they are there.
  const [isEnterPending, setEnterPending] = useState(false);
  // An effect event sees the results of the latest render, though the effect below depends only on
  // the two flags and so doesn't run again at each change of the results.
  const onLoaded = useEffectEvent(chooseFirst);
  useEffect(() => {
    if (isEnterPending && !isLoading) onLoaded();
  }, [isEnterPending, isLoading]);
  // The text is passed in because results are described by the query, but suggestions by the
  // keywords that found them.
  const rowFor = (searchText: string) => (entry: SearchEntry, i: number) => (
    <FoundPlace
      key={i}
      name={entry.name}
      about={entryDescription(entry, searchText)}
      onChoose={() => choose(entry)}
      onAdd={entry.addToRoute && (() => add(entry))}
    />
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are for the field and buttons inside
    <div className={styles.search} onKeyDown={moveByArrow}>
      <TextInput
        data-autofocus
        autoFocus // this field is loaded after the dialog has set its focus
        aria-label={t(placeholder)}
        placeholder={t(placeholder)}
        leftSection={<Search size={16} aria-hidden />}
        rightSection={(isAsking || (query && isLoading)) && <Loader size={16} />}
        value={text}
        onFocus={() => {
          const typed = takeTyped(); // while this field was still loading
          if (typed.text) setText((before) => before + typed.text);
          if (typed.isEntered) setEnterPending(true);
        }}
        onChange={(event) => {
          setText(event.currentTarget.value);
          // Editing the text cancels a waiting Enter, which was meant for the text before.
          setEnterPending(false);
        }}
        onKeyDown={({ key }) => {
          if (key !== 'Enter') return;
          if (isLoading) setEnterPending(true);
          else chooseFirst();
        }}
      />
      {results.map(rowFor(query))}
      {suggestions.length > 0 && <div className={kit.note}>{t(texts.also)}</div>}
      {suggestions.map(rowFor(searchedKeywords))}
      {query && !isLoading && !isOnBoard && <NotOnBoard onSearch={searchElsewhere} />}
      {query && (
        <Card onChoose={ask}>
          <span className={styles.ask}>
            <BotMessageSquare size={16} aria-hidden /> {t(ASK_AGENT)}
          </span>
        </Card>
      )}
      {query && !isAll && <p>{t(texts.notAll)}</p>}
    </div>
  );
}

/** Says where else to look for a name. The words "Go to" are a button that searches online for it. */
function NotOnBoard({ onSearch }: { onSearch: () => void }) {
  const t = useText();
  // The line break stands in for the button's words, so each translation can put the button
  // anywhere in its sentence. Splitting there gives the text before and after it.
  const [before, after] = t(texts.none, { goTo: '\n' }).split('\n');
  return (
    <p>
      {before}
      <button type="button" className={styles.goTo} onClick={onSearch}>
        {t(map.goTo)}
      </button>
      {after}
    </p>
  );
}

/**
 * One constant object, so that `routeIds` stays the same array between renders and the memoised
 * suggestions aren't computed again.
 */
const NOT_CLASSIFIED: SearchClassification = { keywords: [], routeIds: [], agentQuery: null };

/** Lets the language model classify the query, debounced. Null until its reply, and without a model. */
function useClassification(query: string) {
  const language = useContentLanguage();
  // Kept together with its query, so that a reply is used only while that text is still in the
  // field.
  const [last, setLast] = useState<{ query: string; classification: SearchClassification | null }>();
  const [isLoading, setLoading] = useState(false);
  useEffect(() => {
    if (!query) return;
    const abort = new AbortController();
    const { signal } = abort;
    const timer = setTimeout(async () => {
      // The signal is checked after each wait, since the query may have changed meanwhile and a
      // late reply must not touch the state of the newer one.
      if (!(await isLlmReachable(LLM_TIMEOUT_MS)) || signal.aborted) return;
      setLoading(true);
      const classification = await classifySearchQuery(query, language, signal);
      if (signal.aborted) return;
      setLoading(false);
      setLast({ query, classification });
    }, SEARCH_DEBOUNCE_MS);
    return () => {
      abort.abort();
      clearTimeout(timer);
      // An aborted request returns before it resets this itself, so without this line the loader
      // could keep turning after the field is emptied.
      setLoading(false);
    };
  }, [query, language]);
  return { classification: last?.query === query ? last.classification : null, isLoading };
}
