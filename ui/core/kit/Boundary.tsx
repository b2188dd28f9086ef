import { OctagonX } from 'lucide-react';
import { Component, type ComponentType, type ReactNode, useEffect } from 'react';
import { messageOf } from '../../../common/messageOf';
import { useText } from '../i18n/texts';
import { IconButton } from './IconButton';
import { ViewNotLoaded } from './lazyView';
import { Failed } from './phases';
import { boundary, common } from './texts';

export interface PartFailure {
  error: unknown;
  /** Draws the part anew. */
  retry: () => void;
}

interface BoundaryProps {
  /** Shows the failure where the part would have stood; a notice, unless told otherwise. */
  failed?: ComponentType<PartFailure>;
  children: ReactNode;
}

/** Keeps a part that fails from taking anything else along: a tab, a panel, a layer. */
export class Boundary extends Component<BoundaryProps, { failure: { error: unknown } | null }> {
  override state: { failure: { error: unknown } | null } = { failure: null };

  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  private readonly retry = () => this.setState({ failure: null });

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    const Shown = this.props.failed ?? PartFailed;
    return <Shown error={failure.error} retry={this.retry} />;
  }
}

const LOAD_AGAIN_MS = 20_000;

/** Why a part failed, in words. A view that could not be loaded is retried until it comes. */
export function useFailureReason({ error, retry }: PartFailure): string {
  const t = useText();
  useEffect(() => {
    if (!(error instanceof ViewNotLoaded)) return;
    const loadAgain = () => void error.load().then(retry, () => undefined);
    const timer = setInterval(loadAgain, LOAD_AGAIN_MS);
    window.addEventListener('online', loadAgain);
    return () => {
      clearInterval(timer);
      window.removeEventListener('online', loadAgain);
    };
  }, [error, retry]);
  return error instanceof ViewNotLoaded ? t(boundary.notLoaded) : messageOf(error);
}

/** Stands in place of a single button. */
export function ButtonFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  const label = `${t(boundary.partFailed)}\n${reason}\n${t(common.tryAgain)}`;
  return (
    <IconButton icon={OctagonX} size={40} iconSize={20} color="red" label={label} onClick={failure.retry} />
  );
}

/** A notice in the place of the part. */
export function PartFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  return (
    <Failed title={t(boundary.partFailed)} onRetry={failure.retry}>
      {reason}
    </Failed>
  );
}
