import * as v from 'valibot';
import { boundedAnswer } from '../../../common/boundedAnswer';
import { FILE_RELAY_PATH } from '../../../common/fileRelay';
import { isPossiblePlace, possible } from '../../../common/possible';
import type { Box } from '../../../common/sphere';
import { TextError } from '../../core/i18n/textError';
import type { Text } from '../../core/i18n/texts';
import { desktopBridge } from '../../core/net/desktopBridge';
import { answers } from '../../core/net/texts';
import { hearAisIdentity, hearAisMovement } from './useAisVessels';

const Records = v.pipe(
  v.union([
    v.array(v.unknown()),
    v.pipe(
      v.object({ vessels: v.array(v.unknown()) }),
      v.transform(({ vessels }) => vessels),
    ),
    v.pipe(
      v.object({ data: v.array(v.unknown()) }),
      v.transform(({ data }) => data),
    ),
  ]),
  v.transform((records) => records.filter((record) => typeof record === 'object' && record !== null)),
) as v.GenericSchema<unknown, Record<string, unknown>[]>;

const PATIENCE_MS = 20_000;

/** Fetches the ships of an area from the sailor's own service. Rejects with the reason when it gives none. */
export async function pollAis(endpoint: string, box: Box): Promise<void> {
  const url = new URL(endpoint);
  for (const side of ['north', 'south', 'east', 'west'] as const)
    url.searchParams.set(side, String(box[side]));
  const fail = (text: Text): never => {
    throw new TextError(text, { name: url.host });
  };
  // Few such services answer a page of another address: the host asks for it.
  const address = desktopBridge() ? `${FILE_RELAY_PATH}?address=${encodeURIComponent(url.href)}` : url;
  const answer = await fetch(address, { signal: AbortSignal.timeout(PATIENCE_MS), cache: 'no-store' }).catch(
    () => fail(answers.unreachable),
  );
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  const records = v.safeParse(
    Records,
    await boundedAnswer(answer)
      .json()
      .catch(() => null),
  );
  for (const record of records.success ? records.output : fail(answers.unusable)) hearRecord(record);
}

function hearRecord(record: Record<string, unknown>) {
  const first = (...names: string[]) =>
    names.map((name) => record[name]).find((value) => value != null && value !== '');
  const number = (...names: string[]) => {
    const value = Number(first(...names) ?? Number.NaN);
    return Number.isFinite(value) ? value : null;
  };
  const mmsi = number('mmsi', 'MMSI');
  const lat = number('lat', 'latitude', 'LAT');
  const lng = number('lng', 'lon', 'longitude', 'LON');
  if (!mmsi || lat === null || lng === null || !isPossiblePlace({ lat, lng })) return;
  const name = String(first('name', 'NAME', 'shipname') ?? '').trim();
  const vesselType = number('vesselType', 'type', 'ship_type');
  hearAisIdentity(mmsi, { ...(name && { name }), ...(vesselType && { vesselType }) });
  const said = first('timestamp');
  const epoch = Number(said) || 0;
  // Some services count seconds: taken for milliseconds, their ships would be of 1970 and never show.
  const timestamp = (epoch < 1e11 ? 1000 * epoch : epoch) || Date.parse(String(said)) || Date.now();
  hearAisMovement(mmsi, {
    lat,
    lng,
    timestamp: Math.min(timestamp, Date.now()),
    cog: possible('shipCourseDeg', number('cog', 'COG', 'course')),
    sog: possible('shipKn', number('sog', 'SOG', 'speed')),
    heading: possible('shipCourseDeg', number('heading', 'HEADING')),
  });
}
