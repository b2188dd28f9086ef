import * as v from 'valibot';
import { type Figure, isPossiblePlace, possible } from '../../../common/possible';
import { hearAisIdentity, hearAisMovement } from './useAisVessels';

/** The value itself, or null where it stands for "not available". */
const known = (figure: Figure) =>
  v.pipe(
    v.nullish(v.number(), null),
    v.transform((value) => possible(figure, value)),
  );
const text = v.optional(v.string(), '');

const Position = v.object({
  Latitude: v.number(),
  Longitude: v.number(),
  Cog: known('shipCourseDeg'),
  Sog: known('shipKn'),
  TrueHeading: known('shipCourseDeg'),
  NavigationalStatus: v.optional(v.number()),
  Name: text,
  Type: v.optional(v.number(), 0),
});
const Static = v.object({
  Name: text,
  Type: v.optional(v.number(), 0),
  ReportB: v.optional(v.object({ ShipType: v.optional(v.number(), 0) })),
});

/** What the stream is asked for. Most yachts send the messages of class B. */
const POSITIONS = ['PositionReport', 'StandardClassBPositionReport', 'ExtendedClassBPositionReport'];
export const AIS_MESSAGE_TYPES = [...POSITIONS, 'ShipStaticData', 'StaticDataReport'];

const Message = v.object({
  MessageType: v.picklist(AIS_MESSAGE_TYPES),
  MetaData: v.object({ MMSI: v.pipe(v.number(), v.minValue(1)), ShipName: text }),
  Message: v.record(v.string(), v.unknown()),
});

/** What it is doing, in the words of the boat's own server. */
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

/** Takes a message of the public stream. What is none of a ship is left out. */
export function handleAisMessage(message: unknown): void {
  const { success, output } = v.safeParse(Message, message, { abortEarly: true });
  if (!success) return;
  const { MessageType: type, MetaData, Message: bodies } = output;
  const mmsi = MetaData.MMSI;
  const named = (name: string, vesselType = 0) => {
    const known = name.replace(/@.*$/, '').trim() || MetaData.ShipName.trim();
    hearAisIdentity(mmsi, { ...(known && { name: known }), ...(vesselType && { vesselType }) });
  };
  if (!POSITIONS.includes(type)) {
    const told = v.safeParse(Static, bodies[type]);
    if (told.success) named(told.output.Name, told.output.Type || told.output.ReportB?.ShipType);
    return;
  }
  const told = v.safeParse(Position, bodies[type]);
  if (!told.success) return;
  const { Latitude: lat, Longitude: lng, Cog: cog, Sog: sog, TrueHeading: heading } = told.output;
  if (!isPossiblePlace({ lat, lng })) return;
  named(told.output.Name, told.output.Type);
  const state = STATES[told.output.NavigationalStatus ?? -1];
  if (state) hearAisIdentity(mmsi, { state });
  hearAisMovement(mmsi, { lat, lng, cog, sog, heading, timestamp: Date.now() });
}
