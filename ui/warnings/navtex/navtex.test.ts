import { beforeEach, expect, test, vi } from 'vitest';
import { stubStorage } from '../../core/store/storageForTests';
import { cleanOcrNavtexText } from './cleanOcrNavtexText';
import { decodeNavtexMessage, detectNavtexZones, mergedRepeat, navtexMessagesIn } from './navtexMessage';
import { stationLabel } from './navtexStations';
import { takeMessages } from './receivedText';
import { translateNavtexText } from './translateNavtex';

// Names of ships and places stay in capitals, and so does every word that might be one.
test.each([
  ['LIGHT IS UNLIT', 'light is unlit', 'feu est éteint'],
  ['WARNING NR. 9', 'warning number 9', 'avis numéro 9'],
  [
    'GALE WITHIN THE NEXT 18 HRS, WRECK WITHIN 5 MILES',
    'gale within the next 18 hours, wreck within 5 miles',
    'coup de vent d’ici 18 heures, épave dans un rayon de 5 milles',
  ],
  ['STORM WITHIN 6 TO 12 HOURS', 'storm within 6 to 12 hours', 'tempête d’ici 6 à 12 heures'],
  [
    'WINDS MAY REACH GALE FORCE IF LOW DEEPENS',
    'winds may reach gale force if low deepens',
    'vents peuvent atteindre le coup de vent si dépression se creuse',
  ],
  ['BASSE VIEILLE BUOY OFF STATION', 'BASSE VIEILLE buoy off station', 'bouée BASSE VIEILLE hors position'],
  ['WND E 35 KT G 50 KT', 'wind East 35 knots gusting to 50 knots', 'vent Est 35 nœuds rafales 50 nœuds'],
  [
    'WND VEER N, BACK SW',
    'wind veering North, backing Southwest',
    'vent tournant à droite Nord, tournant à gauche Sud-Ouest',
  ],
  [
    'UNLIT FROM 010800 TO 011600 UTC MAY 27',
    'unlit from 1st 08:00 to 1st 16:00 UTC May 2027',
    'éteint du 1er à 08h00 au 1er mai 2027 à 16h00 UTC',
  ],
  [
    'FIRING ON 251400 AND 261400 UTC MAR',
    'firing on 25th 14:00 and 26th 14:00 UTC March',
    'tirs le 25 à 14h00 et le 26 mars à 14h00 UTC',
  ],
  ['UNTIL FURTHER\nNOTICE. SHIPS', 'until further notice.\nships', 'jusqu’à nouvel ordre.\nnavires'],
  [
    'DANGEROUS WRECK REPORTED 48-30N 005-00W',
    'dangerous wreck reported 48-30N 005-00W',
    'épave dangereuse signalée 48-30N 005-00W',
  ],
  [
    'SLIGHT LATER MODERATE. GOOD, MODERATE',
    'slight later moderate. good, moderate',
    'peu agitée plus tard agitée. bonne, moyenne',
  ],
  [
    'N/W 811/26. M/V ATLANTIC LADY AGROUND IN CHANNEL',
    'N/W 811/26. M/V ATLANTIC LADY aground in channel',
    'N/W 811/26. M/V ATLANTIC LADY échoué dans le chenal',
  ],
  [
    'LIGHT RANGE REDUCED TO 9M. WRECK 2 M EAST OF BUOY, 200 M NORTH OF PIER',
    'light range reduced to 9 nautical miles. wreck 2 M east of buoy, 200 metres north of pier',
    'feu portée réduite à 9 milles nautiques. épave 2 M à l’est de la bouée, 200 mètres au nord de la jetée',
  ],
  [
    'ROUGH, MODERATE TO POOR IN SHOWERS. HIGH TIDES',
    'rough, moderate to poor in showers. high tides',
    'forte, moyenne à mauvaise dans les averses. pleines mers',
  ],
  [
    'LEAVE BUOY "A" TO PORT. PROCEED TO PORT',
    'leave buoy "A" to port. proceed to port',
    'laisser bouée "A" à bâbord. faire route au port',
  ],
  [
    'WINDS LIGHT, NO LONGER GALE FORCE. ICEBERG 30 M HIGH',
    'winds light, no longer gale force. iceberg 30 metres high',
    'vents faibles, ne plus coup de vent. iceberg 30 mètres de haut',
  ],
  [
    'ISLAND LIGHT STADLANDET UNLIT. 4 PERSONS MISSING',
    'island light STADLANDET unlit. 4 persons missing',
    'feu de l’île STADLANDET éteint. 4 personnes disparues',
  ],
  [
    'A 24 FT VESSEL AND TWO NEW YELLOW BUOYS DAMAGED',
    'a 24 feet vessel and two new yellow buoys damaged',
    'un navire de 24 pieds et deux nouvelles bouées jaunes endommagés',
  ],
  [
    'SAFETY ZONE 500 METRES. 12 MISSING CONTAINERS. BUOY 12 UNLIT VESSELS ADVISED',
    'safety zone 500 metres. 12 missing containers. buoy 12 unlit vessels advised',
    'zone de sécurité 500 mètres. 12 conteneurs disparus. bouée 12 éteinte navires avisés',
  ],
  [
    'TWO GREEN\nBUOYS ADRIFT. LIGHT 12 UNLIT\nVESSELS ADVISED',
    'two green\nbuoys adrift. light 12 unlit\nvessels advised',
    'deux bouées vertes\nà la dérive. feu 12 éteint\nnavires avisés',
  ],
  [
    'NO DANGEROUS WRECKS REPORTED. BUOY IS NOT UNLIT. WARNINGS 12 AND 14 CANCELLED',
    'no dangerous wrecks reported. buoy is not unlit. warnings 12 and 14 cancelled',
    'pas d’épaves dangereuses signalées. bouée n’est pas éteinte. avis 12 et 14 annulés',
  ],
  [
    'WRECK MAY 12 REPORTED. YACHT SEA BREEZE OVERDUE. WRECK MAY BE DANGEROUS',
    'wreck MAY 12 reported. yacht SEA BREEZE overdue. wreck may be dangerous',
    'épave MAY 12 signalée. voilier SEA BREEZE en retard. épave peut être dangereuse',
  ],
  [
    'TWO SKIFFS CHASE TANKER. CREW BOARDS BUOY WHEREAS TORY ISLAND CLOSED',
    'two skiffs CHASE tanker. crew BOARDS buoy WHEREAS TORY island closed',
    'deux skiffs CHASE pétrolier. équipage BOARDS bouée WHEREAS île TORY fermée',
  ],
  ['OFF SPLIT, 321260 UTC', 'off SPLIT, 321260 UTC', 'au large de SPLIT, 321260 UTC'], // no month has a day 32
  // A message in French isn't translated.
  [
    "VENT D'EST SUR LA MANCHE, NE PAS SORTIR LE SOIR",
    "VENT D'EST SUR LA MANCHE, NE PAS SORTIR LE SOIR",
    "VENT D'EST SUR LA MANCHE, NE PAS SORTIR LE SOIR",
  ],
])('translation of "%s"', (text, english, french) => {
  expect([translateNavtexText(text, 'en'), translateNavtexText(text, 'fr')]).toEqual([english, french]);
});

const reception = { origin: 'typed', now: 0 } as const;
const valencia = { lat: 39.4, lng: 0.2 };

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
  expect([stationLabel('Niton', 'en'), stationLabel('Niton (United Kingdom)', 'fr')]).toEqual([
    'Niton (United Kingdom)',
    'Niton (Royaume-Uni)',
  ]);
});

test('a text is split into its messages, also where the beginning or end of one was lost', () => {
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
  const sent = 'ZCZC AB12\nGALE\nNNNN\nZCZC KA31\nWRECK\nZCZC KA32\nMINE\nNNNN\n';
  const received: string[] = [];
  let buffer = '';
  for (const sign of sent) {
    const { messages, incompleteText } = takeMessages(buffer + sign);
    received.push(...messages);
    buffer = incompleteText;
  }
  expect(received).toEqual(['ZCZC AB12\nGALE\nNNNN', 'ZCZC KA31\nWRECK', 'ZCZC KA32\nMINE\nNNNN']);
  expect(takeMessages('X'.repeat(30_000)).incompleteText).toBe('');
});

test('characters missing in a message are taken from its repetition; a text with another time isn’t a repetition', () => {
  expect(mergedRepeat('GALE 8 AT 14*0', 'GA*E 8 AT 1400')).toBe('GALE 8 AT 1400');
  expect(mergedRepeat('GALE 8 AT 1400', 'GALE 8 AT 1800')).toBeNull();
});

test('the forecast area "North Biscay" isn’t also found as "Biscay"', () => {
  expect(detectNavtexZones('GERMAN BIGHT, DOVER AND NORTH BISCAY').map(({ id }) => id)).toEqual([
    'german-bight',
    'nord-gascogne',
    'dover',
  ]);
});

test('OCR errors in letters are corrected, but digits are never changed', () => {
  const read = 'ZCZC PAG9\n25 14 00 UTC MAR\nBUOY 6G 8 AT 14:75, O5 NM\nNNNN X';
  expect(cleanOcrNavtexText(read)).toBe('ZCZC PA09\n251400 UTC MAR\nBUOY 6G 8 AT 14:75, 05 NM\nNNNN');
});

beforeEach(() => {
  stubStorage();
  vi.resetModules();
});

test('a repeated message moves to the top of the history, which keeps the last fifty', async () => {
  const { recordNavtexText, useNavtex } = await import('./useNavtex');
  const message = (number: number) => `ZCZC AB${String(number).padStart(2, '0')}\nGALE ${number}\nNNNN`;
  recordNavtexText(message(1) + message(2), 'received');
  recordNavtexText(message(1), 'received');
  const numbers = () => useNavtex.getState().history.map(({ header }) => header?.messageNumber);
  expect(numbers()).toEqual(['01', '02']);
  for (let number = 3; number < 52; number++) recordNavtexText(message(number), 'received');
  expect([numbers().length, numbers().at(-1)]).toEqual([50, '01']); // 02 has become the oldest, and is dropped
});
