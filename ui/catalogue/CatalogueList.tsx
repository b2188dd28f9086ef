import { TriangleAlert } from 'lucide-react';
import { type CSSProperties, type ReactNode, useMemo } from 'react';
import { formatCount } from '../core/i18n/format';
import { useContentLanguage } from '../core/i18n/language';
import { isInSeason, type Season, seasonText } from '../core/i18n/seasons';
import { useText } from '../core/i18n/texts';
import { Browser } from '../core/kit/Browser';
import type { Filter, Option, Order } from '../core/kit/browsing';
import { Card } from '../core/kit/lists';
import { useMonth } from '../core/session/useMonth';
import styles from './catalogue.module.css';
import { dangers, levels, catalogue as texts } from './catalogueTexts';
import type { Danger } from './passages';
import type { RouteScore, RouteScoreLevel } from './routeScore';

/** A passage or a voyage as its list shows it. */
export interface Listed {
  id: string;
  name: string;
  /** Of the list's oceans. */
  ocean: string;
  /** The months to set out. */
  season: Season;
  storms: Season;
  dangers?: readonly Danger[];
  /** 0 where there is none. */
  distanceNm: number;
  /** What it is made of: "3 ways". */
  parts: string;
  score?: RouteScore | undefined;
  /** What typed words are looked for in, in both languages. */
  words: string;
}

interface CatalogueListProps<T extends Listed> {
  id: string;
  placeholder: string;
  none: string;
  /** Keep these the same until they change. */
  items: readonly T[];
  oceans: readonly Option[];
  filters?: readonly Filter<T>[];
  orders: readonly Order<T>[];
  onOpen: (item: T) => void;
  /** A button beside the search field; gets what is typed. */
  beside?: (text: string) => ReactNode;
}

const ROW_PX = 64;

/** Passages or voyages to choose from, by ocean and by the month that the program shows. */
export function CatalogueList<T extends Listed>(props: CatalogueListProps<T>) {
  const { id, placeholder, none, items, oceans, filters, orders, onOpen, beside } = props;
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const list = useMemo(() => {
    const season: Filter<T> = {
      id: 'season',
      label: t(texts.season),
      options: [
        { id: 'good', label: t(texts.inSeason) },
        { id: 'storms', label: t(texts.stormy) },
        { id: 'off', label: t(texts.offSeason) },
      ],
      of: (item) =>
        isInSeason(item.season, month) ? 'good' : isInSeason(item.storms, month) ? 'storms' : 'off',
    };
    const ocean: Filter<T> = {
      id: 'ocean',
      label: t(texts.ocean),
      options: oceans,
      of: (item) => item.ocean,
    };
    return { items, orders, filters: [ocean, ...(filters ?? []), season], words: (item: T) => item.words };
  }, [items, oceans, filters, orders, month, t]);
  const colours = new Map(oceans.map((ocean) => [ocean.id, ocean.colour]));
  return (
    <Browser
      id={id}
      placeholder={placeholder}
      none={none}
      beside={beside}
      rowPx={ROW_PX}
      row={(item) => (
        <div key={item.id} className={styles.row} style={{ height: ROW_PX }}>
          <Card onChoose={() => onOpen(item)}>
            <div className={styles.title}>
              <b>{item.name}</b>
              {item.score && <ScoreBadge score={item.score} />}
            </div>
            <div className={styles.soft}>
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
          </Card>
        </div>
      )}
      {...list}
    />
  );
}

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

export function ScoreBadge({ score: { level, total } }: { score: RouteScore }) {
  const t = useText();
  return (
    <span className={`${styles.score} scaled`} style={{ '--scale': LEVEL_COLOURS[level] } as CSSProperties}>
      {t(levels[level])} {total}
    </span>
  );
}
