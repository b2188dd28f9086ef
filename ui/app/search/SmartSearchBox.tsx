import { Loader, TextInput } from '@mantine/core';
import { BotMessageSquare, Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useEffectEvent, useState } from 'react';
import type { SearchEntry } from '../../core/feature';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Card } from '../../core/kit/lists';
import { takeTyped } from '../../core/kit/typeAhead';
import { isLlmReachable } from '../../core/net/languageModel';
import { entryDescription, useSearch } from '../../core/searchByName';
import { ASK_AGENT, askAgent } from '../../core/session/askAgent';
import { showPlace } from '../../core/session/useFlyTo';
import { finders } from '../features';
import { classifySearchQuery } from './classifySearchQuery';
import styles from './search.module.css';
import { search as texts } from './searchTexts';

const MAX_RESULTS = 8;
const SEARCH_DEBOUNCE_MS = 500;
const LLM_TIMEOUT_MS = 2000;
const PLACE_ZOOM = 12;

function openEntry({ lat, lng, choose, open }: SearchEntry) {
  if (choose) return choose();
  open?.();
  showPlace(lat, lng, PLACE_ZOOM);
}

/**
 * The search field with its results: all features' entries by name, then those for the keywords that a language model
 * suggests.
 */
export function SmartSearchBox({ onChosen }: { onChosen: () => void }) {
  const t = useText();
  const [text, setText] = useState('');
  const query = text.trim();
  const { results, isAll, isLoading } = useSearch(finders, query, MAX_RESULTS);
  const { keywords, isLoading: isAsking } = useKeywords(query);
  const keywordResults = useSearch(finders, keywords, MAX_RESULTS).results;
  const suggestions = keywordResults.filter((entry) => !results.includes(entry));
  const choose = (entry: SearchEntry) => {
    onChosen();
    openEntry(entry);
  };
  const ask = () => {
    onChosen();
    askAgent(query);
  };
  const firstEntry = results[0] ?? suggestions[0];
  const chooseFirst = () => {
    if (firstEntry) choose(firstEntry);
    else if (query) ask();
  };
  // Enter pressed while the entries are still loading takes effect once they are there.
  const [isEnterPending, setEnterPending] = useState(false);
  const onLoaded = useEffectEvent(chooseFirst);
  useEffect(() => {
    if (isEnterPending && !isLoading) onLoaded();
  }, [isEnterPending, isLoading]);
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, button')];
    stops[stops.indexOf(document.activeElement as HTMLElement) + step]?.focus();
  };
  const rowFor = (searchText: string) => (entry: SearchEntry, i: number) => (
    <Card key={i} onChoose={() => choose(entry)}>
      {entry.name}
      <div className={kit.note}>{entryDescription(entry, searchText)}</div>
    </Card>
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys move between the results, as Tab does
    <div className={styles.search} onKeyDown={onKeyDown}>
      <TextInput
        data-autofocus
        autoFocus // this field is loaded after the dialog has set its focus
        aria-label={t(texts.placeholder)}
        placeholder={t(texts.placeholder)}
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
      {suggestions.map(rowFor(keywords))}
      {query && !isLoading && !firstEntry && <p>{t(texts.none)}</p>}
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

/** Lets the language model extract keywords from the query, debounced. They are empty until its reply, and without a model. */
function useKeywords(query: string) {
  const language = useContentLanguage();
  const [lastResult, setLastResult] = useState({ query: '', keywords: '' });
  const [isLoading, setLoading] = useState(false);
  useEffect(() => {
    if (!query) return;
    const abort = new AbortController();
    const { signal } = abort;
    const timer = setTimeout(async () => {
      if (!(await isLlmReachable(LLM_TIMEOUT_MS)) || signal.aborted) return;
      setLoading(true);
      const classification = await classifySearchQuery(query, language, signal);
      if (signal.aborted) return;
      setLoading(false);
      setLastResult({ query, keywords: classification?.keywords.join(' ') ?? '' });
    }, SEARCH_DEBOUNCE_MS);
    return () => {
      abort.abort();
      clearTimeout(timer);
      setLoading(false);
    };
  }, [query, language]);
  return { keywords: lastResult.query === query ? lastResult.keywords : '', isLoading };
}
