import { ExternalLink } from 'lucide-react';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { monthName, seasonText } from '../core/i18n/seasons';
import { type TextLookup, useText } from '../core/i18n/texts';
import { BrowsedPage } from '../core/kit/BrowsedPage';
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
  localTimeOf,
  type PortOfEntry,
  portName,
  type StormSeason,
} from './destinations';
import { Flag } from './Flag';
import { type Guide, guideTexts } from './guideTexts';
import { NearbyWebcams } from './NearbyWebcams';
import { Photos } from './Photos';
import { PortsOfEntry } from './PortsOfEntry';
import { DESTINATION_REGIONS } from './regions';
import { SpokenBriefing } from './SpokenBriefing';
import { closeCountry, useDestination } from './useDestination';

/** All that is known of one country: for choosing it, for arriving, and for the officers there. */
export function CountryPage({ id }: { id: string }) {
  const country = CLEARANCE_COUNTRIES.find((one) => one.id === id);
  return country && <Page key={id} country={country} />;
}

function Page({ country }: { country: ClearanceCountry }) {
  const t = useText();
  const language = useContentLanguage();
  const month = useMonth((s) => s.month);
  const port = useDestination((s) => s.port) ?? country.portsOfEntry[0];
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
        <LongText of={guideTexts}>
          {(guide) => (
            <div className={styles.introduction}>
              {guide.introduction[id]}
              <SpokenBriefing data={briefOf(country, guide, language)} />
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
            <PortRecord port={port} />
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

/** What a language model makes of the port's record, where the chart has shown it before. */
function PortRecord({ port }: { port: PortOfEntry }) {
  const record = useHarbourRecord(port);
  return record && <PortGuide harbour={record} />;
}

/** What the spoken summary is made of. */
function briefOf(country: ClearanceCountry, guide: Guide, language: ContentLanguage): string {
  const { id, portsOfEntry, isSchengen, buoyage } = country;
  const lines = {
    Introduction: guide.introduction[id],
    'Ports of entry': portsOfEntry.map((port) => portName(country, port, language)).join(', '),
    Formalities: [guide.formalities[id], isSchengen && guide.schengen, guide.everywhere]
      .filter(Boolean)
      .join(' '),
    Currency: currencyName(country, language),
    Buoyage: buoyage,
  };
  const known = Object.entries(lines).flatMap(([label, text]) => (text ? [`${label}: ${text}`] : []));
  return [`# ${countryName(country, language)}`, ...known].join('\n');
}

function Formalities({ country: { id, isSchengen, isEu } }: { country: ClearanceCountry }) {
  const t = useText();
  return (
    <Section title={t(texts.formalities)}>
      <LongText of={guideTexts}>
        {({ everywhere, schengen, eu, formalities }) => (
          <div className={styles.text}>
            {formalities[id] && <p>{formalities[id]}</p>}
            {isSchengen && <p>{schengen}</p>}
            {isEu && <p>{eu}</p>}
            <p>{everywhere}</p>
            <p className={styles.soft}>{t(texts.written)}</p>
          </div>
        )}
      </LongText>
    </Section>
  );
}

/** "June to November, rarely" */
function stormsText({ months, note }: StormSeason, t: TextLookup, language: ContentLanguage): string {
  const where = note && note in stormNotes ? t(stormNotes[note as keyof typeof stormNotes]) : '';
  return [seasonText(months, language), where].filter(Boolean).join(', ');
}

/** What isn't known has no line. */
function Facts({ country }: { country: ClearanceCountry }) {
  const t = useText();
  const language = useContentLanguage();
  const now = useNow(60_000);
  const { storms, emergency, seaRescue } = country;
  const numbers = ['VHF 16', seaRescue && t(texts.seaRescue, { number: seaRescue }), ...emergency];
  const facts = [
    [texts.emergency, numbers.filter(Boolean).join(' · ')],
    [texts.permit, country.needsPermit && t(texts.permitNeeded)],
    [texts.storms, storms && stormsText(storms, t, language)],
    [texts.time, localTimeOf(country, now)],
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
