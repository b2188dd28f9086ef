/** What the views ask about a reason that speaks against a GO. */
interface ReasonFacts {
  /**
   * - `noPassage`: none was found, so the verdict is WAIT, or none is left
   * - `badWeather`: known bad weather
   * - `danger`: found by `dangersIn`, because neither the speed of the wind nor the height of the waves shows it
   * - `cyclone`: from the advisories
   * - `doubt`: something is unknown, old or uncertain, or the boat waits at sea
   * - `way`: nothing about the weather, but about the way itself: its length, or what it crosses
   */
  kind: 'noPassage' | 'badWeather' | 'danger' | 'cyclone' | 'doubt' | 'way';
  /**
   * How the weather watch tells it: by an alert of its `own`, or by those for the sailor's limits, dangerous seas and falls of the
   * pressure, which `others` raise. Null if it is no reason for an alert.
   */
  alert: 'own' | 'others' | null;
  /**
   * Group in the ranking of compared departures, for which the highest counts: 1 if the score is still right, more if the score looks too
   * good. From 6 on no departure may be called the best.
   */
  tier: 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8;
}

/** Known danger and bad weather always have an alert, and never make the best departure. */
type Reason = ReasonFacts &
  (
    | { kind: 'badWeather' | 'danger'; alert: 'own' | 'others'; tier: 6 | 7 }
    | { kind: 'noPassage' | 'cyclone' | 'doubt' | 'way' }
  );

/**
 * Why the verdict on a departure isn't GO, or why it has no figures. Of several reasons the first one here is the main one. Each has its
 * text in `departures`, under the same name.
 */
export const REASONS = {
  failed: { kind: 'noPassage', alert: null, tier: 8 },
  noWeather: { kind: 'noPassage', alert: null, tier: 8 },
  noStart: { kind: 'noPassage', alert: null, tier: 8 },
  partial: { kind: 'noPassage', alert: null, tier: 8 },
  arrived: { kind: 'noPassage', alert: null, tier: 8 },
  changed: { kind: 'doubt', alert: null, tier: 1 },
  rough: { kind: 'badWeather', alert: 'others', tier: 6 },
  climateRough: { kind: 'badWeather', alert: 'others', tier: 6 },
  deepLow: { kind: 'badWeather', alert: 'others', tier: 6 },
  galeMeasured: { kind: 'badWeather', alert: 'own', tier: 6 },
  fallMeasured: { kind: 'badWeather', alert: 'own', tier: 6 },
  cyclone: { kind: 'cyclone', alert: 'own', tier: 7 },
  cycloneLater: { kind: 'cyclone', alert: 'own', tier: 2 },
  noAdvisories: { kind: 'cyclone', alert: 'own', tier: 2 },
  cyclonesUnchecked: { kind: 'cyclone', alert: null, tier: 2 },
  strongCurrent: { kind: 'danger', alert: 'own', tier: 7 },
  galeBehind: { kind: 'danger', alert: 'own', tier: 7 },
  galeAhead: { kind: 'danger', alert: 'own', tier: 7 },
  race: { kind: 'danger', alert: 'own', tier: 7 },
  breakingBar: { kind: 'danger', alert: 'own', tier: 7 },
  breakingSea: { kind: 'danger', alert: 'others', tier: 7 },
  pressureFall: { kind: 'danger', alert: 'others', tier: 7 },
  crossSea: { kind: 'danger', alert: 'others', tier: 7 },
  opposingWind: { kind: 'danger', alert: 'own', tier: 7 },
  periodUnknown: { kind: 'danger', alert: 'own', tier: 7 },
  waits: { kind: 'doubt', alert: null, tier: 3 },
  openGale: { kind: 'doubt', alert: null, tier: 5 },
  unsure: { kind: 'doubt', alert: null, tier: 5 },
  climateOnly: { kind: 'doubt', alert: null, tier: 1 },
  roughAfter: { kind: 'badWeather', alert: 'own', tier: 7 },
  oldWeather: { kind: 'doubt', alert: null, tier: 1 },
  weatherEnds: { kind: 'way', alert: null, tier: 4 },
  windUnknown: { kind: 'doubt', alert: null, tier: 1 },
  seaUnknown: { kind: 'doubt', alert: null, tier: 2 },
  gustUnknown: { kind: 'doubt', alert: null, tier: 1 },
  pressureUnknown: { kind: 'doubt', alert: null, tier: 1 },
  streamUnknown: { kind: 'doubt', alert: null, tier: 2 },
  streamsMissing: { kind: 'doubt', alert: null, tier: 2 },
  zone: { kind: 'way', alert: null, tier: 1 },
  closedLegs: { kind: 'way', alert: null, tier: 1 },
  legsUnchecked: { kind: 'way', alert: null, tier: 1 },
  noFix: { kind: 'doubt', alert: null, tier: 1 },
  fixedBridge: { kind: 'way', alert: null, tier: 1 },
} as const satisfies Record<string, Reason>;

export type WindowReason = keyof typeof REASONS;
export type ReasonsOfKind<Kind extends ReasonFacts['kind']> = {
  [reason in WindowReason]: (typeof REASONS)[reason]['kind'] extends Kind ? reason : never;
}[WindowReason];
export type RouteDanger = ReasonsOfKind<'danger'>;
/** The reasons of departures that have a passage. */
export type ReasonOfPassage = Exclude<WindowReason, ReasonsOfKind<'noPassage'>>;

type Findings = { readonly [reason in WindowReason]?: unknown } | null | undefined;

/** The reasons that apply by any of these findings, the main one first. */
export const reasonsIn = (...findings: readonly Findings[]): WindowReason[] =>
  (Object.keys(REASONS) as WindowReason[]).filter((reason) => findings.some((found) => found?.[reason]));

/** What is known of a reason, also where the compiler can't know which one it is. */
export const factsOf = (reason: WindowReason): ReasonFacts => REASONS[reason];

/** Tests whether a reason is of one of these kinds. */
export const isOfKind =
  (...kinds: readonly ReasonFacts['kind'][]) =>
  (reason: WindowReason): boolean =>
    kinds.includes(REASONS[reason].kind);
