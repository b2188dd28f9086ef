/*
 * Draws the country lists of two tabs from one shared list component. Each tab supplies an id, a
 * row height and a function for the lines under the title, while search, filter, orders and the
 * title with its checklist count are common to both. A click on a row stores the country's id, and
 * the wrapper around each list then shows that country's page instead. The checklists are only
 * read here, to count their ticks.
 */
import { Anchor, Check } from 'lucide-react';
import { type CSSProperties, type ReactNode, useMemo } from 'react';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { type TextLookup, useText } from '../core/i18n/texts';
import { BrowsedCard } from '../core/kit/BrowsedCard';
import { Browser } from '../core/kit/Browser';
import type { Filter, Order } from '../core/kit/browsing';
import kit from '../core/kit/kit.module.css';
import { LongText } from '../core/kit/LongText';
import { Chip } from '../core/kit/signals';
import { otherNamesOf } from '../harbours/pilot/portNames';
import { CountryPage } from './CountryPage';
import { buildClearanceChecklist, CLEARANCE_COUNTRIES, type ClearanceCountry } from './clearance';
import styles from './countries.module.css';
import { lists as texts } from './countryTexts';
import { countryName, currencyName, namesOf } from './destinations';
import { Flag } from './Flag';
import { guideTexts } from './guideTexts';
import { DESTINATION_REGIONS, type DestinationRegionId } from './regions';
import { isFromEarlierVisit, useClearances } from './useClearances';
import { openCountry, useOpenCountry } from './useOpenCountry';

/** Returns what the search looks through: the names of the country and its ports, in both languages. */
const searchedText = (country: ClearanceCountry) =>
  [
    ...namesOf(country),
    ...country.portsOfEntry.flatMap(({ name }) => [name, ...otherNamesOf(country.code, name)]),
  ].join(' / ');

/** Items, filters and orders of the lists in the tabs "Countries" and "Formalities". */
function browserOptions(t: TextLookup, language: ContentLanguage) {
  const regionOf = ({ region }: ClearanceCountry) => t(DESTINATION_REGIONS[region].label);
  const byName = (a: ClearanceCountry, b: ClearanceCountry) =>
    countryName(a, language).localeCompare(countryName(b, language), language);
  const regions = Object.entries(DESTINATION_REGIONS);
  // Ranks the regions by their place in `DESTINATION_REGIONS`, so reordering that object reorders
  // the list as well as the filter's options. The cast is needed because `Object.entries` gives
  // plain strings as keys.
  const regionOrder = new Map(regions.map(([id], i) => [id as DestinationRegionId, i]));
  const filters: Filter<ClearanceCountry>[] = [
    {
      id: 'region',
      label: t(texts.region),
      options: regions.map(([id, { label, color }]) => ({ id, label: t(label), colour: color })),
      optionOf: ({ region }) => region,
      isMenu: true,
    },
  ];
  const orders: Order<ClearanceCountry>[] = [
    { id: 'name', label: 'A → Z', compare: byName },
    {
      id: 'region',
      label: t(texts.region),
      // A difference of 0 is falsy, so countries of one region fall through to the order by name.
      // Ranks 2 and 5 give -3, which puts the first country ahead. Sorting by rank also keeps each
      // region together for `group`.
      compare: (a, b) => (regionOrder.get(a.region) ?? 0) - (regionOrder.get(b.region) ?? 0) || byName(a, b),
      group: regionOf,
    },
    {
      id: 'ports',
      label: t(texts.byPorts),
      // Subtracts the other way round, so that the most ports come first: for a country with 5
      // ports against one with 2, the result is 2 - 5 = -3.
      compare: (a, b) => b.portsOfEntry.length - a.portsOfEntry.length || byName(a, b),
    },
  ];
  return { items: CLEARANCE_COUNTRIES, filters, orders, searchText: searchedText };
}

interface ListProps {
  id: string;
  /**
   * Height of a row in pixels. The list and the card both get this one value, so they can't
   * disagree; change it together with what `about` returns.
   */
  rowPx: number;
  about: (country: ClearanceCountry) => ReactNode;
}

/** Shows the page of the chosen country, or the list until one is chosen. */
function PageOrList({ children }: { children: ReactNode }) {
  // Both tabs read the same store, so a country opened from one list also replaces the other list
  // until the id is cleared.
  const chosenId = useOpenCountry((s) => s.id);
  return chosenId ? <CountryPage id={chosenId} /> : children;
}

function CountryList({ id, rowPx, about }: ListProps) {
  const t = useText();
  const language = useContentLanguage();
  // The labels and the order by name depend on the language, so the options are rebuilt when it
  // changes. Other renders reuse the same arrays and functions.
  const options = useMemo(() => browserOptions(t, language), [t, language]);
  return (
    <Browser
      id={id}
      placeholder={t(texts.search)}
      emptyText={t(texts.none)}
      rowPx={rowPx}
      row={(country) => (
        <BrowsedCard key={country.id} heightPx={rowPx} onOpen={() => openCountry(country.id)}>
          <CountryTitle country={country} />
          {about(country)}
        </BrowsedCard>
      )}
      {...options}
    />
  );
}

function CountryTitle({ country }: { country: ClearanceCountry }) {
  const language = useContentLanguage();
  return (
    <div className={styles.title}>
      <Flag country={country} />
      <b>{countryName(country, language)}</b>
      <ChecklistProgress country={country} />
    </div>
  );
}

/** Number of ticks on the country's checklist; hidden without any. Ticks of an earlier visit don't make it complete. */
function ChecklistProgress({ country }: { country: ClearanceCountry }) {
  // Undefined for a country without a stored checklist.
  const record = useClearances((s) => s.checklists[country.id]);
  const items = buildClearanceChecklist(country);
  // Counts the items of the present checklist, not the stored ids. A stored tick whose item is no
  // longer on the list is left out, so the count can't exceed the total.
  const ticked = items.filter(({ id }) => record?.ticked.includes(id)).length;
  if (!record || ticked === 0) return null;
  // With 13 of 13 ticked lately the chip turns good and drops its tick icon. The same 13 from an
  // earlier visit still show as 13/13, but in the neutral style and with the icon.
  const isDone = ticked === items.length && !isFromEarlierVisit(record.lastModified, Date.now());
  return (
    <Chip signal={isDone ? 'good' : undefined}>
      {!isDone && <Check size={12} aria-hidden />}
      {ticked}/{items.length}
    </Chip>
  );
}

function Ports({ country }: { country: ClearanceCountry }) {
  const t = useText();
  // Zero has a text of its own, because an empty list means that no port is known. Other counts go
  // to `t`, which needs the number for the singular or plural form.
  const count = country.portsOfEntry.length;
  return (
    <>
      <Anchor size={12} aria-hidden /> {count > 0 ? t(texts.ports, { count }) : t(texts.noPorts)}
    </>
  );
}

/** The tab "Countries": a list with introductions. */
export function Countries() {
  // Needed here for the currency's name; the list reads the language for itself. A country without
  // an introduction gets an empty note, as React renders nothing for undefined.
  const language = useContentLanguage();
  return (
    <PageOrList>
      <LongText texts={guideTexts}>
        {({ introduction }) => (
          <CountryList
            id="countries"
            rowPx={76}
            about={(country) => (
              <>
                <div className={kit.note}>{introduction[country.id]}</div>
                <div className={kit.note}>
                  <Ports country={country} /> · {currencyName(country, language)}
                </div>
              </>
            )}
          />
        )}
      </LongText>
    </PageOrList>
  );
}

/** The tab "Formalities": the same countries, with region and cruising permit. */
export function ClearancePanel() {
  // These rows need no long texts, so the list isn't wrapped in `LongText` as in the other tab.
  // The region's colour goes to the style sheet as the custom property `--scale`, which React's
  // style type doesn't know, hence the cast.
  const t = useText();
  return (
    <PageOrList>
      <CountryList
        id="clearance"
        rowPx={56}
        about={(country) => (
          <div className={kit.note}>
            <span style={{ '--scale': DESTINATION_REGIONS[country.region].color } as CSSProperties}>
              {t(DESTINATION_REGIONS[country.region].label)}
            </span>
            {' · '}
            <Ports country={country} />
            {country.needsPermit && <span className={styles.warn}> · {t(texts.permit)}</span>}
          </div>
        )}
      />
    </PageOrList>
  );
}
