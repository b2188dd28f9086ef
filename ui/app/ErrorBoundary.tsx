import { Component, type ReactNode } from 'react';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { startWithNothingOpen } from './failedStarts';
import styles from './shell.module.css';
import { initialState, useApp } from './state';
import { failure as texts } from './texts';

interface ErrorBoundaryProps {
  /** Whether the last starts have failed. If so, the user can choose between a normal start and one with nothing open. */
  keepsFailing: boolean;
  children: ReactNode;
}

/**
 * The outermost error boundary: shows the error and buttons to restart instead of a blank window. It uses no component
 * of the kit, since that may be what failed.
 */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { message: string | null }> {
  private hasRestarted = false;
  override state = {
    message: this.props.keepsFailing ? textsIn(contentLanguage())(texts.keepsFailing) : null,
  };

  static getDerivedStateFromError(error: unknown) {
    return { message: error instanceof Error ? error.message : '' };
  }

  /**
   * Renders the window again with its stored state. The second time it reloads the page, which also resets the
   * features.
   */
  private readonly restart = () => {
    if (this.hasRestarted) return location.reload();
    this.hasRestarted = true;
    useApp.setState(initialState(), true);
    this.setState({ message: null });
  };

  override render() {
    const { message } = this.state;
    if (message === null) return this.props.children;
    const t = textsIn(contentLanguage());
    return (
      <main className={styles.failure}>
        <h1>{t(texts.title)}</h1>
        <pre>{message}</pre>
        <button type="button" onClick={this.restart}>
          {t(texts.restart)}
        </button>
        {(this.props.keepsFailing || this.hasRestarted) && (
          <button type="button" onClick={startWithNothingOpen}>
            {t(texts.startWithNothingOpen)}
          </button>
        )}
      </main>
    );
  }
}
