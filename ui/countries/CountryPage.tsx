/*
 * Lays out all that is known about one country, found by its id, as a column of sections. The open
 * port, the month and the language come from shared stores and hooks, so a change made on the
 * chart or in the top bar shows here at once. The long guide texts reach the introduction and the
 * formalities through `LongText`, which hands them to a render function. The same guide, joined
 * with the country's data, becomes the plain text that `SpokenBriefing` gets.
 */
import { ExternalLink } from 'lucide-react';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { monthName, seasonText } from '../core/i18n/seasons';
import { type TextLookup, useText } from '../core/i18n/texts';
import { BrowsedPage } from '../core/kit/BrowsedPage';
import kit from '../core/kit/kit.module.css';
import { LongText } from '../core/kit/LongText';
import { Section } from '../core/kit/Panel';
import { PanelsIn } from '../core/kit/PanelsIn';
import { Chip, Notice } from '../core/kit/signals';
import { useNow } from '../core/kit/useNow';
import { webAddress } from '../core/map/markup';
import { useMonth } from '../core/session/useMonth';
import { PortGuide } from '../harbours/osm/PortGuide';
import { useHarbourRecord } from '../harbours/osm/useHarbourRecord';
import { Checklist } from './Checklist';
import { ClimateOffPort } from './ClimateOffPort';
import { CLEARANCE_COUNTRIES, type ClearanceCountry } from './clearance';
import styles from './countries.module.css';
import { stormNotes, page as texts } from './countryTexts';
import {
  countryName,
  currencyName,
  isStormMonth,
  type PortOfEntry,
  portName,
  type StormSeason,
  utcOffsetsOf,
} from './destinations';
import { Flag } from './Flag';
import { type Guide, guideTexts } from './guideTexts';
import { NearbyWebcams } from './NearbyWebcams';
import { Photos } from './Photos';
import { PortsOfEntry } from './PortsOfEntry';
import { DESTINATION_REGIONS } from './regions';
import { SpokenBriefing } from './SpokenBriefing';
import { closeCountry, useOpenCountry } from './useOpenCountry';

/** The page of a country: introduction, ports of entry, formalities, checklist and facts. */
export function CountryPage({ id }: { id: string }) {
  const country = CLEARANCE_COUNTRIES.find((candidate) => candidate.id === id);
  // An unknown id renders nothing. The key makes React mount a new `Page` for another country, so
  // that state held further down, such as the photo index, the unfolded port list or a running
  // briefing, doesn't carry over.
  return country && <Page key={id} country={country} />;
}

/**
 * Separate from `CountryPage` so that its hooks and sections can rely on a country that exists.
 */
function Page({ country }: { country: ClearanceCountry }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  // Until a port is chosen, the country's first port of entry stands in. A country without ports
  // leaves `port` undefined, which drops the climate, the webcams and the port notes below.
  const port = useOpenCountry((s) => s.port) ?? country.portsOfEntry[0];
  const { id, region, storms, websites } = country;
  const name = countryName(country, language);
  return (
    <BrowsedPage
      name={name}
      mark={<Flag country={country} />}
      note={<Chip>{t(DESTINATION_REGIONS[region].label)}</Chip>}
      onBack={closeCountry}
    >
      <div className={styles.page}>
        {storms && isStormMonth(storms, month) && (
          <Notice signal="warn" title={t(texts.stormsNow, { month: monthName(month, language) })}>
            {stormsText(storms, t, language)}
          </Notice>
        )}
        <Photos countryId={id} name={name} />
        <LongText texts={guideTexts}>
          {(guide) => (
            <div className={styles.introduction}>
              {guide.introduction[id]}
              <SpokenBriefing data={spokenBriefingData(country, guide, language)} />
            </div>
          )}
        </LongText>
        <PortsOfEntry country={country} />
        <Formalities country={country} />
        <Checklist country={country} />
        {port && (
          <>
            <ClimateOffPort country={country} port={port} />
            <NearbyWebcams port={port} />
            <PortNotes port={port} />
          </>
        )}
        <Facts country={country} />
        <PanelsIn place="country" />
        {websites.length > 0 && (
          <Section title={t(texts.websites)}>
            {websites.map((site) => (
              <a key={site} href={webAddress(site) ?? undefined} target="_blank" rel="noreferrer">
                {site} <ExternalLink size={12} aria-hidden />
              </a>
            ))}
          </Section>
        )}
      </div>
    </BrowsedPage>
  );
}

/** The language model's guide to the port. Empty until the chart has loaded the port's OpenStreetMap record. */
function PortNotes({ port }: { port: PortOfEntry }) {
  // The record belongs to the same port that the climate and webcams use, so the three change
  // together.
  const record = useHarbourRecord(port);
  return record && <PortGuide harbour={record} />;
}

/** Returns the country's facts as text, from which the language model writes the spoken summary. */
function spokenBriefingData(country: ClearanceCountry, guide: Guide, language: ContentLanguage): string {
  const { id, portsOfEntry, isSchengen, buoyage } = country;
  // The order of the keys is the order of the lines in the text. The labels stay English in both
  // languages, while the names of ports and currency follow `language`. In the formalities, the
  // filter removes a missing country text and the `false` of a country outside Schengen, so
  // neither ends up as a word in the text.
  const lines = {
    Introduction: guide.introduction[id],
    'Ports of entry': portsOfEntry.map((port) => portName(country, port, language)).join(', '),
    Formalities: [guide.formalities[id], isSchengen && guide.schengen, guide.everywhere]
      .filter(Boolean)
      .join(' '),
    Currency: currencyName(country, language),
    Buoyage: buoyage,
  };
  // A fact without text loses its whole line, label included. With no ports, for example, the
  // joined list is empty and the "Ports of entry" line is gone, so the model isn't given a blank
  // to fill in.
  const filledLines = Object.entries(lines).flatMap(([label, text]) => (text ? [`${label}: ${text}`] : []));
  // The country's name is the heading and comes first, so the text is never empty, even if no fact
  // is known.
  return [`# ${countryName(country, language)}`, ...filledLines].join('\n');
}

/**
 * Goes from the particular to the general: the country's own rules, then those of Schengen and the
 * EU, then those that hold everywhere. The two flags are tested separately because a country can
 * be in one and not in the other.
 */
function Formalities({ country: { id, isSchengen, isEu } }: { country: ClearanceCountry }) {
  const t = useText();
  return (
    <Section title={t(texts.formalities)}>
      <LongText texts={guideTexts}>
        {({ everywhere, schengen, eu, formalities }) => (
          <div className={styles.text}>
            {formalities[id] && <p>{formalities[id]}</p>}
            {isSchengen && <p>{schengen}</p>}
            {isEu && <p>{eu}</p>}
            <p>{everywhere}</p>
            <p className={kit.note}>{t(texts.written)}</p>
          </div>
        )}
      </LongText>
    </Section>
  );
}

/** Returns the season as text: "June to November, rarely". */
function stormsText({ months, note }: StormSeason, t: TextLookup, language: ContentLanguage): string {
  // The `in` check comes before the cast: a note without an entry in `stormNotes` is left out, and
  // the months stand alone.
  const noteText = note && note in stormNotes ? t(stormNotes[note as keyof typeof stormNotes]) : '';
  // Filtering before joining avoids a trailing comma when there is no note.
  return [seasonText(months, language), noteText].filter(Boolean).join(', ');
}

/** Currency, time, emergency numbers and the like. An unknown fact has no line. */
function Facts({ country }: { country: ClearanceCountry }) {
  const t = useText();
  const language = useContentLanguage();
  // The time goes into `utcOffsetsOf`, as an offset can change with daylight saving time while the
  // page is open.
  const now = useNow(60_000);
  const { storms, emergency, seaRescue } = country;
  // VHF 16 is the fixed first entry, so the emergency line is there for each country. Without a
  // sea rescue number and with 112 as the sole emergency number, it reads "VHF 16 · 112".
  const numbers = ['VHF 16', seaRescue && t(texts.seaRescue, { number: seaRescue }), ...emergency];
  // Pairs of label and value in the order shown. A value may be `undefined`, `false` or empty; the
  // test in the list below then skips the line. The first text of a label also serves as the React
  // key, so two rows must not share it.
  const facts = [
    [texts.emergency, numbers.filter(Boolean).join(' · ')],
    [texts.permit, country.needsPermit && t(texts.permitNeeded)],
    [texts.storms, storms && stormsText(storms, t, language)],
    [texts.time, utcOffsetsOf(country, now)],
    [texts.currency, currencyName(country, language)],
    [texts.buoyage, country.buoyage],
    [texts.electricity, country.electricity],
    [texts.idd, `+${country.idd}`],
  ] as const;
  return (
    <Section>
      <dl className={styles.facts}>
        {facts.map(
          ([label, value]) =>
            value && (
              <div key={label[0]}>
                <dt>{t(label)}</dt>
                <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
    </Section>
  );
}
