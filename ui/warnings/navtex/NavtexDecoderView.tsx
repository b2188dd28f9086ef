/*
 * Draws the decoder's panel: the input on top, then the history when it is open, then the decoded
 * messages. Text and messages live in the useNavtex store, photo and receiver states in stores of
 * their own, so the handlers here only start actions and the result arrives through a new render.
 * Typing goes through setText, and the decode button turns the text into messages. Each message
 * keeps its raw text, from which translation, positions, areas and zones are worked out anew when
 * it is rendered.
 */
import { Button, Textarea } from '@mantine/core';
import { Camera, ChevronDown, ChevronUp, Copy, MapPin, Radio, Usb } from 'lucide-react';
import { type ClipboardEvent, memo, type ReactNode, useRef, useState } from 'react';
import { localTime } from '../../core/i18n/clock';
import { formatLatLng } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Row, RowButton } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { Empty, Waiting } from '../../core/kit/phases';
import { Chip, Notice, StateMark } from '../../core/kit/signals';
import { useCopy } from '../../core/kit/useCopy';
import { showPlace, showWay } from '../../core/session/useFlyTo';
import { isSerialAvailable } from '../../safety/distress/serialPorts';
import { navtex } from '../navtexTexts';
import { boxesInText } from '../positionsInText';
import styles from '../warnings.module.css';
import { detectNavtexZones, extractNavtexPositions, type NavtexMessage, subjectOf } from './navtexMessage';
import { stationLabel } from './navtexStations';
import { connectNavtexReceiver, disconnectNavtexReceiver, useReceiver } from './receiver';
import { isEnglish, translateNavtexText } from './translateNavtex';
import {
  clearNavtexHistory,
  decode,
  NAVTEX_SAMPLE_MESSAGE,
  setText,
  showMessage,
  useNavtex,
} from './useNavtex';
import { readNavtexImage, usePicture } from './usePicture';

/** The NAVTEX decoder: takes messages from the keyboard, a photo or a receiver, and shows them in plain language. */
export function NavtexDecoderView() {
  // The store is read whole, so each keystroke renders this view and its children again, except
  // for children that are memoised and get the same message object.
  const t = useText();
  const { text, shownMessages, history } = useNavtex();
  // Kept in the component, not in the store, so the list is closed again after the view has been
  // unmounted. While it is open, the hint for an empty decoder is held back.
  const [isHistoryOpen, setIsHistoryOpen] = useState(false);
  const Arrow = isHistoryOpen ? ChevronUp : ChevronDown;
  // Takes over a paste only if the clipboard holds an image. Text finds no image, returns early
  // and is inserted by the browser as usual.
  const paste = (event: ClipboardEvent) => {
    const images = Array.from(event.clipboardData.items).filter(({ type }) => type.startsWith('image/'));
    // getAsFile can return null, so the first item that yields a real file is used. With several
    // images the others are ignored.
    const image = images.map((item) => item.getAsFile()).find((file) => file !== null);
    if (!image) return;
    // This must come after the check above: called earlier, it would stop text from being pasted
    // too.
    event.preventDefault();
    // Not awaited, because progress, preview and problems are read from usePicture in Sources.
    void readNavtexImage(image);
  };
  return (
    <div className={styles.stack}>
      <Sources />
      <Textarea
        label={t(navtex.pasteMessage)}
        placeholder={t(navtex.placeholder)}
        spellCheck={false}
        autosize
        minRows={4}
        maxRows={6}
        styles={{ input: { fontFamily: 'var(--mantine-font-family-monospace)' } }}
        value={text}
        onChange={({ currentTarget }) => setText(currentTarget.value)}
        onPaste={paste}
      />
      <div className={styles.chips}>
        <Button variant="filled" disabled={text.trim() === ''} onClick={decode}>
          {t(navtex.decode)}
        </Button>
        <span style={{ flex: 1 }} />
        <Button
          aria-expanded={isHistoryOpen}
          rightSection={<Arrow size={14} aria-hidden />}
          onClick={() => setIsHistoryOpen(!isHistoryOpen)}
        >
          {t(navtex.history)} ({history.length})
        </Button>
      </div>
      {isHistoryOpen && <History onChoose={() => setIsHistoryOpen(false)} />}
      {shownMessages.map((message) => (
        <Message key={message.id} message={message} />
      ))}
      {shownMessages.length === 0 && !isHistoryOpen && <Empty icon={Radio}>{t(navtex.emptyState)}</Empty>}
    </div>
  );
}

/** Buttons for a photo, a sample message and the receiver, with the state of photo and receiver. */
function Sources() {
  // Photo and receiver are independent of each other, so both of their problems can be on show at
  // once. The problem list has two fixed places, receiver first, which is why the index can serve
  // as key.
  const t = useText();
  const receiver = useReceiver();
  const picture = usePicture();
  // The file input is hidden, and the OCR button opens its file dialog by clicking it through this
  // ref.
  const file = useRef<HTMLInputElement>(null);
  // False while connecting as well: the button then shows its loading state, and only a completed
  // connection turns it green and makes it disconnect.
  const isOn = receiver.phase === 'on';
  return (
    <>
      <div className={styles.chips}>
        <Button
          size="xs"
          leftSection={<Camera size={16} aria-hidden />}
          title={t(navtex.uploadImage)}
          loading={picture.isReading}
          onClick={() => file.current?.click()}
        >
          OCR
        </Button>
        <input
          ref={file}
          type="file"
          accept="image/*"
          capture="environment"
          hidden
          aria-label={t(navtex.uploadImage)}
          onChange={({ currentTarget }) => {
            // Takes one image at most. files can be null and the list can be empty, and in both
            // cases image is undefined and nothing is read.
            const [image] = currentTarget.files ?? [];
            if (image) void readNavtexImage(image);
            currentTarget.value = ''; // so that the same file can be chosen again
          }}
        />
        <Button size="xs" onClick={() => setText(NAVTEX_SAMPLE_MESSAGE)}>
          {t(navtex.sample)}
        </Button>
        {isSerialAvailable() && (
          <Button
            size="xs"
            leftSection={<Usb size={16} aria-hidden />}
            title={t(isOn ? navtex.serialDisconnect : navtex.serialConnect)}
            aria-pressed={isOn}
            color={isOn ? 'green' : undefined}
            variant={isOn ? 'light' : 'default'}
            loading={receiver.phase === 'connecting'}
            onClick={isOn ? disconnectNavtexReceiver : connectNavtexReceiver}
          >
            USB
          </Button>
        )}
      </div>
      {isOn && (
        <StateMark condition="connected">
          {receiver.received > 0 ? `${t(navtex.receiving)} (${receiver.received})` : t(navtex.connected)}
        </StateMark>
      )}
      {picture.isReading && <Waiting lines={1}>{t(navtex.ocrProcessing)}</Waiting>}
      {picture.preview && (
        <div className={styles.preview}>
          <img src={picture.preview} alt={t(navtex.uploadImage)} />
          {!picture.isReading && !picture.problem && t(navtex.ocrComplete)}
        </div>
      )}
      {[receiver.problem, picture.problem].map(
        (problem, i) =>
          problem && (
            <Notice key={i} signal="warn">
              {t(problem.text, problem.values)}
            </Notice>
          ),
      )}
    </>
  );
}

/**
 * Shared by the history and by the time chip of received messages. The year is left out.
 */
const WHEN = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' } as const;
/**
 * Counted after each run of blanks and line breaks has become one blank, so that the preview fills
 * a single line with text and not with the message's line breaks.
 */
const FIRST_CHARACTERS = 80;

/** The list of earlier messages. */
function History({ onChoose }: { onChoose: () => void }) {
  // All hooks run before the early return for an empty history. React needs the same hooks in each
  // render, and the list can become empty while it is open, through the clear button below.
  const t = useText();
  const language = useContentLanguage();
  const history = useNavtex((s) => s.history);
  if (history.length === 0) return <Empty>{t(navtex.noHistory)}</Empty>;
  return (
    <div>
      <div className={styles.history}>
        {history.map((message) => (
          <Row key={message.id}>
            <RowButton
              onClick={() => {
                // Choosing a message shows it and then closes the list through onChoose, so that
                // the message isn't left below a long history.
                showMessage(message);
                onChoose();
              }}
            >
              <span className={styles.lines}>
                <span className={styles.line}>
                  {[
                    localTime(message.decodedAt, WHEN, language),
                    message.stationName && stationLabel(message.stationName, language),
                    t(subjectOf(message)),
                  ]
                    .filter(Boolean)
                    .join(' · ')}
                </span>
                <span className={`${styles.line} ${kit.soft}`}>
                  {message.rawText.replace(/\s+/g, ' ').slice(0, FIRST_CHARACTERS)}...
                </span>
              </span>
            </RowButton>
          </Row>
        ))}
      </div>
      <Button size="xs" mt={8} onClick={clearNavtexHistory}>
        {t(navtex.clearHistory)}
      </Button>
    </div>
  );
}

/**
 * A decoded message with its translation, positions and forecast areas. Memoised, because typing would render it each
 * time.
 */
const Message = memo(({ message }: { message: NavtexMessage }) => {
  // A memoised component still renders when its own hooks change, so switching the language
  // translates a message that is already on show.
  const t = useText();
  const language = useContentLanguage();
  const { copied, copy } = useCopy();
  // header and stationName can be missing. Without a header the station and number chips are left
  // out; with a header but no known name, the station's letter is shown instead.
  const { rawText, header, stationName, stationArea, origin } = message;
  // If the translation equals the raw text, the section with the original is left out below, as it
  // would only repeat the same words.
  const translation = translateNavtexText(rawText, language);
  // Positions are single points and are shown with showPlace, while areas have corners and are
  // shown with showWay. They share one section and one count: two positions and one area give
  // "(3)".
  const positions = extractNavtexPositions(rawText);
  const areas = boxesInText(rawText);
  // Zones come from the same raw text but have a name and a point of their own, so they get a
  // separate section and aren't part of the count of coordinates.
  const zones = detectNavtexZones(rawText);
  return (
    <article className={styles.message}>
      <div className={styles.chips}>
        {header && (
          <Chip>
            {stationName
              ? stationLabel(stationName, language)
              : t(navtex.station, { letter: header.stationId })}
          </Chip>
        )}
        {stationArea && <Chip>NAVAREA {stationArea}</Chip>}
        <Chip>{t(subjectOf(message))}</Chip>
        {header && <Chip>#{header.messageNumber}</Chip>}
        {origin === 'received' && <Chip>{localTime(message.decodedAt, WHEN, language)}</Chip>}
        {origin === 'picture' && <Chip signal="warn">{t(navtex.checkFigures)}</Chip>}
      </div>
      <Section
        title={t(isEnglish(rawText) ? navtex.translation : navtex.asSent)}
        note={
          <Button
            size="compact-xs"
            leftSection={<Copy size={12} aria-hidden />}
            onClick={() => copy(translation)}
          >
            {t(copied ? navtex.copied : navtex.copy)}
          </Button>
        }
      >
        <pre className={styles.text}>{translation}</pre>
      </Section>
      {translation !== rawText && (
        <Section title={t(navtex.original)}>
          <pre className={styles.text}>{rawText}</pre>
        </Section>
      )}
      {positions.length + areas.length > 0 && (
        <Section title={`${t(navtex.coordinates)} (${positions.length + areas.length})`}>
          {positions.map(({ lat, lng, raw }) => (
            <Place key={raw} show={() => showPlace(lat, lng)}>
              {formatLatLng(lat, lng, 3)} <span className={kit.soft}>({raw.replace(/\s+/g, ' ')})</span>
            </Place>
          ))}
          {areas.map(({ raw, start, corners }) => (
            <Place key={start} show={() => showWay(corners)}>
              {raw.replace(/\s+/g, ' ')}
            </Place>
          ))}
        </Section>
      )}
      {zones.length > 0 && (
        <Section title={`${t(navtex.detectedZones)} (${zones.length})`}>
          {zones.map(({ id, name, lat, lng }) => (
            <Place key={id} show={() => showPlace(lat, lng)}>
              <MapPin size={14} aria-hidden /> {t(name)}
            </Place>
          ))}
        </Section>
      )}
    </article>
  );
});

/** A line with a button that shows its place on the chart. */
function Place({ show, children }: { show: () => void; children: ReactNode }) {
  // The caller passes the action ready made, so this line needn't know whether it stands for a
  // point, an area or a zone.
  const t = useText();
  return (
    <Row
      actions={
        <Button size="xs" onClick={show}>
          {t(navtex.flyTo)}
        </Button>
      }
    >
      {children}
    </Row>
  );
}
