/*
 * Shows the copilot's judgement of the boat's situation, the language model's advice and a list of
 * earlier advice. The panel reads the `useCopilot` store and derives what it shows on each render;
 * its button starts or stops an analysis. The model's text passes through two filters before
 * display: unfinished sentences are dropped while it is being written, then unfounded claims are
 * removed. While the panel is open, it also reports warnings as seen, provided that someone is
 * likely to be looking.
 */
import { Button } from '@mantine/core';
import { Brain, ChevronDown, ChevronUp, ShipWheel, Square } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { localTime } from '../../core/i18n/clock';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import kit from '../../core/kit/kit.module.css';
import { inlinePieces, markdownLines } from '../../core/kit/markdownLines';
import { Waiting } from '../../core/kit/phases';
import { Chip, Notice, type Signal, signalIcon } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import styles from './copilot.module.css';
import { copilot as texts } from './copilotTexts';
import { currentModelAdvice, earlierAdvice } from './earlierAdvice';
import { analyzeNow, markSeen, stopAnalysis } from './followCopilot';
import { removeUnfoundedClaims } from './removeUnfoundedClaims';
import { isNamedAsUnknown, type Severity, worstOf } from './ruleBasedAdvice';
import { type CopilotAdvice, useCopilot } from './useCopilot';

/**
 * The values also serve as names of CSS variables in `EarlierAdvice`, where they colour the icon.
 */
const ADVICE_SEVERITY_STYLES: Record<Severity, Signal> = { info: 'info', caution: 'warn', warning: 'danger' };

const MINUTE_MS = 60_000;
/** Time without input by mouse, keyboard or touch after which the sailor counts as away from the screen. */
const AWAY_MS = 15 * MINUTE_MS;
const INPUT_EVENTS = ['pointermove', 'pointerdown', 'keydown'] as const;

/**
 * Marks warnings as seen while the panel is visible and the sailor isn't away. Returns the current time, updated each
 * minute.
 */
function useMarkSeen(): number {
  // The new time renders the panel again each minute, which also repeats the effect below.
  const now = useNow(MINUTE_MS);
  // A dependency of the effect, so that a warning that arrives while the sailor is present is
  // reported at once, not at the next minute.
  const isUnseen = useCopilot((s) => s.isUnseen);
  const hasJudgement = useCopilot((s) => s.judgement !== null);
  // A ref, because input such as pointer movement is frequent and must not render the panel each
  // time. Opening the panel counts as input.
  const lastInputMs = useRef(Date.now());
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again when one of these changes
  useEffect(() => {
    // `Math.abs` matters if the clock is set back. After a jump of an hour the difference is -60
    // minutes, which would otherwise pass as present until the clock had caught up.
    const isPresent = () => Math.abs(Date.now() - lastInputMs.current) <= AWAY_MS;
    const reportSeen = () => document.visibilityState === 'visible' && isPresent() && markSeen();
    const onInput = () => {
      // Must be read before the time of input is renewed, or the sailor would always seem to have
      // been present. Only the first input after an absence reports; the effect covers the rest.
      const wasPresent = isPresent();
      lastInputMs.current = Date.now();
      if (!wasPresent) reportSeen();
    };
    reportSeen();
    document.addEventListener('visibilitychange', reportSeen);
    for (const event of INPUT_EVENTS) document.addEventListener(event, onInput, { passive: true });
    // The effect runs at least once a minute while the time advances, so without this the
    // listeners would pile up.
    return () => {
      document.removeEventListener('visibilitychange', reportSeen);
      for (const event of INPUT_EVENTS) document.removeEventListener(event, onInput);
    };
  }, [now, isUnseen, hasJudgement]);
  return now;
}

/** Removes the unfinished last sentence, which can't be checked for claims yet. */
const wholeSentences = (text: string) => text.replace(/[^.!?\n]*$/, '');

/** The copilot's card above the logbook: the findings of `ruleBasedAdvice.ts`, and the language model's advice. */
export function CopilotPanel() {
  const t = useText();
  const { judgement, adviceHistory, unfinishedText, isAsked, hasNoModel, mcpActive } = useCopilot();
  const now = useMarkSeen();
  // Before the first judgement the defaults give an empty list of findings and no notices, so the
  // lines below need no check for null.
  const { findings = [], doubt = null, nominal = null } = judgement ?? {};
  // Findings about missing measurements, which the text `doubt` already names.
  const namedAsUnknown = doubt ? findings.filter(isNamedAsUnknown) : [];
  const shownFindings = findings.filter((finding) => !namedAsUnknown.includes(finding));
  // Taken from the full list of findings, so one that is hidden because `doubt` names it still
  // colours the card.
  const severity = ADVICE_SEVERITY_STYLES[worstOf(findings)];
  const isWriting = unfinishedText !== null;
  // Text that is being written without `isAsked` can't be stopped here: the button then still
  // offers a new analysis.
  const mayStop = isWriting && isAsked;
  const modelAdvice = currentModelAdvice(adviceHistory, now);
  // An empty `unfinishedText` means that writing has begun without any text yet, and the previous
  // advice stays visible. After that, "Reef now. The wind" is shown as "Reef now.", and a first
  // sentence without its end gives an empty text, for which the waiting lines appear.
  const modelText = unfinishedText ? wholeSentences(unfinishedText) : (modelAdvice?.text ?? '');
  // Applied to finished advice too, on each render. The result depends on whether the present
  // judgement is nominal, so the same advice may read differently after the judgement changes.
  const text = removeUnfoundedClaims(modelText, nominal !== null);
  // The model's text is trimmed for the comparison, so that the loss of surrounding whitespace
  // alone doesn't show the note about a cut.
  const isShortened = text.length < modelText.trim().length;
  return (
    <section
      className={styles.card}
      data-signal={judgement ? severity : undefined}
      aria-label={t(texts.title)}
    >
      <header className={styles.head}>
        <ShipWheel size={16} aria-hidden />
        <h3>{t(texts.title)}</h3>
        {mcpActive && (
          <Tooltip content={t(texts.mcp)}>
            <span>
              <Chip>MCP</Chip>
            </span>
          </Tooltip>
        )}
        <Button
          size="xs"
          disabled={!judgement}
          leftSection={mayStop ? <Square size={12} aria-hidden /> : <Brain size={14} aria-hidden />}
          onClick={() => (mayStop ? stopAnalysis() : void analyzeNow())}
        >
          {t(mayStop ? texts.stop : texts.analyzeNow)}
        </Button>
      </header>
      {!judgement && <div className={kit.note}>{t(texts.waiting)}</div>}
      {shownFindings.map((finding) => (
        <Notice key={finding.about} signal={ADVICE_SEVERITY_STYLES[finding.severity]}>
          {t(finding.text)}
        </Notice>
      ))}
      {nominal && <Notice signal="good">{t(nominal)}</Notice>}
      {doubt && <Notice signal={ADVICE_SEVERITY_STYLES[worstOf(namedAsUnknown)]}>{t(doubt)}</Notice>}
      {isWriting && !text && <Waiting lines={2}>{t(texts.analyzing)}</Waiting>}
      {text && (
        <div>
          <Source advice={unfinishedText ? null : modelAdvice} />
          <AiMarkdownText text={text} highlightsVerdicts={false} />
        </div>
      )}
      {isShortened && <div className={kit.note}>{t(texts.cut)}</div>}
      {hasNoModel && <div className={kit.note}>{t(texts.noModel)}</div>}
      <EarlierAdvice advice={earlierAdvice(adviceHistory, { findings, doubt, nominal }, modelAdvice)} />
    </section>
  );
}

/**
 * The line above the language model's advice. When the advice is complete, the line adds its time and the instruments
 * that the model has read.
 */
function Source({ advice }: { advice: CopilotAdvice | null }) {
  const t = useText();
  // The advice is null while its text is still being written. The list is then empty, and only the
  // label remains.
  const { mcpToolsUsed = [] } = advice ?? {};
  return (
    <div className={kit.note}>
      {t(texts.byModel)}
      {advice && ` · ${localTime(advice.timestamp)}`}
      {mcpToolsUsed.length > 0 && (
        <Tooltip content={mcpToolsUsed.join(', ')}>
          <span> · {t(texts.mcpTools, { count: mcpToolsUsed.length })}</span>
        </Tooltip>
      )}
    </div>
  );
}

/** Returns Markdown as plain text on one line. */
const plainText = (markdown: string) =>
  markdownLines(markdown)
    .flatMap((line) => (line.kind === 'space' ? [] : inlinePieces(line.text).map(({ text }) => text)))
    .join(' ');

/**
 * Includes the day, because a clock time alone would be ambiguous once the list reaches back past
 * midnight.
 */
const DAY_AND_CLOCK = { weekday: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const;

/** The list of earlier advice, which can be folded. */
function EarlierAdvice({ advice }: { advice: readonly CopilotAdvice[] }) {
  const t = useText();
  const [isOpen, setIsOpen] = useState(true);
  // Must stay below the hooks: React needs them to be called in the same order on each render,
  // also when the list is empty.
  if (advice.length === 0) return null;
  const Arrow = isOpen ? ChevronUp : ChevronDown;
  return (
    <div>
      <button
        type="button"
        className={styles.toggle}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        {t(texts.history, { count: advice.length })}
        <Arrow size={16} aria-hidden />
      </button>
      {isOpen && (
        <ul className={styles.earlier}>
          {advice.map(({ id, timestamp, severity, findings, text }) => {
            const signal = ADVICE_SEVERITY_STYLES[severity];
            // Advice with text came from the model and gets the neutral brain icon. Without text
            // the entry consists of findings, so the icon and its colour show their severity.
            const Icon = text ? Brain : signalIcon[signal];
            return (
              <li key={id}>
                <Icon size={14} style={text ? undefined : { color: `var(--${signal})` }} aria-hidden />
                <span>{localTime(timestamp, DAY_AND_CLOCK)}</span>
                <span>{text ? plainText(text) : findings.map((finding) => t(finding.text)).join(' ')}</span>
              </li>
            );
          })}
        </ul>
      )}
    </div>
  );
}
