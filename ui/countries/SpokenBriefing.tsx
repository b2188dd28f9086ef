/*
 * Has the language model write a short summary of the given data and reads it aloud with the
 * browser's speech synthesis. A press goes from idle to writing to speaking, and a second press
 * stops it in either phase. Each run has its own `AbortController`, which ends the request and
 * also tells late callbacks that their run is over. Speech starts once the text is complete.
 */
import { Square, Volume2 } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { type ContentLanguage, useContentLanguage } from '../core/i18n/language';
import { useText } from '../core/i18n/texts';
import { IconButton } from '../core/kit/IconButton';
import { isLlmReachable, writeText } from '../core/net/languageModel';
import { briefing as texts } from './countryTexts';
import { pickSpeechVoice, splitSpeechChunks } from './speech';

/**
 * Written in the language of the content, so that the summary comes in the language that the
 * chosen voice speaks.
 */
const PROMPTS: Record<ContentLanguage, string> = {
  en: 'You are an expert maritime guide. Turn the data on this destination into a fluent spoken summary of four to five sentences, as if you briefed a crew before arrival: where it lies, its ports of entry, the main formalities and one practical tip. Use nothing but the data. It will be read aloud, so be concise and natural. Answer with the summary only, without title or formatting.',
  fr: 'Tu es un guide maritime expert. À partir des données sur cette destination, fais un résumé oral fluide de quatre à cinq phrases, comme un briefing à l’équipage avant l’arrivée : situation, ports d’entrée, formalités principales et un conseil pratique. N’utilise que ces données. Il sera lu à voix haute : sois concis et naturel. Réponds par le résumé seul, sans titre ni mise en forme.',
};

/** Returns the best voice for a language, or null. Browsers load their voices asynchronously. */
function useVoice(language: ContentLanguage): SpeechSynthesisVoice | null {
  const [voices, setVoices] = useState<readonly SpeechSynthesisVoice[]>([]);
  useEffect(() => {
    if (!('speechSynthesis' in window)) return;
    const updateVoices = () => setVoices(speechSynthesis.getVoices());
    // Read at once as well as on the event: if the voices are already loaded, no event may follow.
    updateVoices();
    speechSynthesis.addEventListener('voiceschanged', updateVoices);
    return () => speechSynthesis.removeEventListener('voiceschanged', updateVoices);
  }, []);
  return pickSpeechVoice(voices, language);
}

/** The button that reads a summary of the country aloud. Hidden without a language model or a voice for the language. */
export function SpokenBriefing({ data }: { data: string }) {
  const t = useText();
  const language = useContentLanguage();
  const voice = useVoice(language);
  const [canWrite, setCanWrite] = useState(false);
  const [phase, setPhase] = useState<'idle' | 'writing' | 'speaking'>('idle');
  // A ref, as replacing the controller needs no new render and `stop` and the cleanup must find
  // the latest one.
  const currentRun = useRef<AbortController>(null);
  // The effect depends on this boolean instead of the voice itself. A change from one voice to
  // another would otherwise run the cleanup and cut off the speech.
  const hasVoice = voice !== null;
  useEffect(() => {
    if (!hasVoice) return;
    void isLlmReachable().then(setCanWrite);
    // Speech synthesis belongs to the window, not to this component, so it would go on talking
    // after the page is closed.
    return () => {
      currentRun.current?.abort();
      speechSynthesis.cancel();
    };
  }, [hasVoice]);
  if (!voice || !canWrite) return null;

  const stop = () => {
    // Aborting comes first, so that end or error events caused by `cancel` find the run aborted
    // and leave the phase alone.
    currentRun.current?.abort();
    speechSynthesis.cancel();
    setPhase('idle');
  };
  const speak = async () => {
    const run = new AbortController();
    currentRun.current = run;
    setPhase('writing');
    let text = '';
    const request = {
      systemPrompt: PROMPTS[language],
      messages: [{ role: 'user', content: data }] as const,
      temperature: 0.5,
      maxTokens: 400,
      signal: run.signal,
    };
    // The callback gets the whole text so far, hence the assignment instead of appending. A
    // failure becomes `false`, and a partly written text is then not spoken.
    const isWritten = await writeText(request, (textSoFar) => {
      text = textSoFar;
    }).catch(() => false);
    // After a stop the phase is already idle, or a newer run has set it, so this run must neither
    // change it nor speak.
    if (run.signal.aborted) return;
    const chunks = isWritten ? splitSpeechChunks(text) : [];
    // Without chunks no utterance would ever end, so the button has to return to idle here.
    setPhase(chunks.length > 0 ? 'speaking' : 'idle');
    for (const [i, chunk] of chunks.entries()) {
      const utterance = new SpeechSynthesisUtterance(chunk);
      utterance.voice = voice;
      utterance.lang = voice.lang;
      // The chunks are queued together and spoken in turn, so the end of the last one ends the
      // reading. An error counts as an end too; otherwise the button would stay on stop.
      if (i === chunks.length - 1)
        utterance.onend = utterance.onerror = () => !run.signal.aborted && setPhase('idle');
      speechSynthesis.speak(utterance);
    }
  };
  return (
    <IconButton
      icon={phase === 'idle' ? Volume2 : Square}
      label={t(texts[phase])}
      size={36}
      onClick={phase === 'idle' ? speak : stop}
    />
  );
}
