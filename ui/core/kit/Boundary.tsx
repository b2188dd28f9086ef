import { OctagonX } from 'lucide-react';
import { Component, type ComponentType, type ReactNode, useEffect } from 'react';
import { messageOf } from '../../../common/messageOf';
import { useText } from '../i18n/texts';
import { offerUpdate } from '../net/programUpdate';
import { IconButton } from './IconButton';
import { ViewNotLoaded } from './lazyView';
import { Failed } from './phases';
import { boundary, common } from './texts';

/** Props of the view that replaces a failed one. */
export interface PartFailure {
  error: unknown;
  /** Renders the failed part again. */
  retry: () => void;
}

interface BoundaryProps {
  /** Replaces the failed part; by default a notice with the reason. */
  failed?: ComponentType<PartFailure>;
  children: ReactNode;
}

/** Error boundary round one part of the window, such as a tab, a panel or a layer: the rest keeps working when it fails. */
export class Boundary extends Component<BoundaryProps, { failure: { error: unknown } | null }> {
  override state: { failure: { error: unknown } | null } = { failure: null };

  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  private readonly retry = () => this.setState({ failure: null });

  override render() {
    const { failure } = this.state;
    if (!failure) return this.props.children;
    const Fallback = this.props.failed ?? PartFailed;
    return <Fallback error={failure.error} retry={this.retry} />;
  }
}

const RETRY_MS = 20_000;

/** Returns why a part failed. If its code could not be loaded, retries until it has loaded. */
export function useFailureReason({ error, retry }: PartFailure): string {
  const t = useText();
  useEffect(() => {
    if (!(error instanceof ViewNotLoaded)) return;
    void offerUpdate();
    const loadAgain = () => void error.load().then(retry, () => undefined);
    const timer = setInterval(loadAgain, RETRY_MS);
    window.addEventListener('online', loadAgain);
    return () => {
      clearInterval(timer);
      window.removeEventListener('online', loadAgain);
    };
  }, [error, retry]);
  return error instanceof ViewNotLoaded ? t(boundary.notLoaded) : messageOf(error);
}

/** A `failed` view for a single button: a button that retries, with the reason in its tooltip. */
export function ButtonFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  const label = `${t(boundary.partFailed)}\n${reason}\n${t(common.tryAgain)}`;
  return (
    <IconButton icon={OctagonX} size={40} iconSize={20} color="red" label={label} onClick={failure.retry} />
  );
}

/** The default `failed` view: a notice with the reason and a button that retries. */
export function PartFailed(failure: PartFailure) {
  const t = useText();
  const reason = useFailureReason(failure);
  return (
    <Failed title={t(boundary.partFailed)} onRetry={failure.retry}>
      {reason}
    </Failed>
  );
}
