/*
 * Gives passages, voyages and groups of voyages their readable names in the language of the text
 * function that is passed in. A passage's name is put together from its two areas, while
 * overviews, voyages and groups have theirs in tables keyed by id. The functions keep no state, so
 * `findPassages.ts` can call them once for each language to collect search names.
 */
import type { Text, TextLookup } from '../core/i18n/texts';
import { areaOf } from './areas';
import { catalogue } from './catalogueTexts';
import type { CruisingRoute, DavivuPlan } from './passages';

/** Names of the overviews, passages whose `areas` are null. All others are named after the areas where they begin and end. */
const OVERVIEWS: Readonly<Record<string, Text>> = {
  AN144: ['Southbound inside the US East Coast', 'Vers le sud à l’abri de la côte est des États-Unis'],
  IN23: ['Westbound across the North Indian Ocean', 'Vers l’ouest par le nord de l’océan Indien'],
  IN24: ['Northbound through the Red Sea', 'Vers le nord par la mer Rouge'],
  IS61: ['Eastbound across the Southern Indian Ocean', 'Vers l’est par le sud de l’océan Indien'],
  PN24: ['Westbound across the North Pacific', 'Vers l’ouest par le Pacifique Nord'],
};

/** Returns a passage's name: "Canary Islands to Lesser Antilles". */
export function routeName({ id, areas }: CruisingRoute, t: TextLookup): string {
  // Without areas there is nothing to put together, so the id must be in `OVERVIEWS`: `IN24` gives
  // "Northbound through the Red Sea". An id that is not in the table is itself passed on as the
  // text.
  if (!areas) return t(OVERVIEWS[id] ?? id);
  // The areas are translated first and then set into `fromTo`, which supplies the joining word,
  // "to" or "vers". Their order matters: the first is where the passage begins.
  const [from, to] = areas.map((area) => t(areaOf(area).text));
  return t(catalogue.fromTo, { from: from ?? '', to: to ?? '' });
}

/** Names of the voyages. A voyage is a chain of passages. The code calls it a "davivu". */
const VOYAGES: Readonly<Record<string, Text>> = {
  A10a: ['Portugal to Madeira', 'Du Portugal à Madère'],
  A10b: ['Three rounds of the North Atlantic', 'Trois tours de l’Atlantique Nord'],
  A15a: ['Ireland, the Azores and the Canaries', 'Irlande, Açores et Canaries'],
  A15b: ['English Channel to the Virgin Islands', 'De la Manche aux Îles Vierges'],
  A15c: ['Round the North Atlantic', 'Le tour de l’Atlantique Nord'],
  A15e: ['Scotland to Svalbard', 'De l’Écosse au Svalbard'],
  A16a: ['Gibraltar to the Virgin Islands', 'De Gibraltar aux Îles Vierges'],
  A16b: ['Gibraltar to Panama', 'De Gibraltar à Panama'],
  A16c: ['Gibraltar to the Balearics via America', 'De Gibraltar aux Baléares par l’Amérique'],
  A18a: ['US East Coast to the English Channel', 'De la côte est des États-Unis à la Manche'],
  A18b: ['US East Coast to the Caribbean via Europe', 'Des États-Unis aux Caraïbes par l’Europe'],
  A19b: ['Nova Scotia to the Lesser Antilles', 'De la Nouvelle-Écosse aux Petites Antilles'],
  A1b: ['Lesser Antilles to the English Channel', 'Des Petites Antilles à la Manche'],
  A1c: ['Lesser Antilles to Portugal', 'Des Petites Antilles au Portugal'],
  A1d: ['Lesser Antilles to Panama', 'Des Petites Antilles à Panama'],
  A1f: ['Lesser Antilles to the US East Coast', 'Des Petites Antilles aux États-Unis'],
  A20a: ['Iceland to Atlantic Canada', 'De l’Islande au Canada atlantique'],
  I1a: ['Thailand to Cape Town', 'De la Thaïlande au Cap'],
  P1a: ['Round the North Pacific', 'Le tour du Pacifique Nord'],
  P2a: ['Panama to New Zealand', 'De Panama à la Nouvelle-Zélande'],
  W1a: ['Round the world', 'Le tour du monde'],
};

/**
 * Looks up the full id with its letter, because `A1b` and `A1c` are different voyages. A voyage
 * that is not in the table appears under its id.
 */
export const voyageName = ({ id }: DavivuPlan, t: TextLookup): string => t(VOYAGES[id] ?? id);

/** Returns a voyage's group: "A15" for "A15b". Voyages of a group begin in the same region. */
export const groupOf = ({ id }: DavivuPlan): string => id.replace(/[a-z]+$/, '');

/**
 * Headings for groups of voyages. The keys are what `groupOf` returns, an id without its
 * lower-case ending: `A16c` becomes `A16`. The digits stay, so `A1` and `A16` remain separate
 * groups. A voyage that opens a new group needs an entry here besides its own in `VOYAGES`.
 */
const GROUPS: Readonly<Record<string, Text>> = {
  A1: ['From the Lesser Antilles', 'Depuis les Petites Antilles'],
  A10: ['From Portugal', 'Depuis le Portugal'],
  A15: ['From Northern Europe', 'Depuis l’Europe du Nord'],
  A16: ['From the Mediterranean', 'Depuis la Méditerranée'],
  A18: ['From the US East Coast', 'Depuis la côte est des États-Unis'],
  A19: ['From Atlantic Canada', 'Depuis le Canada atlantique'],
  A20: ['From Iceland', 'Depuis l’Islande'],
  I1: ['From South-East Asia', 'Depuis l’Asie du Sud-Est'],
  P1: ['From California', 'Depuis la Californie'],
  P2: ['From Panama', 'Depuis Panama'],
  W1: ['From the English Channel', 'Depuis la Manche'],
};

/**
 * `A15e` is reduced to `A15` and gives "From Northern Europe". Unlike the names above, a group
 * that is not in the table does not fall back to its id.
 */
export const groupName = (plan: DavivuPlan, t: TextLookup): string => t(GROUPS[groupOf(plan)] ?? '');
