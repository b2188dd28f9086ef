import { ActionIcon } from '@mantine/core';
import { useMergedRef } from '@mantine/hooks';
import { ChevronUp, GripVertical, Layers, Shapes, X } from 'lucide-react';
import {
  Activity,
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  useCallback,
  useContext,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react';
import { atOnce, type ChartPanel } from '../../core/feature';
import { useText } from '../../core/i18n/texts';
import { Boundary, ButtonFailed } from '../../core/kit/Boundary';
import {
  boxIn,
  covers,
  dragFrom,
  keepFree,
  raisedByPress,
  raiseHidden,
  staysClear,
  tellsMoves,
  useChartRoom,
  useFloating,
  useWhenCleared,
} from '../../core/kit/floating';
import type { Place } from '../../core/kit/freePlace';
import kit from '../../core/kit/kit.module.css';
import { Chip } from '../../core/kit/signals';
import { Tooltip } from '../../core/kit/Tooltip';
import { common } from '../../core/kit/texts';
import {
  BESIDE_BUTTONS,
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

/** The shell's own, which the others follow. */
const FIRST: readonly ChartPanel[] = [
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
    view: atOnce(() => <PanelsAt place="legends" />),
  },
];

/** All panels over the chart: a row of heads, and below it the one that is open. Others stand where they were put. */
export function ChartPanels() {
  const t = useText();
  const { row, names } = useNamesThatFit();
  const heads = useMergedRef(row, tellsMoves);
  useWhenCleared(foldAllPanels);
  useEffect(() => {
    window.addEventListener('keydown', foldByEscape);
    return () => window.removeEventListener('keydown', foldByEscape);
  }, []);
  return (
    <div className={styles.panels}>
      <h2 className={kit.heardOnly}>{t(nav.panels)}</h2>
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
          {[...FIRST, ...chartPanels].map((panel) => (
            <Boundary key={panel.id} failed={ButtonFailed}>
              <WhileShown panel={panel} />
            </Boundary>
          ))}
        </NamesShown>
      </div>
    </div>
  );
}

/** Where the keyboard is in none of the panels, Escape folds the open one, unless it has ended something else. */
function foldByEscape({ key, target, defaultPrevented }: globalThis.KeyboardEvent) {
  const isElsewhere = target instanceof Element && target.closest('[role=dialog], [data-vital], aside');
  if (key === 'Escape' && !defaultPrevented && !isElsewhere) foldOpenPanel();
}

function WhileShown({ panel }: { panel: ChartPanel }) {
  return useIsShown(panel, panel.switch) && <HeadAndPanel panel={panel} />;
}

function HeadAndPanel({ panel }: { panel: ChartPanel }) {
  const { id, icon: Icon, label, useFigure = useNothing, tools, tour, startsOut } = panel;
  const t = useText();
  const contentId = useId();
  const isOpen = useIsPanelOpen(id);
  const [wasOpened, setWasOpened] = useState(isOpen);
  if (isOpen && !wasOpened) setWasOpened(true);
  const head = useRef<HTMLButtonElement>(null);
  const figure = useFigure();
  const names = useContext(NamesShown);
  const isNamed = names === 'all' || (names === 'open' && isOpen);
  const isOut = useChartPanels(({ out }) => id in out);
  const Tools = tools && viewOf(tools);

  const put = useCallback(
    (place: Place) => {
      putPanel(id, place);
      startsOut?.write(place);
    },
    [id, startsOut],
  );
  useEffect(() => {
    if (startsOut && !staysClear()) putPanel(id, startsOut.read() ?? BESIDE_BUTTONS);
    return () => foldPanel(id);
  }, [id, startsOut]);

  const open = () => {
    if (startsOut) putPanel(id, startsOut.read() ?? BESIDE_BUTTONS);
    else openPanel(id);
  };
  const wasDragged = useRef(false);
  const onPointerDown = (event: PointerEvent<HTMLElement>) => {
    const { room } = useChartRoom.getState();
    wasDragged.current = false;
    if (event.button !== 0 || !room) return;
    const { x, y } = boxIn(room, event.currentTarget);
    dragFrom(event, { x, y }, put, (moved) => {
      wasDragged.current = moved;
    });
  };
  const onClick = ({ detail }: MouseEvent) => {
    const isKey = detail === 0;
    if (wasDragged.current && !isKey) return;
    if (!isPanelOpen(id)) open();
    else if (!raiseHidden(contentId)) foldPanel(id);
  };
  const onEscape = (event: KeyboardEvent<HTMLElement>) => {
    const target = event.target as HTMLElement;
    const isInside = event.currentTarget.contains(target); // and not in a dialog that the panel has opened
    const endsList = target.dataset.mantineStopPropagation === 'true'; // an open list of choices
    if (event.key !== 'Escape' || event.defaultPrevented || !isInside || endsList || !isPanelOpen(id)) return;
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
            aria-controls={isOpen ? contentId : undefined}
            data-tour={tour}
            onPointerDown={onPointerDown}
            onClick={onClick}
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
        {isOpen && !isOut && <CloseButton panel={panel} />}
      </div>
      {wasOpened && (
        <Activity mode={isOpen ? 'visible' : 'hidden'}>
          <OpenPanel panel={panel} id={contentId} onPut={put} onKeyDown={onEscape} />
        </Activity>
      )}
    </>
  );
}

const useNothing = () => null;

function CloseButton({ panel }: { panel: ChartPanel }) {
  const t = useText();
  const { label, switch: key, close = key && (() => setOverlay(key, false)) } = panel;
  const press = ({ detail, currentTarget }: MouseEvent) => {
    const row = currentTarget.closest('[role=group]');
    if (close) close();
    const isKey = detail === 0;
    if (!isKey) return;
    // The keyboard goes on at the panel's head, or at the first one when that has gone.
    requestAnimationFrame(() => {
      const [first, ...others] = row?.querySelectorAll<HTMLElement>('[data-head] > [aria-expanded]') ?? [];
      (others.find((head) => head.parentElement?.dataset.head === panel.id) ?? first)?.focus();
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
  onPut: (place: Place) => void;
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => void;
}

/** Follows its head in the tab order, wherever it stands. Pulled out, it has a head of its own to drag it by. */
function OpenPanel({ panel, id, onPut, onKeyDown }: OpenPanelProps) {
  const { icon: Icon, label, width, view } = panel;
  const t = useText();
  const place = useChartPanels((s) => s.out[panel.id] ?? null);
  const { ref, handle } = useFloating<HTMLElement>(place, onPut);
  const frame = useMergedRef(ref, raisedByPress, tellsMoves);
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
      {...covers}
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
