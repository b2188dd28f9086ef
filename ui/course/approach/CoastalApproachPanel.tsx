/*
 * Shows the chosen place with its radius, and the plan for it as two figures and two short lists.
 * The panel keeps no state of its own: target and plan come from the same hooks that the chart
 * layer uses. The slider and the clear button write to the store, and the changed target then
 * leads to a new plan. The switch only turns the chart layer on or off.
 */
import { Button, Slider, Stack, Switch, Text } from '@mantine/core';
import { Landmark, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { CellSources } from '../../charts/objects/CellSources';
import { formatLatLng, formatNumber } from '../../core/i18n/format';
import { useText } from '../../core/i18n/texts';
import { Figures } from '../../core/kit/Figures';
import { IconButton } from '../../core/kit/IconButton';
import { Row } from '../../core/kit/lists';
import { Section } from '../../core/kit/Panel';
import { PanelHelp } from '../../core/kit/PanelHelp';
import { Empty } from '../../core/kit/phases';
import { Notice } from '../../core/kit/signals';
import { setOverlay, useOverlays } from '../../core/session/overlays';
import { showPlace } from '../../core/session/useFlyTo';
import { coastalApproach as texts } from '../courseTexts';
import styles from './approach.module.css';
import { nameOf } from './nameOf';
import { type CoastalAmer, type CoastalApproachPlan, formatTrueBearing } from './planCoastalApproach';
import { useApproachPlan } from './useApproachPlan';
import { type CoastalApproachTarget, useCoastalApproach } from './useCoastalApproach';

/**
 * Used for the chosen place as well as for the marks in the lists.
 */
const ZOOM = 13;
/**
 * The plan is sorted best first, so cutting the lists keeps the best entries. The figures above
 * them count the whole plan: with 8 transits the figure reads 8 and 5 are listed.
 */
const TRANSITS_SHOWN = 5;
const BEARINGS_SHOWN = 4;

/** The panel "Coastal approach": bearings of the marks around the chosen place, and which of them are in line. */
export function CoastalApproachPanel() {
  const t = useText();
  // Decides only the switch and the hint. A saved target shows its place and its plan here even
  // while the layer is off. Without a target, the hint asks for a click on the map only when the
  // layer is on, because the pick tool belongs to the layer.
  const isOn = useOverlays((s) => s.showCoastalApproach);
  const target = useCoastalApproach((s) => s.target);
  // Both can be present at once: when some charts couldn't be read, the notice stands above a plan
  // made from the marks that were.
  const { plan, missingMarksReason } = useApproachPlan();
  return (
    <Section title={t(texts.title)}>
      <Stack gap="md">
        <PanelHelp text={texts.help} />
        <Text size="sm" c="dimmed">
          {t(texts.subtitle)}
        </Text>
        <Switch
          label={t(texts.onChart)}
          checked={isOn}
          onChange={({ currentTarget }) => setOverlay('showCoastalApproach', currentTarget.checked)}
        />
        {missingMarksReason && <Notice signal="warn">{t(missingMarksReason)}</Notice>}
        {target ? (
          <Target target={target} />
        ) : (
          <Empty icon={Landmark}>{t(isOn ? texts.clickMapHint : texts.enableHint)}</Empty>
        )}
        {plan && plan.amers.length > 0 && <Plan plan={plan} />}
      </Stack>
    </Section>
  );
}

/** The chosen place, and the radius within which marks are shown. */
function Target({ target: { lat, lng, name, radiusNm } }: { target: CoastalApproachTarget }) {
  const t = useText();
  // The slider's limits of 1 and 15 are also those to which `setRadius` clamps and which the
  // schema of the saved target accepts, so they have to change together. Mantine calls `onChange`
  // during the drag, so each step saves the target and makes a new plan.
  const { setRadius, clear } = useCoastalApproach();
  return (
    <>
      <Row
        actions={
          <>
            <Button size="xs" onClick={() => showPlace(lat, lng, ZOOM)}>
              {t(texts.center)}
            </Button>
            <IconButton size={32} icon={X} label={t(texts.clear)} onClick={clear} />
          </>
        }
      >
        {name ?? formatLatLng(lat, lng, 4)}
      </Row>
      <div>
        <Text size="sm">
          {t(texts.radius)}: {radiusNm} NM
        </Text>
        <Slider
          thumbLabel={t(texts.radius)}
          min={1}
          max={15}
          label={null}
          value={radiusNm}
          onChange={setRadius}
        />
      </div>
    </>
  );
}

/** The marks ("amers" in French) around the place: first pairs in line, then single bearings. */
function Plan({ plan: { amers, transits } }: { plan: CoastalApproachPlan }) {
  const t = useText();
  // The section of transits disappears when there are none. The bearings need no such check,
  // because the panel renders this component only for a plan with at least one mark. The entry of
  // a transit passes on its front mark, the one nearer to the target, so a press shows that one.
  return (
    <>
      <Figures
        figures={[
          { label: t(texts.amers), value: amers.length },
          { label: t(texts.transits), value: transits.length },
        ]}
      />
      {transits.length > 0 && (
        <Section title={t(texts.inLine)}>
          {transits.slice(0, TRANSITS_SHOWN).map(({ id, front, rear, bearingTrue, lengthNm, bothLights }) => (
            <MarkButton key={id} mark={front} title={`${nameOf(front, t)} / ${nameOf(rear, t)}`}>
              {t(texts.bearing)} {formatTrueBearing(bearingTrue)} · {formatNumber(lengthNm, 2)} NM
              {bothLights && ` · ${t(texts.bothLit)}`}
            </MarkButton>
          ))}
        </Section>
      )}
      <Section title={t(texts.bearings)}>
        {amers.slice(0, BEARINGS_SHOWN).map((amer) => (
          <MarkButton key={amer.id} mark={amer} title={nameOf(amer, t)}>
            {t(texts.bearing)} {formatTrueBearing(amer.bearingFromTarget)} ·{' '}
            {formatNumber(amer.distanceNm, 2)} NM
          </MarkButton>
        ))}
      </Section>
      <Text size="sm" c="dimmed">
        {t(texts.disclaimer)} {t(texts.sources)} <CellSources />
      </Text>
    </>
  );
}

/** A mark in the list. A press shows it on the chart. */
function MarkButton({ mark, title, children }: { mark: CoastalAmer; title: string; children: ReactNode }) {
  // A native button can be reached and pressed with the keyboard, and `type="button"` keeps it
  // from submitting a surrounding form.
  return (
    <button type="button" className={styles.mark} onClick={() => showPlace(mark.lat, mark.lng, ZOOM)}>
      {title}
      <small>{children}</small>
    </button>
  );
}
