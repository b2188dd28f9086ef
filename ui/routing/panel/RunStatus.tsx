import { Busy } from '../../core/kit/Busy';
import kit from '../../core/kit/kit.module.css';

interface RunStatusProps {
  percent: number;
  label: string;
  /** What the computation is doing at the moment. */
  status: string;
  onCancel: () => void;
}

/** Progress bar of a computation, with a cancel button and a status that screen readers announce. */
export function RunStatus({ percent, label, status, onCancel }: RunStatusProps) {
  return (
    <div>
      <Busy percent={percent} onCancel={onCancel} label={label} />
      <span className={kit.note} role="status">
        {status}
      </span>
    </div>
  );
}
