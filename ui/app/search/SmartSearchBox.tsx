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

const MOST = 8;
const SEARCH_DEBOUNCE_MS = 500;
const LLM_PATIENCE_MS = 2000;
const PLACE_ZOOM = 12;

function choose({ lat, lng, choose: act, open }: SearchEntry) {
  if (act) return act();
  open?.();
  showPlace(lat, lng, PLACE_ZOOM);
}

/** Finds what is on board by its name, at each key. */
export function SmartSearchBox({ onChosen }: { onChosen: () => void }) {
  const t = useText();
  const [text, setText] = useState('');
  const query = text.trim();
  const { finds, isAll, isLoading } = useSearch(finders, query, MOST);
  const { keywords, isLoading: isAsking } = useKeywords(query);
  const meant = useSearch(finders, keywords, MOST).finds.filter((find) => !finds.includes(find));
  const take = (find: SearchEntry) => {
    onChosen();
    choose(find);
  };
  const ask = () => {
    onChosen();
    askAgent(query);
  };
  const [first] = [...finds, ...meant];
  const takeFirst = () => (first ? take(first) : query && ask());
  // Whoever types fast presses Enter before all that can be found is loaded.
  const [isWanted, setWanted] = useState(false);
  const takeWanted = useEffectEvent(takeFirst);
  useEffect(() => {
    if (isWanted && !isLoading) takeWanted();
  }, [isWanted, isLoading]);
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const stops = [...event.currentTarget.querySelectorAll<HTMLElement>('input, button')];
    stops[stops.indexOf(document.activeElement as HTMLElement) + step]?.focus();
  };
  const rowOf = (typed: string) => (find: SearchEntry, i: number) => (
    <Card key={i} onChoose={() => take(find)}>
      {find.name}
      <div className={kit.note}>{entryDescription(find, typed)}</div>
    </Card>
  );
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys lead from row to row, as Tab does
    <div className={styles.search} onKeyDown={onKeyDown}>
      <TextInput
        data-autofocus
        autoFocus // the dialog has looked for its field before this one was loaded
        aria-label={t(texts.placeholder)}
        placeholder={t(texts.placeholder)}
        leftSection={<Search size={16} aria-hidden />}
        rightSection={(isAsking || (query && isLoading)) && <Loader size={16} />}
        value={text}
        onFocus={() => {
          const typed = takeTyped();
          if (typed.text) setText((before) => before + typed.text);
          if (typed.isEntered) setWanted(true);
        }}
        onChange={(event) => {
          setText(event.currentTarget.value);
          setWanted(false);
        }}
        onKeyDown={({ key }) => {
          if (key !== 'Enter') return;
          if (isLoading) setWanted(true);
          else takeFirst();
        }}
      />
      {finds.map(rowOf(query))}
      {meant.length > 0 && <div className={kit.note}>{t(texts.also)}</div>}
      {meant.map(rowOf(keywords))}
      {query && !isLoading && finds.length + meant.length === 0 && <p>{t(texts.none)}</p>}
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

/** What a language model takes from the question; empty until it has, and without one. */
function useKeywords(query: string) {
  const language = useContentLanguage();
  const [read, setRead] = useState({ query: '', keywords: '' });
  const [isLoading, setLoading] = useState(false);
  useEffect(() => {
    if (!query) return;
    const ended = new AbortController();
    const timer = setTimeout(async () => {
      if (!(await isLlmReachable(LLM_PATIENCE_MS)) || ended.signal.aborted) return;
      setLoading(true);
      const answer = await classifySearchQuery(query, language, ended.signal);
      if (ended.signal.aborted) return;
      setLoading(false);
      setRead({ query, keywords: answer?.keywords.join(' ') ?? '' });
    }, SEARCH_DEBOUNCE_MS);
    return () => {
      ended.abort();
      clearTimeout(timer);
      setLoading(false);
    };
  }, [query, language]);
  return { keywords: read.query === query ? read.keywords : '', isLoading };
}
