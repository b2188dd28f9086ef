import { Component, type ReactNode } from 'react';
import styles from './shell.module.css';
import { initialState, useApp } from './state';

interface Failure {
  hasError: boolean;
  error: unknown;
}

const whole: Failure = { hasError: false, error: null };

/** Keeps a failing view from blanking the window. Its texts don't depend on anything that may have failed. */
export class ErrorBoundary extends Component<{ children: ReactNode }, Failure> {
  override state = whole;

  static getDerivedStateFromError(error: unknown): Failure {
    return { hasError: true, error };
  }

  /** Begins with what is stored: the state in which the window failed would only make it fail again. */
  private readonly restart = () => {
    useApp.setState(initialState(), true);
    this.setState(whole);
  };

  override render() {
    const { hasError, error } = this.state;
    if (!hasError) return this.props.children;
    return (
      <main className={styles.failure}>
        <h1>Erreur inattendue</h1>
        <pre>{error instanceof Error ? error.message : ''}</pre>
        <button type="button" onClick={this.restart}>
          Recharger
        </button>
      </main>
    );
  }
}
