/*
 * Checks how NAVTEX text is split into messages, decoded, merged with its repetitions and kept in
 * the history, and how zones are found and OCR errors corrected. Except for the history test, the
 * tests hand a text to functions and compare what they return. The history lives in a module with
 * state and storage, so that test imports its module only after the setup before it has run.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { cleanOcrNavtexText } from './cleanOcrNavtexText';
import { decodeNavtexMessage, detectNavtexZones, mergedRepeat, navtexMessagesIn } from './navtexMessage';
import { stationLabel } from './navtexStations';
import { takeMessages } from './receivedText';

/**
 * The boat is left out because each test adds its own. The time only goes into the message's id
 * and `decodedAt`, which no test here compares.
 */
const reception = { origin: 'typed', now: 0 } as const;
const valencia = { lat: 39.4, lng: 0.2 };

// Stations share letters, so a clue counts only if it leaves exactly one candidate. The name is
// tried first, then the NAVAREA, then the boat's position; otherwise the result is null.
test.each([
  {
    clue: 'by its NAVAREA',
    text: 'ZCZC AB12\nNAVAREA II\nSTRG WND WNG',
    boat: null,
    station: 'CROSS Corsen',
  },
  {
    clue: 'by its name',
    text: 'ZCZC XA01\nCABO DE LA NAO RADIO',
    boat: null,
    station: 'Cabo de la Nao',
  },
  {
    clue: 'by the boat’s position',
    text: 'ZCZC XA01\nWRECK',
    boat: valencia,
    station: 'Cabo de la Nao',
  },
  {
    clue: 'by its name joined with "radio"',
    text: 'ZCZC QA09\nSPLITRADIO\nWRECK',
    boat: null,
    station: 'Split',
  },
  {
    clue: 'by another spelling of its name',
    text: 'ZCZC HA07\nIRAKLEIO RADIO\nWRECK',
    boat: null,
    station: 'Iraklio',
  },
  {
    clue: 'not by a common word of its name',
    text: 'ZCZC FA12\nWRECK NEAR ROSE ISLAND',
    boat: null,
    station: null,
  },
  { clue: 'not by its letter alone', text: 'ZCZC XA01\nWRECK', boat: null, station: null },
  {
    clue: 'not by the position of a boat out of range',
    text: 'ZCZC XA01\nWRECK',
    boat: { lat: -40, lng: -20 },
    station: null,
  },
])('the station is identified $clue', ({ text, boat, station }) => {
  expect(decodeNavtexMessage(text, { ...reception, boat }).stationName).toBe(station);
});

test('a station’s country is in the window’s language, also in messages that were stored with it in English', () => {
  // The stored country is dropped: "Niton (United Kingdom)" is matched by its beginning "Niton (",
  // and the label is built anew.
  expect([stationLabel('Niton', 'en'), stationLabel('Niton (United Kingdom)', 'fr')]).toEqual([
    'Niton (United Kingdom)',
    'Niton (Royaume-Uni)',
  ]);
});

test('a text is split into its messages, also where the beginning or end of one was lost', () => {
  // `others` would catch noise taken for a message. The final ".." has no letters, while a piece
  // without "ZCZC" needs at least 12 when the text has several pieces.
  const [icebergs, gale, wreck, ...others] = navtexMessagesIn(
    'x\r\nICEBERGS SIGHTED NEAR 50N\r\nNNNN\r\nZCZC AB12\r\nGALE\r\nZCZC KA31\r\nWRECK\r\nNNNN\r\n..',
  );
  expect([icebergs, gale, wreck, others]).toEqual([
    'x\nICEBERGS SIGHTED NEAR 50N\nNNNN',
    'ZCZC AB12\nGALE',
    'ZCZC KA31\nWRECK\nNNNN',
    [],
  ]);
  expect(decodeNavtexMessage(wreck ?? '', { ...reception, boat: null }).header).toMatchObject({
    category: 'A',
  });
});

test('a header is also recognised in lower case and with blanks in it', () => {
  const [gale, wreck] = navtexMessagesIn('zczc ab12\ngale\nnnnn\nZCZC K A 31\nWRECK').map((text) =>
    decodeNavtexMessage(text, { ...reception, boat: null }),
  );
  expect([gale?.header, wreck?.header]).toEqual([
    { stationId: 'A', category: 'B', messageNumber: '12' },
    { stationId: 'K', category: 'A', messageNumber: '31' },
  ]);
});

test('text received character by character is split into complete messages', () => {
  // KA31 lacks its "NNNN", so only the "ZCZC" of KA32 can end it.
  const sent = 'ZCZC AB12\nGALE\nNNNN\nZCZC KA31\nWRECK\nZCZC KA32\nMINE\nNNNN\n';
  const received: string[] = [];
  let buffer = '';
  for (const sign of sent) {
    const { messages, incompleteText } = takeMessages(buffer + sign);
    received.push(...messages);
    // The unfinished rest must be passed on, or each call would see a single character.
    buffer = incompleteText;
  }
  expect(received).toEqual(['ZCZC AB12\nGALE\nNNNN', 'ZCZC KA31\nWRECK', 'ZCZC KA32\nMINE\nNNNN']);
  // Endless noise without any mark must not pile up in the buffer.
  expect(takeMessages('X'.repeat(30_000)).incompleteText).toBe('');
});

test('characters missing in a message are taken from its repetition; a text with another time isn’t a repetition', () => {
  expect(mergedRepeat('GALE 8 AT 14*0', 'GA*E 8 AT 1400')).toBe('GALE 8 AT 1400');
  // Both texts have the same length, but 4 and 8 differ and neither is a star.
  expect(mergedRepeat('GALE 8 AT 1400', 'GALE 8 AT 1800')).toBeNull();
});

test('the forecast areas in a text are found: "North Biscay" isn’t also Biscay, and a ship isn’t one', () => {
  const zonesIn = (text: string) => detectNavtexZones(text).map(({ id }) => id);
  // Zones come in the order of the search, longest name first, so Dover is last although it is
  // second in the text.
  expect(zonesIn('GERMAN BIGHT, DOVER AND NORTH BISCAY')).toEqual(['german-bight', 'nord-gascogne', 'dover']);
  expect(zonesIn('GALE WARNING FOR LION. M/V VIKING AGROUND')).toEqual(['lion']);
});

test('OCR errors in letters are corrected, but digits are never changed', () => {
  // "G" becomes 0 in the header's number but stays in "6G", and 14:75 stays although it is no
  // valid time.
  const read = 'ZCZC PAG9\n25 14 00 UTC MAR\nBUOY 6G 8 AT 14:75, O5 NM\nNNNN X';
  expect(cleanOcrNavtexText(read)).toBe('ZCZC PA09\n251400 UTC MAR\nBUOY 6G 8 AT 14:75, 05 NM\nNNNN');
});

beforeEach(() => {
  // Runs before every test in the file. Resetting the modules gives the next import an empty
  // history.
  stubStorage();
  vi.resetModules();
});

test('a repeated message moves to the top of the history, which keeps the last fifty', async () => {
  const { recordNavtexText, useNavtex } = await import('./useNavtex');
  // Padded because a header needs two digits.
  const message = (number: number) => `ZCZC AB${String(number).padStart(2, '0')}\nGALE ${number}\nNNNN`;
  recordNavtexText(message(1) + message(2), 'received');
  recordNavtexText(message(1), 'received');
  const numbers = () => useNavtex.getState().history.map(({ header }) => header?.messageNumber);
  expect(numbers()).toEqual(['01', '02']);
  // Adds 49 messages to the two there, one more than the limit.
  for (let number = 3; number < 52; number++) recordNavtexText(message(number), 'received');
  expect([numbers().length, numbers().at(-1)]).toEqual([50, '01']); // 02 has become the oldest, and is dropped
});
