/*
 * Asks the set-up questions one at a time, then shows a closing page that hands over the answers
 * and the settings derived from them. The answers and the current step are state of
 * `OnboardingWizard`; `Question` only reports the chosen value, and a step beyond the last
 * question brings up `Closing`. `Closing` calls `onComplete` after a delay, on a key or from its
 * button, whereas skipping calls `onSkip` and drops the answers. Nothing is stored here: that is
 * left to the two callbacks.
 */
import { Button } from '@mantine/core';
import { ArrowLeft, Compass } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { asyncEffect } from '../../core/asyncEffect';
import { SUPPORTED_LANGUAGES, useContentLanguage, useLanguage } from '../../core/i18n/language';
import { type Text, useText } from '../../core/i18n/texts';
import { AiMarkdownText } from '../../core/kit/AiMarkdownText';
import { nav } from '../texts';
import styles from './onboarding.module.css';
import { type OnboardingProfile, type OnboardingSettings, settingsFromOnboardingProfile } from './profile';
import { DEFAULT_PROFILE, ONBOARDING_QUESTIONS, onboarding } from './questions';
import { generateOnboardingWelcome } from './welcome';

interface OnboardingWizardProps {
  onComplete: (profile: OnboardingProfile, settings: OnboardingSettings) => void;
  onSkip: () => void;
}

/** Four questions at the first start, from which the first layers, polar and view of the chart are chosen. */
export function OnboardingWizard({ onComplete, onSkip }: OnboardingWizardProps) {
  // Starting from the defaults keeps the profile complete at each step; an answer replaces just
  // one field.
  const [profile, setProfile] = useState(DEFAULT_PROFILE);
  // Runs from 0 to the number of questions. At that number the lookup below gives undefined, which
  // means that all are answered.
  const [step, setStep] = useState(0);
  const question = ONBOARDING_QUESTIONS[step];
  const answer = (value: string) => {
    if (!question) return;
    // `value` is a plain string to the compiler. It fits the field because `Question` passes on a
    // key of `options`, and those keys are typed by the profile. Going back keeps earlier answers
    // until they are replaced.
    setProfile({ ...profile, [question.id]: value });
    setStep(step + 1);
  };
  return (
    <main className={question ? styles.wizard : `${styles.wizard} ${styles.closing}`}>
      {question ? (
        <>
          <Languages />
          <Question
            key={question.id}
            step={step}
            onAnswer={answer}
            onBack={() => setStep(step - 1)}
            onSkip={onSkip}
          />
        </>
      ) : (
        <Closing profile={profile} onComplete={onComplete} />
      )}
    </main>
  );
}

interface QuestionProps {
  step: number;
  onAnswer: (value: string) => void;
  onBack: () => void;
  onSkip: () => void;
}

function Question({ step, onAnswer, onBack, onSkip }: QuestionProps) {
  const t = useText();
  const question = ONBOARDING_QUESTIONS[step];
  const first = useRef<HTMLButtonElement>(null);
  // Runs once per mount. The wizard gives each question its own `key`, so a new step mounts a new
  // component and its first option gets the focus; without the key, the focus would be set for the
  // first question only.
  useEffect(() => first.current?.focus(), []);
  // Must stay below the hooks, which React needs in the same order at each render.
  if (!question) return null;
  const Icon = question.icon;
  return (
    <>
      <Title>{t(onboarding.subtitle)}</Title>
      <Progress lit={step + 1} />
      <h2>
        <Icon size={20} aria-hidden /> {t(question.title)}
      </h2>
      <div className={styles.options}>
        {Object.entries<Text>(question.options).map(([value, label], index) => (
          <Button
            key={value}
            ref={index === 0 ? first : undefined}
            size="lg"
            fullWidth
            onClick={() => onAnswer(value)}
          >
            {t(label)}
          </Button>
        ))}
      </div>
      <div className={styles.ways}>
        {step > 0 && (
          <Button variant="transparent" leftSection={<ArrowLeft size={16} aria-hidden />} onClick={onBack}>
            {t(onboarding.back)}
          </Button>
        )}
        <Button variant="transparent" onClick={onSkip}>
          {t(onboarding.skip)}
        </Button>
      </div>
    </>
  );
}

/** The choice of language, in words that each reader knows. */
function Languages() {
  const t = useText();
  const chosen = useContentLanguage();
  const { choose } = useLanguage.getState();
  return (
    <fieldset className={styles.languages} aria-label={t(nav.language)}>
      {SUPPORTED_LANGUAGES.map(({ code, name }) => (
        <Button
          key={code}
          lang={code}
          variant={code === chosen ? 'light' : 'transparent'}
          color={code === chosen ? 'yellow' : undefined}
          aria-pressed={code === chosen}
          onClick={() => choose(code)}
        >
          {name}
        </Button>
      ))}
    </fieldset>
  );
}

function Title({ children }: { children: string }) {
  return (
    <header>
      <svg viewBox="0 0 20 22" width="40" height="44" aria-hidden="true">
        <path d="M10 0 20 22 10 17 0 22z" fill="#ffb02e" />
      </svg>
      <h1>Brivanta</h1>
      <p>{children}</p>
    </header>
  );
}

function Progress({ lit }: { lit: number }) {
  const t = useText();
  const total = ONBOARDING_QUESTIONS.length;
  // `lit` counts from 1 and includes the current question: step 1 passes 2, which lights the marks
  // 0 and 1. The `|| undefined` leaves the attribute out, since React would write false as
  // `data-lit="false"`, which a selector for `[data-lit]` still matches.
  return (
    <div className={styles.progress} role="img" aria-label={t(onboarding.progress, { step: lit, total })}>
      {ONBOARDING_QUESTIONS.map(({ id }, index) => (
        <span key={id} data-lit={index < lit || undefined} />
      ))}
    </div>
  );
}

const CLOSING_MS = 4000;

interface ClosingProps {
  profile: OnboardingProfile;
  onComplete: OnboardingWizardProps['onComplete'];
}

/**
 * The last page. It closes after a few seconds, or at once with Enter or Escape. If a language model writes a welcome meanwhile,
 * that stays until the sailor has read it.
 */
function Closing({ profile, onComplete }: ClosingProps) {
  const t = useText();
  const language = useContentLanguage();
  // Null while the text is awaited, and also if there won't be one; in both cases the timer goes
  // on.
  const [welcome, setWelcome] = useState<string | null>(null);
  const complete = () => onComplete(profile, settingsFromOnboardingProfile(profile));
  // Lets the effects below call the latest `complete` without depending on it, so a new
  // `onComplete` from the parent doesn't restart the timer. Effect events may be called from
  // effects only, so the button uses `complete` itself.
  const completeLater = useEffectEvent(complete);
  useEffect(
    () =>
      asyncEffect(async (signal) => {
        const text = await generateOnboardingWelcome(profile, language);
        if (!signal.aborted) setWelcome(text);
      }),
    [profile, language],
  );
  useEffect(() => {
    // A welcome that arrives after 2.5 seconds reruns this effect: the cleanup stops the timer and
    // no new one starts. One that takes longer than `CLOSING_MS` comes too late, as the page has
    // completed by then.
    const timer = welcome === null ? setTimeout(completeLater, CLOSING_MS) : undefined;
    return () => clearTimeout(timer);
  }, [welcome]);
  useEffect(() => {
    const onKey = ({ key }: KeyboardEvent) => (key === 'Enter' || key === 'Escape') && completeLater();
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, []);
  return (
    <>
      <Compass className={styles.turning} size={44} aria-hidden />
      <h1>{t(onboarding.welcome)}</h1>
      <div className={styles.welcome}>
        {welcome === null ? (
          t(onboarding.configuring)
        ) : (
          <AiMarkdownText text={welcome} highlightsVerdicts={false} className={styles.written} />
        )}
      </div>
      <Progress lit={ONBOARDING_QUESTIONS.length} />
      {welcome !== null && (
        <Button size="lg" variant="filled" onClick={complete}>
          {t(onboarding.start)}
        </Button>
      )}
    </>
  );
}
