import { Component, type ReactNode } from 'react';
import { CrashReporter } from '../platform/crash';

type Props = {
  children: ReactNode;
  /** What is shown instead; `again` draws the children anew. */
  instead: (again: () => void) => ReactNode;
};

/** Keeps a failure while drawing within its screen: the rest of the app, alerts above all, goes on. */
export class Boundary extends Component<Props, { failed: boolean }> {
  state = { failed: false };

  static getDerivedStateFromError = () => ({ failed: true });

  componentDidCatch(error: Error & { isPassing?: boolean }) {
    if (error.isPassing) this.again();
    else CrashReporter.report(error);
  }

  private readonly again = () => this.setState({ failed: false });

  render() {
    return this.state.failed ? this.props.instead(this.again) : this.props.children;
  }
}
