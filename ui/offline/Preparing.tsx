import { formatCount } from '../core/i18n/format';
import { contentLanguage } from '../core/i18n/language';
import { textsIn, useText } from '../core/i18n/texts';
import { Busy } from '../core/kit/Busy';
import { chosenAction, confirmed } from '../core/kit/questions';
import { Notice } from '../core/kit/signals';
import { common } from '../core/kit/texts';
import { routeName, type UserRoute } from '../planning/routes/userRoute';
import { megabytesOf, type TileSource } from './routeTiles';
import { offline as texts } from './texts';
import { type TileChoice, useOfflinePreparation } from './useOfflinePreparation';

/** Maximum number of tiles that are downloaded without a confirmation by the sailor. */
const MAX_UNCONFIRMED_TILES = 5000;

/**
 * Prepares routes for use offline, or fetches only the tiles of one source for them. A large number of tiles must be
 * confirmed first.
 */
export function confirmAndPrepare(routes: readonly UserRoute[], only?: TileSource): Promise<void> {
  const t = textsIn(contentLanguage());
  const choose = async (tiles: number): Promise<TileChoice> => {
    if (tiles <= MAX_UNCONFIRMED_TILES) return 'all';
    const question = {
      title: t(texts.manyTiles, { tiles: formatCount(tiles) }),
      body: t(texts.manyTilesBody, {
        megabytes: formatCount(megabytesOf(tiles)),
        routes: routes.map((route) => routeName(route)).join(', '),
      }),
      action: t(texts.fetchTiles),
      refusal: t(texts.chooseRoutes),
    };
    if (only) return (await confirmed(question)) ? 'all' : null;
    const answer = await chosenAction({ ...question, other: t(texts.withoutTiles) });
    return answer && (answer === 'other' ? 'none' : 'all');
  };
  return useOfflinePreparation.getState().prepare({ routes, only, choose });
}

/** Progress of the running preparation, or what the last one couldn't fetch. */
export function Preparing() {
  const t = useText();
  const { job, missing, cancel } = useOfflinePreparation();
  if (job) {
    return (
      <div role="status">
        {t(job.label)}
        {job.route && ` · ${job.route}`}
        <Busy percent={job.percent} label={t(job.label)} onCancel={cancel} />
        {job.isWaiting && <small>{t(texts.waits)}</small>}
      </div>
    );
  }
  if (missing.length === 0) return null;
  return (
    <Notice signal="warn" title={t(texts.missing)}>
      {missing.map(({ label, route, reason }, i) => (
        <div key={i}>
          {t(label)}
          {route && ` · ${route}`}
          {t(common.colon)} {t(reason)}
        </div>
      ))}
      {t(texts.onlyMissing)}
    </Notice>
  );
}
