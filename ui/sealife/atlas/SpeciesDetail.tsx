/*
 * Shows one species in one area: photos, figures, a histogram of months, a generated text and
 * links. The records and common names are loaded by one hook, while photos and the generated text
 * each follow their own answer, so a failure in one section leaves the others standing. The
 * records feed the count, the range of depths and the histogram, and the range is also passed on
 * to the request for the text. While the page is open it publishes its box in the useAtlas store
 * and withdraws it on leaving.
 */
import { Button } from '@mantine/core';
import { ArrowLeft } from 'lucide-react';
import { useEffect, useMemo, useState } from 'react';
import type { ServiceId } from '../../../common/services';
import type { Box } from '../../../common/sphere';
import { asyncEffect } from '../../core/asyncEffect';
import { formatCount } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { MONTHS, MONTHS_ABBR } from '../../core/i18n/months';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { Figures } from '../../core/kit/Figures';
import { IconButton } from '../../core/kit/IconButton';
import kit from '../../core/kit/kit.module.css';
import { Section } from '../../core/kit/Panel';
import { Failed, Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import type { Answer } from '../../core/net/answer';
import { streamChatCompletion } from '../../core/net/languageModel';
import { service } from '../../core/net/services';
import { useAnswer } from '../../core/net/useAnswer';
import { useModelText } from '../../core/net/useModelText';
import styles from '../sealife.module.css';
import { atlas as texts } from './atlasTexts';
import { enrichmentRequest, getEnrichment, setEnrichment } from './enrichments';
import { type CommonNames, fetchObisOccurrences, fetchWormsVernaculars } from './findSpecies';
import { Photos, photosPath } from './photos';
import { type MarineSpecies, monthsOfOccurrences, type ObisOccurrence } from './species';
import { displayName } from './speciesName';
import { openSpecies, useAtlas } from './useAtlas';

const MAX_PHOTOS = 6;
/**
 * Serves both as the limit of the request and as the sign that more records may exist, see
 * hasMore.
 */
const MAX_RECORDS = 150;

interface SpeciesDetailProps {
  species: MarineSpecies;
  box: Box;
}

/** The common names of a species, and its records in an area. `aphiaID` is its number in the register of marine species. */
function useSpeciesData(aphiaID: number, box: Box) {
  // Neither state is reset when aphiaID changes; the key that the panel sets on SpeciesDetail
  // takes care of that by remounting. When just the box changes, the earlier records stay visible
  // until the new answer arrives.
  const [names, setNames] = useState<CommonNames>({});
  const [records, setRecords] = useState<Answer<ObisOccurrence[]>>({ phase: 'loading' });
  // The number itself is never shown. Raising it changes the dependencies of the effect, which is
  // what makes it run again.
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry asks again
  useEffect(() => {
    // Names and records are asked for separately, so slow names don't hold up the records. After
    // each await the signal is checked, because a reply that comes in after cancelling would
    // otherwise overwrite newer state.
    const cancelNames = asyncEffect(async (signal) => {
      const commonNames = await fetchWormsVernaculars(aphiaID, signal);
      if (!signal.aborted) setNames(commonNames);
    });
    const cancelRecords = asyncEffect(async (signal) => {
      const answer = await fetchObisOccurrences(aphiaID, box, MAX_RECORDS, signal);
      if (!signal.aborted) setRecords(answer);
    });
    return () => {
      cancelNames();
      cancelRecords();
    };
  }, [aphiaID, box, attempt]);
  // Going back to loading at once takes the failure message away before the new request starts.
  // The names are fetched again as well, since both requests share the effect.
  const retry = () => {
    setRecords({ phase: 'loading' });
    setAttempt(attempt + 1);
  };
  return { names, records, retry };
}

/** The page of a species: photos, records in the area, and what the language model writes about it. */
export function SpeciesDetail({ species, box }: SpeciesDetailProps) {
  const t = useText();
  const language = useContentLanguage();
  const { aphiaID, scientificName } = species;
  const { names, records, retry } = useSpeciesData(aphiaID, box);
  // When the box changes, the cleanup sets null before the new box is stored. On unmounting just
  // the cleanup runs, so no box remains in the store after the page is closed.
  useEffect(() => {
    useAtlas.setState({ shownBox: box });
    return () => useAtlas.setState({ shownBox: null });
  }, [box]);
  const occurrences = records.phase === 'ready' ? records.value : null;
  // Records without a depth are dropped, while a depth of 0 is kept: 3.4, null and 48.6 give 3–49.
  // The check of the length is needed because Math.min of no values is Infinity.
  const depths = useMemo(() => {
    const depthsM = (occurrences ?? []).flatMap(({ depthM }) => depthM ?? []);
    return depthsM.length > 0
      ? `${Math.round(Math.min(...depthsM))}–${Math.round(Math.max(...depthsM))}`
      : null;
  }, [occurrences]);
  const name = displayName(species, names, language);
  const recordCount = occurrences?.length ?? 0;
  // The count that came with the species wins; if it is 0, the number of loaded records is used.
  // If that is 0 too, the result is null, so the figure gets no value instead of a zero.
  const count = species.occurrenceCount || recordCount || null;
  // Exactly 150 loaded records may have been cut off by the limit, so they are shown as 150+. A
  // count that came with the species gets no plus.
  const hasMore = !species.occurrenceCount && recordCount >= MAX_RECORDS;
  return (
    <div className={kit.stack}>
      <div className={styles.species}>
        <IconButton icon={ArrowLeft} size={36} label={t(texts.back)} onClick={() => openSpecies(null)} />
        <div className={styles.names}>
          <b>{name}</b>
          {name !== scientificName && <i>{scientificName}</i>}
        </div>
      </div>
      <SpeciesPhotos name={scientificName} box={box} />
      {records.phase === 'loading' && <Waiting lines={2}>{t(texts.loading)}</Waiting>}
      {records.phase === 'failed' && (
        <Failed isOffline={records.isOffline} title={t(records.reason)} onRetry={retry} />
      )}
      {occurrences && (
        <Figures
          figures={[
            { label: t(texts.observations), value: count && formatCount(count) + (hasMore ? '+' : '') },
            { label: t(texts.depthRange), value: depths, unit: 'm' },
          ]}
        />
      )}
      {occurrences && <OccurrenceMonthHistogram occurrences={occurrences} />}
      <p className={kit.note}>{t(texts.attribution)}</p>
      <Enrichment species={species} names={names} depths={depths && `${depths} m`} />
      <Sources species={species} />
    </div>
  );
}

function SpeciesPhotos({ name, box }: { name: string; box: Box }) {
  const t = useText();
  const answer = useAnswer('iNaturalist', photosPath(name, box), Photos);
  // Addresses whose image could not be loaded. Emptying the list on retry puts the images back on
  // the page, which makes the browser load them again.
  const [failedUrls, setFailedUrls] = useState<readonly string[]>([]);
  if (answer.phase === 'loading') return <Waiting lines={2}>{t(texts.photosLoading)}</Waiting>;
  if (answer.phase === 'failed') return <Failed isOffline={answer.isOffline} title={t(answer.reason)} />;
  // The cut comes before failed images are taken out, so a seventh photo does not move up to
  // replace a broken one.
  const photos = answer.phase === 'ready' ? answer.value.photos.slice(0, MAX_PHOTOS) : [];
  const loadedPhotos = photos.filter(({ url }) => !failedUrls.includes(url));
  // This must come before the next check: with no photos at all, loadedPhotos is empty too and
  // would be reported as a failure to load.
  if (photos.length === 0) return <p className={kit.note}>{t(texts.noPhotos)}</p>;
  if (loadedPhotos.length === 0)
    return <Failed isOffline title={t(texts.photosAway)} onRetry={() => setFailedUrls([])} />;
  return (
    <div className={styles.photos}>
      {loadedPhotos.map(({ url, credit, page }) => (
        <a key={url} href={page ?? url} target="_blank" rel="noreferrer">
          <img src={url} alt={name} loading="lazy" onError={() => setFailedUrls((urls) => [...urls, url])} />
          {credit}
        </a>
      ))}
    </div>
  );
}

/** Bars for the number of records in each month. */
function OccurrenceMonthHistogram({ occurrences }: { occurrences: readonly ObisOccurrence[] }) {
  const t = useText();
  const months = monthsOfOccurrences(occurrences);
  // An area without records gives null, and the whole section is left out.
  if (!months) return null;
  // Bars are scaled to the busiest month. With a maximum of 50, a month of 25 is 50% high, and a
  // month of 1 is raised from 2% to 4% so that it stays visible. A month without records has no
  // height.
  const maxCount = Math.max(...months);
  // Counted from 0 like the index of `months`, so the two can be compared directly. For the other
  // months the attribute is undefined, and React leaves it out.
  const now = new Date().getUTCMonth();
  return (
    <Section title={t(texts.seasonality, { count: months.reduce((sum, count) => sum + count, 0) })}>
      <div className={styles.months}>
        {months.map((count, month) => (
          <Tooltip key={month} content={`${t(MONTHS[month] ?? '')}: ${count}`}>
            <div data-now={month === now || undefined}>
              <i style={{ height: count > 0 ? `${Math.max(4, (100 * count) / maxCount)}%` : 0 }} />
              {t(MONTHS_ABBR[month] ?? '').charAt(0)}
            </div>
          </Tooltip>
        ))}
      </div>
    </Section>
  );
}

interface EnrichmentProps {
  species: MarineSpecies;
  names: CommonNames;
  /**
   * The range with its unit, such as "3–49 m", or null if no record has a depth.
   */
  depths: string | null;
}

/** A text about the species by the language model, written on request and cached. */
function Enrichment({ species, names, depths }: EnrichmentProps) {
  const t = useText();
  const language = useContentLanguage();
  const { aphiaID } = species;
  // The key, reading and keeping all use the same pair of species and language. Leaving the
  // language out of one of them would mix up texts in different languages.
  const { canWrite, phase, text, write, stop } = useModelText(`species ${aphiaID} ${language}`, {
    read: () => getEnrichment(aphiaID, language),
    write: (signal) =>
      streamChatCompletion({ ...enrichmentRequest(species, names, depths, language), signal }),
    keep: (written) => setEnrichment(aphiaID, language, written),
  });
  // A text that already exists is still shown when nothing can be written; just the button is
  // missing then.
  if (!canWrite && !text) return null;
  // While writing, the button stops the work, and text that is already there takes precedence over
  // the waiting message.
  const isWriting = phase === 'writing';
  const hasFailed = phase === 'failed' || (phase === 'written' && !text); // an empty reply is a failure
  return (
    <Section
      title={t(texts.aiSection)}
      note={
        canWrite && (
          <Button size="xs" onClick={isWriting ? stop : write}>
            {t(isWriting ? texts.aiCancel : text ? texts.aiRegenerate : texts.aiGenerate)}
          </Button>
        )
      }
    >
      {text ? (
        <>
          <Notice signal="warn">{t(texts.aiWarning)}</Notice>
          <AiMarkdownText text={text} />
        </>
      ) : isWriting ? (
        <Waiting lines={2}>{t(texts.aiLoading)}</Waiting>
      ) : (
        <p className={kit.note}>{t(texts.aiHint)}</p>
      )}
      {hasFailed && <p role="status">{t(texts.aiFailed)}</p>}
    </Section>
  );
}

/** Links to the species' pages on other sites. */
function Sources({ species: { aphiaID, scientificName, kind } }: { species: MarineSpecies }) {
  const t = useText();
  // Paths are appended as they are, so each must bring its own leading slash or question mark.
  const page = (id: ServiceId, path: string) => ({ name: service(id).name, url: service(id).url + path });
  // The first two pages are found by number, the others by scientific name, which is therefore
  // encoded. For a fish, "Scomber scombrus" becomes /Scomber-scombrus.html.
  const pages = [
    page('obisPages', `/${aphiaID}`),
    page('wormsPages', `?p=taxdetails&id=${aphiaID}`),
    page('iNaturalistPages', `?q=${encodeURIComponent(scientificName)}`),
    ...(kind === 'fish'
      ? [page('fishBasePages', `/${encodeURIComponent(scientificName.replaceAll(' ', '-'))}.html`)]
      : []),
  ];
  return (
    <Section title={t(texts.sources)}>
      <div className={styles.chips}>
        {pages.map(({ name, url }) => (
          <a key={name} href={url} target="_blank" rel="noreferrer">
            {name}
          </a>
        ))}
      </div>
    </Section>
  );
}
