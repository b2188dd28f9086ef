import { CircleCheck, LoaderCircle, OctagonX, TriangleAlert } from 'lucide-react';
import { useText } from '../../core/i18n/texts';
import { Tooltip } from '../../core/kit/Tooltip';
import { autopilot } from './autopilotTexts';

interface CommandStateIconProps {
  /** Result of the last command. One that has failed without having been refused may have reached the autopilot. */
  state: string | null;
  pending: boolean;
}

const MARKS = {
  pending: { icon: LoaderCircle, colour: 'accent', text: autopilot.underWay },
  COMPLETED: { icon: CircleCheck, colour: 'good', text: autopilot.carriedOut },
  REFUSED: { icon: OctagonX, colour: 'danger', text: autopilot.notCarriedOut },
  FAILED: { icon: TriangleAlert, colour: 'warn', text: autopilot.notConfirmed },
};

/** Shows whether the last command to the autopilot is pending, carried out, refused or not confirmed. */
export function CommandStateIcon({ state, pending }: CommandStateIconProps) {
  const t = useText();
  const mark = pending ? MARKS.pending : MARKS[state as keyof typeof MARKS];
  if (!mark) return null;
  const { icon: Icon, colour, text } = mark;
  return (
    <Tooltip content={t(text)} position="top">
      <Icon size={16} color={`var(--${colour})`} role="img" aria-label={t(text)} />
    </Tooltip>
  );
}
