import { Component, type ReactNode } from 'react';
import { contentLanguage } from '../core/i18n/language';
import { textsIn } from '../core/i18n/texts';
import { startWithNothingOpen } from './failedStarts';
import styles from './shell.module.css';
import { initialState, useApp } from './state';
import { failure as texts } from './texts';

interface ErrorBoundaryProps {
  /** The last starts came to nothing: the sailor is asked before the next try. */
  keepsFailing: boolean;
  children: ReactNode;
}

/** Keeps a failing window from being blank. What it shows depends on nothing that may have failed. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { message: string | null }> {
  private hasRestarted = false;
  override state = {
    message: this.props.keepsFailing ? textsIn(contentLanguage())(texts.keepsFailing) : null,
  };

  static getDerivedStateFromError(error: unknown) {
    return { message: error instanceof Error ? error.message : '' };
  }

  /** Begins with what is stored: the state in which the window failed would only make it fail again. */
  private readonly restart = () => {
    if (this.hasRestarted) return location.reload(); // the fault lies in what a feature holds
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
