type SandboxFrameProps = {
  title: string;
  html: string;
  /** Lets links open in a new window. Without `opensLinks`, the document has no permission at all. */
  opensLinks?: boolean;
  /** With `onLoad`, the page may read the document, to measure it. The document must then never be allowed scripts. */
  onLoad?: (frame: HTMLIFrameElement) => void;
  /** Called when the document has been drawn. Unlike `onLoad`, it gives the page no right to read it. */
  onDrawn?: () => void;
  className?: string;
};

/** A frame is white for some moments after it has loaded, and no event tells when it is drawn. */
const DRAWING_MS = 300;

/** Shows HTML from outside on white paper. The document runs no script and can't reach the page around it. */
export const SandboxFrame = ({
  title,
  html,
  opensLinks = false,
  onLoad,
  onDrawn,
  className = '',
}: SandboxFrameProps) => (
  <iframe
    title={title}
    srcDoc={html}
    sandbox={`${onLoad ? 'allow-same-origin ' : ''}${opensLinks ? 'allow-popups allow-popups-to-escape-sandbox' : ''}`}
    onLoad={({ currentTarget }) => {
      onLoad?.(currentTarget);
      if (onDrawn) setTimeout(onDrawn, DRAWING_MS);
    }}
    className={`block w-full bg-paper ${className}`}
  />
);
