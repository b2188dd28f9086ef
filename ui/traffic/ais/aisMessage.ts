import * as v from 'valibot';
import { type Figure, isPossiblePlace, possible } from '../../../common/possible';
import { updateAisIdentity, updateAisMovement } from './useAisVessels';

/** A number, or null where it is AIS's code for "not available". */
const figureOrNull = (figure: Figure) =>
  v.pipe(
    v.nullish(v.number(), null),
    v.transform((value) => possible(figure, value)),
  );
const text = v.optional(v.string(), '');

const PositionReport = v.object({
  Latitude: v.number(),
  Longitude: v.number(),
  Cog: figureOrNull('shipCourseDeg'),
  Sog: figureOrNull('shipKn'),
  TrueHeading: figureOrNull('shipCourseDeg'),
  NavigationalStatus: v.optional(v.number()),
  Name: text,
  Type: v.optional(v.number(), 0),
});
const StaticReport = v.object({
  Name: text,
  Type: v.optional(v.number(), 0),
  ReportB: v.optional(v.object({ ShipType: v.optional(v.number(), 0) })),
});

/** Types of messages with a position. Big ships send class A reports, most yachts class B. */
const POSITION_TYPES = ['PositionReport', 'StandardClassBPositionReport', 'ExtendedClassBPositionReport'];
/** The types of messages to subscribe to. */
export const AIS_MESSAGE_TYPES = [...POSITION_TYPES, 'ShipStaticData', 'StaticDataReport'];

const Message = v.object({
  MessageType: v.picklist(AIS_MESSAGE_TYPES),
  MetaData: v.object({ MMSI: v.pipe(v.number(), v.minValue(1)), ShipName: text }),
  Message: v.record(v.string(), v.unknown()),
});

/** Navigational status codes of AIS, with Signal K's names for them. */
const STATES: Readonly<Record<number, string>> = {
  0: 'motoring',
  1: 'anchored',
  2: 'not under command',
  3: 'restricted manouverability',
  4: 'constrained by draft',
  5: 'moored',
  6: 'aground',
  7: 'fishing',
  8: 'sailing',
  14: 'ais-sart',
  15: 'default',
};

/** Updates a ship from a message of the public AIS stream on the internet. Other messages are ignored. */
export function handleAisMessage(message: unknown): void {
  const { success, output } = v.safeParse(Message, message, { abortEarly: true });
  if (!success) return;
  const { MessageType: type, MetaData, Message: bodies } = output;
  const mmsi = MetaData.MMSI;
  const updateIdentity = (paddedName: string, vesselType = 0) => {
    const name = paddedName.replace(/@.*/s, '').trim() || MetaData.ShipName.trim();
    updateAisIdentity(mmsi, { ...(name && { name }), ...(vesselType && { vesselType }) });
  };
  if (!POSITION_TYPES.includes(type)) {
    const report = v.safeParse(StaticReport, bodies[type]);
    if (report.success)
      updateIdentity(report.output.Name, report.output.Type || report.output.ReportB?.ShipType);
    return;
  }
  const report = v.safeParse(PositionReport, bodies[type]);
  if (!report.success) return;
  const { Latitude: lat, Longitude: lng, Cog: cog, Sog: sog, TrueHeading: heading } = report.output;
  if (!isPossiblePlace({ lat, lng })) return;
  updateIdentity(report.output.Name, report.output.Type);
  const state = STATES[report.output.NavigationalStatus ?? -1];
  if (state) updateAisIdentity(mmsi, { state });
  updateAisMovement(mmsi, { lat, lng, cog, sog, heading, timestamp: Date.now() }, true);
}
