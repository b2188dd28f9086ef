/*
 * Asks a webcam service for pictures around a port and shows them as links. The request path is
 * built from the port's position, and `useAnswer` checks the reply against the `Webcams` schema,
 * which also reshapes it for display. The phase of the answer then picks a waiting line, the
 * reason of a failure or the pictures.
 */
import { useState } from 'react';
import * as v from 'valibot';
import { formatAge } from '../core/i18n/durations';
import { useText } from '../core/i18n/texts';
import kit from '../core/kit/kit.module.css';
import { Section } from '../core/kit/Panel';
import { Waiting } from '../core/kit/phases';
import { useNow } from '../core/kit/useNow';
import { webAddress } from '../core/map/markup';
import { isPictureAddress } from '../core/net/isPublicAddress';
import { useAnswer } from '../core/net/useAnswer';
import { SETTINGS_STORAGE_KEYS, useSetting } from '../core/settings/settings';
import styles from './countries.module.css';
import { webcams as texts } from './countryTexts';
import type { PortOfEntry } from './destinations';

/**
 * The whole reply is checked, so a single webcam with a missing field or a malformed time fails
 * all of them. The time is checked as an ISO timestamp before `Date.parse` turns it into
 * milliseconds. `page` can be null, and the link then has no address.
 */
const Webcams = v.pipe(
  v.object({
    webcams: v.array(
      v.object({
        webcamId: v.number(),
        title: v.string(),
        lastUpdatedOn: v.pipe(v.string(), v.isoTimestamp()),
        images: v.object({ current: v.object({ thumbnail: v.string() }) }),
        urls: v.object({ detail: v.string() }),
      }),
    ),
  }),
  v.transform(({ webcams }) =>
    webcams.map(({ webcamId, title, lastUpdatedOn, images, urls }) => ({
      id: webcamId,
      title,
      takenAt: Date.parse(lastUpdatedOn),
      thumbnail: images.current.thumbnail,
      page: webAddress(urls.detail),
    })),
  ),
);
type Webcam = v.InferOutput<typeof Webcams>[number];

const RADIUS_KM = 50;
const MAX_WEBCAMS = 5;
const MINUTE_MS = 60_000;

/** Webcam images from around a port. Needs the sailor's Windy API key. The image addresses expire after 15 minutes. */
export function NearbyWebcams({ port: { lat, lng } }: { port: PortOfEntry }) {
  const t = useText();
  // A key made up of blanks counts as none.
  const hasKey = useSetting(SETTINGS_STORAGE_KEYS.windyApiKey).trim() !== '';
  // The last number of `nearby` is the radius: a port at 43.5, 7.25 gives `nearby=43.5,7.25,50`.
  const path = `/webcams?lang=en&limit=${MAX_WEBCAMS}&offset=0&nearby=${lat},${lng},${RADIUS_KM}&include=images,location,urls`;
  // Hooks must run in each render, so a missing key is passed on as a null path instead of
  // skipping the call.
  const answer = useAnswer('windyWebcams', hasKey ? path : null, Webcams);
  if (!answer || answer.phase === 'nothing') return null;
  return (
    <Section title={t(texts.title)}>
      {answer.phase === 'loading' && <Waiting lines={1}>{t(texts.loading)}</Waiting>}
      {answer.phase === 'failed' && <div className={kit.note}>{t(answer.reason)}</div>}
      {answer.phase === 'ready' && (
        <div className={styles.webcams}>
          {answer.value.map((webcam) => (
            <WebcamPicture key={webcam.thumbnail} webcam={webcam} />
          ))}
        </div>
      )}
    </Section>
  );
}

function WebcamPicture({ webcam: { title, takenAt, thumbnail, page } }: { webcam: Webcam }) {
  const t = useText();
  // The age below is held at 0 or more, since a picture's time can lie ahead of `now` when the
  // clocks differ.
  const now = useNow(MINUTE_MS);
  // The address is tested before the first render, so a rejected one is never requested. This
  // initial value isn't computed again, but the list uses the thumbnail as key: a new address
  // mounts a new component and is tested afresh.
  const [isBroken, setBroken] = useState(!isPictureAddress(thumbnail));
  return (
    <a href={page ?? undefined} target="_blank" rel="noreferrer" title={title}>
      {!isBroken && (
        <img
          src={thumbnail}
          alt=""
          loading="lazy"
          referrerPolicy="no-referrer"
          onError={() => setBroken(true)}
        />
      )}
      <span>{title}</span>
      <small>{t(texts.taken, { age: formatAge(Math.max(0, now - takenAt)) })}</small>
    </a>
  );
}
