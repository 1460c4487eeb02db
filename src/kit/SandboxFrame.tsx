type SandboxFrameProps = {
  title: string;
  html: string;
  /** Lets links open in a new window. Without `opensLinks`, the document has no permission at all. */
  opensLinks?: boolean;
  className?: string;
};

/** Shows HTML from outside on white paper. The document runs no script and can't reach the page around it. */
export const SandboxFrame = ({ title, html, opensLinks = false, className = '' }: SandboxFrameProps) => (
  <iframe
    title={title}
    srcDoc={html}
    sandbox={opensLinks ? 'allow-popups allow-popups-to-escape-sandbox' : ''}
    className={`block w-full bg-paper ${className}`}
  />
);
