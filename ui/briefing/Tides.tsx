import { useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Empty, Waiting } from '../core/kit/phases';
import { Notice } from '../core/kit/signals';
import { tides } from '../ocean/oceanTexts';
import { TidesOffline } from '../ocean/tides/TidesOffline';
import styles from './briefing.module.css';
import { tideTexts as texts } from './briefingTexts';
import { DraughtField } from './DraughtField';
import { canAddChart, endName, tideLines } from './tideLines';
import type { EndTide } from './useTideAtEnd';

/** A line of `TideLines`, which doesn't break within a range of heights. */
export const TideLine = ({ text }: { text: string }) =>
  text.split(/(\S+–\S+)/).map((part, i) =>
    i % 2 ? (
      <span key={part} className={styles.range}>
        {part}
      </span>
    ) : (
      part
    ),
  );

/** The tides at both ends of the passage, with the times when there is enough water for the keel. */
export function TidalWindowsSection({ endTides }: { endTides: readonly EndTide[] }) {
  const t = useText();
  return (
    <Section title={t(texts.title)} note="UTC">
      {endTides.every(({ tide }) => !tide) ? (
        <TidesOffline isOffline onRetry={() => endTides.forEach(({ retry }) => void retry())}>
          {t(tides.offlineHint)}
        </TidesOffline>
      ) : (
        endTides.map((endTide) => <EndTideLines key={String(endTide.end.isArrival)} endTide={endTide} />)
      )}
      {canAddChart(endTides) && <p className={kit.note}>{t(texts.addChart)}</p>}
      <DraughtField />
    </Section>
  );
}

function EndTideLines({ endTide }: { endTide: EndTide }) {
  const t = useText();
  const language = useContentLanguage();
  const { tide, retry } = endTide;
  const content = () => {
    if (tide === 'waiting') return <Waiting lines={2}>{t(tides.waiting)}</Waiting>;
    const lines = tideLines(endTide, t, language);
    if (!lines) return <TidesOffline onRetry={retry} />;
    if (lines.heights.length === 0) return <Empty>{lines.remark}</Empty>;
    return (
      <>
        <span className={kit.soft}>{lines.source}</span>
        {lines.remark && <Notice signal="warn">{lines.remark}</Notice>}
        {lines.heights.map((line) => (
          <div key={line}>
            <TideLine text={line} />
          </div>
        ))}
      </>
    );
  };
  return (
    <div className={styles.end}>
      <b>{endName(endTide, t, language)}</b>
      <div>{content()}</div>
    </div>
  );
}
