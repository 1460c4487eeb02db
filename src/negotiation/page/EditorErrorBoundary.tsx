import { Component, type ReactNode } from 'react';

type Props = { resetKey: string; fallback: ReactNode; children: ReactNode };

/** Keeps a failure of the editor from taking the whole review with it. A new `resetKey` tries again. */
export class EditorErrorBoundary extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidUpdate({ resetKey }: Props) {
    if (this.state.failed && resetKey !== this.props.resetKey) this.setState({ failed: false });
  }

  override render() {
    return this.state.failed ? this.props.fallback : this.props.children;
  }
}
