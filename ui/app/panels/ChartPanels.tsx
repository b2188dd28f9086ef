import { ActionIcon } from '@mantine/core';
import { useMergedRef } from '@mantine/hooks';
import { ChevronUp, GripVertical, Layers, Shapes, X } from 'lucide-react';
import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  useCallback,
  useContext,
  useEffect,
  useId,
  useRef,
} from 'react';
import { type ChartPanel, eagerView } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { Boundary, ButtonFailed } from '../../core/kit/Boundary';
import { boxIn, floats, keepFree, notifyMoveRef, useChartRoom } from '../../core/kit/chartRoom';
import { staysClear, useWhenCleared } from '../../core/kit/clearChart';
import type { Place } from '../../core/kit/freePlace';
import kit from '../../core/kit/kit.module.css';
import { MountOnOpen } from '../../core/kit/MountOnOpen';
import { raiseIfCovered, raiseOnPressRef } from '../../core/kit/panelOrder';
import { onChangeOf } from '../../core/kit/reportFaults';
import { Chip } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import { startDrag, useFloating } from '../../core/kit/useFloating';
import {
  foldAllPanels,
  foldOpenPanel,
  foldPanel,
  isPanelOpen,
  openPanel,
  putPanel,
  useChartPanels,
  useIsPanelOpen,
} from '../../core/session/chartPanels';
import { setOverlay, useOverlays } from '../../core/session/overlays';
import { chartPanels, panelsAt } from '../features';
import { switchesOn } from '../layers/layerCategories';
import { nav } from '../layers/texts';
import { PanelsAt, Reporting, useIsShown, viewOf } from '../Registered';
import { NamesShown, useNamesThatFit } from './namesThatFit';
import styles from './panels.module.css';

const legends = panelsAt('legends');

/** The shell's own panels. Their heads come first. */
const SHELL_PANELS: readonly ChartPanel[] = [
  {
    id: 'overlays',
    place: 'chart',
    order: 0,
    icon: Layers,
    label: nav.overlays,
    width: 360,
    tour: 'tour-overlay-panel',
    useFigure: () => {
      const count = useOverlays((overlays) => switchesOn(overlays));
      return count > 0 ? { text: String(count) } : null;
    },
    view: async () => (await import('../layers/LayersPanel')).LayersPanel,
  },
  {
    id: 'legend',
    place: 'chart',
    order: 0,
    icon: Shapes,
    label: nav.legend,
    width: 300,
    useShown: () => legends.map((legend) => useIsShown(legend, legend.switch)).includes(true),
    view: eagerView(() => <PanelsAt place="legends" />),
  },
];

/**
 * The panels over the chart. Each has a head, the button that opens it. The open panel is below the row of heads, unless it was
 * dragged out of there.
 */
export function ChartPanels() {
  const t = useText();
  const { row, names } = useNamesThatFit();
  const heads = useMergedRef(row, notifyMoveRef);
  useWhenCleared(foldAllPanels);
  useEffect(() => {
    window.addEventListener('keydown', foldByEscape);
    return () => window.removeEventListener('keydown', foldByEscape);
  }, []);
  return (
    <div className={styles.panels}>
      <h2 className={kit.visuallyHidden}>{t(nav.panels)}</h2>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for fields */}
      <div
        ref={heads}
        className={styles.row}
        role="group"
        aria-label={t(nav.panels)}
        data-names={names}
        {...keepFree}
      >
        <NamesShown value={names}>
          {[...SHELL_PANELS, ...chartPanels].map((panel) => (
            <Boundary key={panel.id} failed={ButtonFailed}>
              <WhileShown panel={panel} />
            </Boundary>
          ))}
        </NamesShown>
      </div>
    </div>
  );
}

/** Escape folds the open panel also when the focus is elsewhere, unless another handler has used the key. */
function foldByEscape({ key, target, defaultPrevented }: globalThis.KeyboardEvent) {
  const isUsedElsewhere = target instanceof Element && target.closest('[role=dialog], [data-vital], aside');
  if (key === 'Escape' && !defaultPrevented && !isUsedElsewhere) foldOpenPanel();
}

function WhileShown({ panel }: { panel: ChartPanel }) {
  return useIsShown(panel, panel.switch) && <HeadAndPanel panel={panel} />;
}

/** The panel's head in the row, and the panel itself once it has been opened. */
function HeadAndPanel({ panel }: { panel: ChartPanel }) {
  const { id, icon: Icon, label, useFigure = useNothing, tools, tour } = panel;
  const t = useText();
  const panelElementId = useId();
  const isOpen = useIsPanelOpen(id);
  const isOutOfRow = useChartPanels(({ out }) => id in out);
  const figure = useFigure();
  const namesShown = useContext(NamesShown);
  const isNamed = namesShown === 'all' || (namesShown === 'open' && isOpen);
  const head = useRef<HTMLButtonElement>(null);
  const { open, moveTo } = usePanelPlace(panel);
  const pressHandlers = useHeadPress(id, panelElementId, open, moveTo);
  const Tools = tools && viewOf(tools);

  /** Escape inside the panel folds it, unless the press belongs to a dialog or an open list of choices. */
  const onEscape = (event: KeyboardEvent<HTMLElement>) => {
    const target = event.target as HTMLElement;
    const isInPanel = event.currentTarget.contains(target);
    const isForList = target.dataset.mantineStopPropagation === 'true';
    if (event.key !== 'Escape' || event.defaultPrevented || !isInPanel || isForList || !isPanelOpen(id))
      return;
    event.preventDefault();
    head.current?.focus();
    foldPanel(id);
  };
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape is for the buttons inside */}
      <div className={styles.head} data-head={id} data-open={isOpen || undefined} onKeyDown={onEscape}>
        <Tooltip content={isNamed ? null : t(label)}>
          <button
            ref={head}
            type="button"
            aria-expanded={isOpen}
            aria-controls={isOpen ? panelElementId : undefined}
            data-tour={tour}
            {...pressHandlers}
          >
            <Icon size={18} aria-hidden />
            <span className={styles.name}>{t(label)}</span>
            {figure?.signal ? (
              <Chip signal={figure.signal}>{figure.text}</Chip>
            ) : (
              figure && <span className={styles.figure}>{figure.text}</span>
            )}
          </button>
        </Tooltip>
        {Tools && <Tools />}
        {isOpen && !isOutOfRow && <CloseButton panel={panel} />}
      </div>
      <MountOnOpen isOpen={isOpen}>
        <OpenPanel panel={panel} id={panelElementId} isOpen={isOpen} onPut={moveTo} onKeyDown={onEscape} />
      </MountOnOpen>
    </>
  );
}

/**
 * Returns a function that opens a panel, below the row of heads or at its own place, and one that moves it to another place on the
 * chart. A panel with a place of its own opens as soon as its head appears, unless the chart must stay clear.
 */
function usePanelPlace({ id, startsOut }: ChartPanel) {
  const moveTo = useCallback(
    (place: Place) => {
      putPanel(id, place);
      startsOut?.write(place);
    },
    [id, startsOut],
  );
  useEffect(() => {
    const place = startsOut?.read();
    if (place && !staysClear()) putPanel(id, place);
    const unsubscribe = onChangeOf(useChartPanels, ({ out }, before) => {
      if (id in before.out && !(id in out)) startsOut?.remove?.();
    });
    return () => {
      unsubscribe(); // the panel is folded because its head disappears, not by the sailor
      foldPanel(id);
    };
  }, [id, startsOut]);
  const open = () => {
    const place = startsOut?.read();
    if (place) putPanel(id, place);
    else openPanel(id);
  };
  return { open, moveTo };
}

/**
 * Returns the handlers of a panel's head: a press opens or folds the panel, or raises it if it is covered, a drag moves
 * it out of the row.
 */
function useHeadPress(id: string, panelElementId: string, open: () => void, moveTo: (place: Place) => void) {
  const wasDragged = useRef(false);
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    const { room } = useChartRoom.getState();
    wasDragged.current = false;
    if (event.button !== 0 || !room) return;
    startDrag(event, boxIn(room, event.currentTarget), moveTo, (hasMoved) => {
      wasDragged.current = hasMoved;
    });
  };
  const onClick = ({ detail }: MouseEvent) => {
    const isKey = detail === 0;
    if (wasDragged.current && !isKey) return;
    if (!isPanelOpen(id)) open();
    else if (!raiseIfCovered(panelElementId)) foldPanel(id);
  };
  return { onPointerDown, onClick };
}

const useNothing = () => null;

/**
 * Closes the panel instead of only folding it, so that its head disappears too: calls its `close` or, without one, turns off
 * its switch.
 */
function CloseButton({ panel }: { panel: ChartPanel }) {
  const t = useText();
  const { label, switch: key, close = key && (() => setOverlay(key, false)) } = panel;
  const press = ({ detail, currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('[role=group]');
    if (close) close();
    const isKey = detail === 0;
    if (!isKey) return;
    // After a key press the focus goes to the panel's head or, if that has disappeared, to the first one.
    requestAnimationFrame(() => {
      const [firstHead, ...otherHeads] =
        row?.querySelectorAll<HTMLElement>('[data-head] > [aria-expanded]') ?? [];
      (otherHeads.find((head) => head.parentElement?.dataset.head === panel.id) ?? firstHead)?.focus();
    });
  };
  return (
    close && (
      <ActionIcon size={28} aria-label={`${t(common.close)}${t(common.colon)} ${t(label)}`} onClick={press}>
        <X size={16} />
      </ActionIcon>
    )
  );
}

interface OpenPanelProps {
  panel: ChartPanel;
  id: string;
  /** A folded panel stays in the document, hidden. */
  isOpen: boolean;
  onPut: (place: Place) => void;
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
}

/**
 * The panel itself. In the document it follows its head, so that Tab leads from one to the other. Dragged out of the row, it
 * has a title bar by which it can be moved again.
 */
function OpenPanel({ panel, id, isOpen, onPut, onKeyDown }: OpenPanelProps) {
  const { icon: Icon, label, width, view } = panel;
  const t = useText();
  const place = useChartPanels((s) => s.out[panel.id] ?? null);
  const { ref, handle } = useFloating<HTMLElement>(place, onPut);
  const frame = useMergedRef(ref, raiseOnPressRef, notifyMoveRef);
  const View = viewOf(view);
  return (
    <section
      ref={frame}
      id={id}
      className={styles.panel}
      style={{ width }}
      aria-label={t(label)}
      data-out={place !== null || undefined}
      onKeyDown={onKeyDown}
      {...(isOpen && floats)}
    >
      {place && (
        <header {...handle}>
          <GripVertical size={14} color="var(--soft)" aria-hidden />
          <Icon size={16} aria-hidden />
          <b>{t(label)}</b>
          <ActionIcon size={28} aria-label={t(common.fold)} onClick={() => foldPanel(panel.id)}>
            <ChevronUp size={16} />
          </ActionIcon>
          <CloseButton panel={panel} />
        </header>
      )}
      <div className={styles.body}>
        <Reporting id={panel.id}>
          <Boundary>
            <View />
          </Boundary>
        </Reporting>
      </div>
    </section>
  );
}
