import { TriangleAlert } from 'lucide-react';
import { type CSSProperties, type ReactNode, useMemo } from 'react';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { isInSeason, type Season, seasonText } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { BrowsedCard } from '../core/kit/BrowsedCard';
import { Browser } from '../core/kit/Browser';
import type { Filter, Option, Order } from '../core/kit/browsing';
import kit from '../core/kit/kit.module.css';
import { useMonth } from '../core/session/useMonth';
import styles from './catalogue.module.css';
import { dangers, levels, catalogue as texts } from './catalogueTexts';
import type { Danger } from './passages';
import type { RouteScore, RouteScoreLevel } from './routeScore';

/** A row of the list of passages or voyages. */
export interface CatalogueItem {
  id: string;
  name: string;
  /** Id of one of the list's `oceans`. */
  ocean: string;
  /** The months to leave. */
  season: Season;
  /** The months with tropical storms. */
  storms: Season;
  dangers?: readonly Danger[];
  /** 0 if unknown. */
  distanceNm: number;
  /** Number of its variants or passages as text: "3 ways". */
  parts: string;
  score?: RouteScore | undefined;
  /** The text that the search field looks through, in both languages. */
  searchedText: string;
}

interface CatalogueListProps<T extends CatalogueItem> {
  id: string;
  placeholder: string;
  /** Text for an empty list. */
  none: string;
  /** Memoize items, oceans, filters and orders: a new array sorts the list again. */
  items: readonly T[];
  oceans: readonly Option[];
  filters?: readonly Filter<T>[];
  orders: readonly Order<T>[];
  onOpen: (item: T) => void;
  /** Renders a button beside the search field. Gets the typed text. */
  beside?: (text: string) => ReactNode;
}

const ROW_PX = 64;

/** The list of passages or voyages, with filters for ocean and season. The month in the top bar decides what is in season. */
export function CatalogueList<T extends CatalogueItem>(props: CatalogueListProps<T>) {
  const { id, placeholder, none, items, oceans, filters, orders, onOpen, beside } = props;
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const browserOptions = useMemo(() => {
    const season: Filter<T> = {
      id: 'season',
      label: t(texts.season),
      options: [
        { id: 'good', label: t(texts.inSeason) },
        { id: 'storms', label: t(texts.stormy) },
        { id: 'off', label: t(texts.offSeason) },
      ],
      optionOf: (item) =>
        isInSeason(item.season, month) ? 'good' : isInSeason(item.storms, month) ? 'storms' : 'off',
    };
    const ocean: Filter<T> = {
      id: 'ocean',
      label: t(texts.ocean),
      options: oceans,
      optionOf: (item) => item.ocean,
    };
    return {
      items,
      orders,
      filters: [ocean, ...(filters ?? []), season],
      searchText: (item: T) => item.searchedText,
    };
  }, [items, oceans, filters, orders, month, t]);
  const colours = new Map(oceans.map((ocean) => [ocean.id, ocean.colour]));
  return (
    <Browser
      id={id}
      placeholder={placeholder}
      emptyText={none}
      besideSearch={beside}
      rowPx={ROW_PX}
      row={(item) => (
        <BrowsedCard key={item.id} heightPx={ROW_PX} onOpen={() => onOpen(item)}>
          <div className={styles.title}>
            <b>{item.name}</b>
            {item.score && <ScoreBadge score={item.score} />}
          </div>
          <div className={kit.note}>
            <Identifier id={item.id} colour={colours.get(item.ocean)} />
            {isInSeason(item.storms, month) && (
              <span className={styles.danger}>
                {' · '}
                <TriangleAlert size={12} aria-hidden /> {t(texts.stormSeason)}
              </span>
            )}
            {item.dangers?.map((danger) => (
              <span key={danger} className={styles.warn}>
                {' · '}
                <TriangleAlert size={12} aria-hidden /> {t(dangers[danger])}
              </span>
            ))}
            {` · ${seasonText(item.season, language)}`}
            {item.distanceNm > 0 && ` · ${formatCount(item.distanceNm, language)} NM`}
            {item.parts && ` · ${item.parts}`}
          </div>
        </BrowsedCard>
      )}
      {...browserOptions}
    />
  );
}

/** The id of a passage or voyage, in the colour of its ocean. */
export const Identifier = ({ id, colour }: { id: string; colour: string | undefined }) => (
  <span className="scaled" style={{ '--scale': colour } as CSSProperties}>
    {id}
  </span>
);

const LEVEL_COLOURS: Readonly<Record<RouteScoreLevel, string>> = {
  excellent: '#4ade80',
  good: '#fbbf24',
  fair: '#fb923c',
  poor: '#f87171',
};

/** Level and total of a score: "Good 72". */
export function ScoreBadge({ score: { level, total } }: { score: RouteScore }) {
  const t = useText();
  return (
    <span className={`${styles.score} scaled`} style={{ '--scale': LEVEL_COLOURS[level] } as CSSProperties}>
      {t(levels[level])} {total}
    </span>
  );
}
