import * as v from 'valibot';
import { defineTexts } from '../../core/i18n/texts';

/** The subjects of NAVTEX messages by the letter in their header. */
export const NAVTEX_SUBJECT_CODES = defineTexts({
  A: ['Navigational warnings', 'Avis aux navigateurs'],
  B: ['Meteorological warnings', 'Avis météorologiques'],
  C: ['Ice reports', 'Rapports de glaces'],
  D: ['Search and rescue / Piracy', 'Recherche et sauvetage / Piraterie'],
  E: ['Weather forecasts', 'Prévisions météo'],
  F: ['Pilot service messages', 'Messages de pilotage'],
  G: ['AIS messages', 'Messages AIS'],
  H: ['LORAN messages', 'Messages LORAN'],
  I: ['Not in use', 'Non utilisé'],
  J: ['GNSS / SATNAV messages', 'Messages GNSS / SATNAV'],
  K: ['Electronic navaid messages', 'Messages aides à la navigation'],
  L: ['Additional navigational warnings', 'Avis complémentaires aux navigateurs'],
  Z: ['No messages on hand', 'Pas de messages en attente'],
});

export const NavtexHeader = v.object({
  /** The letters of the station and the subject, and the message's two-digit number. */
  stationId: v.string(),
  category: v.string(),
  messageNumber: v.string(),
});
export type NavtexHeader = v.InferOutput<typeof NavtexHeader>;

/** Reads the header: "ZCZC AB12". Null without one, or if its subject doesn't exist. */
export function parseNavtexHeader(text: string): NavtexHeader | null {
  const [, stationId = '', category = '', messageNumber = ''] =
    /ZCZC\s*([A-Z])\s?([A-Z])\s?(\d\d)/.exec(text.toUpperCase()) ?? [];
  return category in NAVTEX_SUBJECT_CODES ? { stationId, category, messageNumber } : null;
}

/** Whether a message is about weather or ice. Without a header its words decide. */
export function isWeather(text: string): boolean {
  const header = parseNavtexHeader(text);
  return header ? /[BCE]/.test(header.category) : /\b(?:GALES?|WND|FCST|FORECAST|SYNOPSIS)\b/i.test(text);
}
