import { Button } from '@mantine/core';
import { Route } from 'lucide-react';
import { useEffect, useState } from 'react';
import { formatCount } from '../../core/i18n/format';
import { useContentLanguage } from '../../core/i18n/language';
import { errorMessage } from '../../core/i18n/textError';
import { type Message, useText } from '../../core/i18n/texts';
import kit from '../../core/kit/kit.module.css';
import { Failed, Waiting } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { place } from '../../harbours/harbourTexts';
import { isBehindBar } from '../../harbours/pilot/isBehindBar';
import { doubtfulPlaces } from '../../planning/routes/texts';
import { proposal as texts } from '../agentTexts';
import { type CheckedRoute, checkProposal } from './checkProposal';
import { importProposal } from './importProposal';
import styles from './plan.module.css';
import type { ProposedRoute } from './proposals';

/** The routes that a language model's text proposes. Lists the stops that were dropped, and those with an unchecked position. */
export const ProposedRoutes = ({ routes }: { routes: readonly ProposedRoute[] }) =>
  routes.map((route) => <Proposal key={JSON.stringify(route)} route={route} />);

/** Cache of checked routes: a check takes seconds, and conversations are opened repeatedly. */
const checks = new Map<string, Promise<CheckedRoute>>();

function checkOnce(route: ProposedRoute): Promise<CheckedRoute> {
  const key = JSON.stringify(route);
  const check = checks.get(key) ?? checkProposal(route);
  checks.set(key, check);
  check.catch(() => checks.delete(key));
  return check;
}

function Proposal({ route }: { route: ProposedRoute }) {
  const t = useText();
  const [checkedRoute, setCheckedRoute] = useState<CheckedRoute | null>(null);
  const [failure, setFailure] = useState<Message | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the route never changes, as it is also the component's key
  useEffect(() => {
    let isShown = true;
    checkOnce(route).then(
      (checked) => isShown && setCheckedRoute(checked),
      (error) => isShown && setFailure(errorMessage(error)),
    );
    return () => {
      isShown = false;
    };
  }, []);
  if (failure) return <Failed title={t(texts.failed)}>{t(failure)}</Failed>;
  return checkedRoute ? (
    <CheckedProposal route={checkedRoute} />
  ) : (
    <Waiting lines={1}>{t(texts.checking)}</Waiting>
  );
}

function CheckedProposal({ route }: { route: CheckedRoute }) {
  const t = useText();
  const language = useContentLanguage();
  const { stops, leftOut, distanceNm } = route;
  const name = route.name || t(texts.unnamed);
  const unchecked = stops.flatMap(({ name, position }) => (position === 'unchecked' ? [name] : []));
  return (
    <section className={styles.proposal} aria-label={name}>
      <b>{name}</b>
      <div className={kit.soft}>{t(texts.notComputed)}</div>
      {stops.length > 1 && (
        <div>
          {t(texts.length, { nm: formatCount(Math.round(distanceNm), language), count: stops.length })}
        </div>
      )}
      {leftOut.length > 0 && (
        <Notice signal="warn" title={t(texts.leftOut)}>
          {leftOut.map(({ name, reason }) => (
            <div key={`${name} ${reason}`}>{t(texts[reason], { name })}</div>
          ))}
        </Notice>
      )}
      {unchecked.length > 0 && (
        <div>{t(doubtfulPlaces.unchecked, { names: new Intl.ListFormat(language).format(unchecked) })}</div>
      )}
      {stops.filter(isBehindBar).map(({ name, lat, lng }) => (
        <div key={`${lat} ${lng}`}>
          {name} {t(place.breaks)}
        </div>
      ))}
      {stops.length > 1 ? (
        <Button leftSection={<Route size={16} aria-hidden />} onClick={() => importProposal(route)}>
          {t(texts.plot)}
        </Button>
      ) : (
        <div>{t(texts.nothingLeft)}</div>
      )}
    </section>
  );
}
