import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';

/**
 * Fictitious ships. Fields that begin with a capital letter are named as in the service's messages. The yacht reports no course,
 * speed and heading: 360, 102.3 and 511 mean "unknown".
 */
const SHIPS = [
  {
    MMSI: 211999001,
    name: 'STAND-IN TRADER',
    type: 70,
    lat: 43.2,
    lng: 5.25,
    Cog: 180,
    Sog: 9,
    TrueHeading: 181,
  },
  {
    MMSI: 227999002,
    name: 'STAND-IN YACHT',
    type: 36,
    lat: 43.1,
    lng: 5.2,
    Cog: 360,
    Sog: 102.3,
    TrueHeading: 511,
  },
];

export interface ShipSubscription {
  APIKey: string;
  BoundingBoxes: [[south: number, west: number], [north: number, east: number]][];
}

const REPORT_MS = 500;

/** A stand-in for the AIS stream. Like the real service it refuses connections from web pages. The key "wrong" is invalid. */
export function streamShips(server: Server, subscriptions: ShipSubscription[]): void {
  const webSockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, connection, head) => {
    const isOurs = request.url?.startsWith('/aisStream/') && !request.headers.origin;
    if (!isOurs) {
      connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
      return;
    }
    webSockets.handleUpgrade(request, connection, head, (socket) => {
      let subscription: ShipSubscription | null = null;
      const send = (message: object) => socket.send(Buffer.from(JSON.stringify(message)));
      const timer = setInterval(() => {
        for (const ship of SHIPS)
          if (subscription && isIn(subscription, ship)) for (const report of reportsOf(ship)) send(report);
      }, REPORT_MS);
      socket.on('close', () => clearInterval(timer));
      socket.on('message', (frame) => {
        subscription = JSON.parse(String(frame)) as ShipSubscription;
        subscriptions.push(subscription);
        if (subscription.APIKey !== 'wrong') return;
        send({ error: 'Api Key Is Not Valid' });
        socket.close();
      });
    });
  });
}

const isIn = ({ BoundingBoxes }: ShipSubscription, { lat, lng }: (typeof SHIPS)[number]) =>
  BoundingBoxes.some(
    ([[south, west], [north, east]]) => lat >= south && lat <= north && lng >= west && lng <= east,
  );

function reportsOf({ MMSI, name, type, lat, lng, ...movement }: (typeof SHIPS)[number]) {
  const MetaData = { MMSI, ShipName: name.padEnd(20), latitude: lat, longitude: lng };
  const position = { UserID: MMSI, Latitude: lat, Longitude: lng, ...movement };
  const isYacht = type === 36;
  const positionType = isYacht ? 'StandardClassBPositionReport' : 'PositionReport';
  const staticType = isYacht ? 'StaticDataReport' : 'ShipStaticData';
  const described = isYacht ? { ReportB: { Valid: true, ShipType: type } } : { Type: type, Name: name };
  return [
    { MessageType: positionType, MetaData, Message: { [positionType]: position } },
    { MessageType: staticType, MetaData, Message: { [staticType]: described } },
  ];
}
