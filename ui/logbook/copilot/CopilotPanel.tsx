import { Button } from '@mantine/core';
import { Brain, ChevronDown, ChevronUp, ShipWheel, Square } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { localTime } from '../../core/i18n/clock';
import { useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { inlinePieces, markdownLines } from '../../core/kit/markdownLines';
import { Waiting } from '../../core/kit/phases';
import { Chip, Notice, type Signal, signalIcon } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { useNow } from '../../core/kit/useNow';
import styles from './copilot.module.css';
import { copilot as texts } from './copilotTexts';
import { earlierAdvice, presentWords } from './earlierAdvice';
import { analyzeNow, stopAnalysis, tellSeen } from './followCopilot';
import { isNamedAsUnknown, type Severity, worstOf } from './judge';
import { carefulWords } from './modelClaims';
import { type CopilotAdvice, useCopilot } from './useCopilot';

const ADVICE_SEVERITY_STYLES: Record<Severity, Signal> = { info: 'info', caution: 'warn', warning: 'danger' };

const MINUTE_MS = 60_000;
/** Who has touched nothing for so long is asleep, or on deck. */
const PRESENT_MS = 15 * MINUTE_MS;
const TOUCHES = ['pointermove', 'pointerdown', 'keydown'] as const;

/** Tells the copilot whenever somebody sees its card, and from time to time that he still does. */
function useSeen(): number {
  const now = useNow(MINUTE_MS);
  const isUnseen = useCopilot((s) => s.isUnseen);
  const hasLooked = useCopilot((s) => s.now !== null);
  const touchedAt = useRef(Date.now());
  // biome-ignore lint/correctness/useExhaustiveDependencies: told anew at each of these
  useEffect(() => {
    const isPresent = () => Math.abs(Date.now() - touchedAt.current) <= PRESENT_MS;
    const tell = () => document.visibilityState === 'visible' && isPresent() && tellSeen();
    const touch = () => {
      const wasPresent = isPresent();
      touchedAt.current = Date.now();
      if (!wasPresent) tell();
    };
    tell();
    document.addEventListener('visibilitychange', tell);
    for (const event of TOUCHES) document.addEventListener(event, touch, { passive: true });
    return () => {
      document.removeEventListener('visibilitychange', tell);
      for (const event of TOUCHES) document.removeEventListener(event, touch);
    };
  }, [now, isUnseen, hasLooked]);
  return now;
}

/** Of a text that is still being written: nobody knows yet what the last sentence will say. */
const wholeSentences = (text: string) => text.replace(/[^.!?\n]*$/, '');

/** What instruments and log show, while the logbook records. */
export function CopilotPanel() {
  const t = useText();
  const { now: judgement, adviceHistory, writing, isAsked, hasNoModel, mcpActive } = useCopilot();
  const now = useSeen();
  const { findings = [], unknown = null, nominal = null } = judgement ?? {};
  // What is no longer measured stands among all that isn't.
  const lost = unknown ? findings.filter(isNamedAsUnknown) : [];
  const shown = findings.filter((finding) => !lost.includes(finding));
  const severity = ADVICE_SEVERITY_STYLES[worstOf(findings)];
  const isWriting = writing !== null;
  const mayStop = isWriting && isAsked;
  const words = presentWords(adviceHistory, now);
  const written = writing ? wholeSentences(writing) : (words?.text ?? '');
  const text = carefulWords(written, nominal !== null);
  const isCut = text.length < written.trim().length;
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
      {!judgement && <p className={styles.soft}>{t(texts.waiting)}</p>}
      {shown.map((finding) => (
        <Notice key={finding.about} signal={ADVICE_SEVERITY_STYLES[finding.severity]}>
          {t(finding.text)}
        </Notice>
      ))}
      {nominal && <Notice signal="good">{t(nominal)}</Notice>}
      {unknown && <Notice signal={ADVICE_SEVERITY_STYLES[worstOf(lost)]}>{t(unknown)}</Notice>}
      {isWriting && !text && <Waiting lines={2}>{t(texts.analyzing)}</Waiting>}
      {text && (
        <div>
          <Source advice={writing ? null : words} />
          <AiMarkdownText text={text} hasVerdicts={false} />
        </div>
      )}
      {isCut && <p className={styles.soft}>{t(texts.cut)}</p>}
      {hasNoModel && <p className={styles.soft}>{t(texts.noModel)}</p>}
      <Earlier advice={earlierAdvice(adviceHistory, { findings, unknown, nominal }, words)} />
    </section>
  );
}

/** Says whose words follow; of finished ones also from when they are, and what the model had read. */
function Source({ advice }: { advice: CopilotAdvice | null }) {
  const t = useText();
  const { mcpToolsUsed = [] } = advice ?? {};
  return (
    <p className={styles.soft}>
      {t(texts.byModel)}
      {advice && ` · ${localTime(advice.timestamp)}`}
      {mcpToolsUsed.length > 0 && (
        <Tooltip content={mcpToolsUsed.join(', ')}>
          <span> · {t(texts.mcpTools, { count: mcpToolsUsed.length })}</span>
        </Tooltip>
      )}
    </p>
  );
}

/** Of what the language model wrote: on one line, without its marks. */
const plainText = (markdown: string) =>
  markdownLines(markdown)
    .flatMap((line) => (line.kind === 'space' ? [] : inlinePieces(line.text).map(({ text }) => text)))
    .join(' ');

function Earlier({ advice }: { advice: readonly CopilotAdvice[] }) {
  const t = useText();
  const [isOpen, setIsOpen] = useState(true);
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
            const Icon = text ? Brain : signalIcon[signal];
            return (
              <li key={id}>
                <Icon size={14} style={text ? undefined : { color: `var(--${signal})` }} aria-hidden />
                <span>{localTime(timestamp)}</span>
                <span>{text ? plainText(text) : findings.map((finding) => t(finding.text)).join(' ')}</span>
              </li>
            );
          })}
        </ul>
      )}
    </div>
  );
}
