import { Button } from '@mantine/core';
import { memo, useMemo } from 'react';
import { contentLanguage } from '../../core/i18n/language';
import { type TextLookup, useText } from '../../core/i18n/texts';
import { dayAndClockText } from '../../core/i18n/times';
import { Notice } from '../../core/kit/signals';
import { ChartNote } from '../../core/map/ChartNote';
import { PlacesLayer } from '../../core/map/places/PlacesLayer';
import type { PlaceTable } from '../../core/map/places/place';
import { ReportState } from '../../core/net/reportState';
import { showSea } from '../../core/session/useFlyTo';
import { usePassage } from '../../routing/passage/usePassage';
import { type Crossing, crossingsOf, cyclonesWithoutCone } from '../../weather/cyclones/conesOnRoute';
import type { Cyclone } from '../../weather/cyclones/cyclone';
import { cyclones as texts } from '../../weather/cyclones/cycloneTexts';
import { useCycloneRun, useListReporter } from '../../weather/cyclones/useCycloneRun';
import { cycloneLayer } from '../texts';
import { AdvisoryAge, CycloneCard } from './CycloneCard';
import { CYCLONE_KINDS, categoryText } from './cycloneKinds';
import { type CyclonePlace, cyclonePlaces } from './cyclonePlaces';

const TABLE: PlaceTable<CyclonePlace> = {
  title: cycloneLayer.layer,
  kinds: CYCLONE_KINDS,
  label({ kind, name, position }, t) {
    if (kind === 'crossing') return t(texts.onRoute);
    if (!position) return null;
    if (kind.startsWith('now')) return `${name || t(texts.unnamed)} · ${categoryText(position.category)}`;
    return position.timeMs === null ? null : dayAndClockText(position.timeMs, contentLanguage());
  },
  facts({ position, crossing }, t) {
    if (crossing) return [alertText(crossing, t)];
    if (!position) return [];
    const { category, windKn, timeMs } = position;
    return [
      [categoryText(category), windKn !== null && `${windKn} kts`].filter(Boolean).join(' · '),
      ...(timeMs === null ? [] : [dayAndClockText(timeMs, contentLanguage())]),
    ];
  },
};

function alertText({ cyclone }: Crossing, t: TextLookup): string {
  const name = cyclone?.name || t(texts.unnamed);
  const category = cyclone?.positions[0]?.category;
  return category
    ? t(texts.routeAlert, { name, cat: categoryText(category) })
    : t(texts.routeAlertPlain, { name });
}

/** Degrees to each side of the place, so that a whole five-day cone is visible. */
const SHOWN_DEG = 8;
const NONE: readonly never[] = [];

/** Map layer: the tropical cyclones of all oceans, with a warning when the active route crosses a forecast cone. */
export const CycloneLayer = memo(() => (
  <ReportState value={useListReporter()}>
    <Cyclones />
  </ReportState>
));

function Cyclones() {
  const t = useText();
  const run = useCycloneRun();
  const passage = usePassage();
  const way = useMemo(() => passage?.legs.flatMap(({ sailed }) => sailed) ?? NONE, [passage]);
  const crossings = useMemo(() => (run ? crossingsOf(run, way) : NONE), [run, way]);
  const places = useMemo(() => (run ? cyclonePlaces(run, crossings) : NONE), [run, crossings]);
  const unjudged = useMemo(() => (run ? cyclonesWithoutCone(run, way) : NONE), [run, way]);
  return (
    <>
      <PlacesLayer table={TABLE} places={places}>
        {({ cyclone, position, crossing }) => (
          <CycloneCard
            cyclone={cyclone}
            position={position}
            alert={crossing ? alertText(crossing, t) : undefined}
          />
        )}
      </PlacesLayer>
      {(crossings.length > 0 || unjudged.length > 0) && (
        <ChartNote>
          {crossings.map((crossing, i) => (
            <CrossingNotice key={crossing.cyclone?.id ?? i} crossing={crossing} />
          ))}
          {unjudged.length > 0 && <UnjudgedNotice cyclones={unjudged} />}
        </ChartNote>
      )}
    </>
  );
}

/** Warning that the route crosses a forecast cone. It is shown at the chart's edge, because the chart may show another ocean. */
function CrossingNotice({ crossing }: { crossing: Crossing }) {
  const t = useText();
  const { cyclone, entry } = crossing;
  return (
    <Notice
      strip
      signal="danger"
      title={alertText(crossing, t)}
      action={
        <Button size="compact-sm" flex="none" onClick={() => showSea(entry.lat, entry.lng, SHOWN_DEG)}>
          {t(texts.show)}
        </Button>
      }
    >
      <AdvisoryAge cyclone={cyclone} />
    </Notice>
  );
}

/** Names the cyclones that can't be checked, as they lack a cone. */
function UnjudgedNotice({ cyclones }: { cyclones: readonly Cyclone[] }) {
  const t = useText();
  const names = cyclones.map(({ name }) => name || t(texts.unnamed)).join(', ');
  return <Notice strip signal="warn" title={t(texts.notJudged, { names })} />;
}
