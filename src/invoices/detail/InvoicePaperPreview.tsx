import { useEffect, useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { SandboxFrame } from '../../kit/SandboxFrame';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';

/** How long the paper stays hidden for a slow picture in it, in milliseconds. */
const PICTURE_WAIT = 400;

/** The frame is hidden until it has loaded: a visible frame is empty at first, and each step of its start is painted. */
export function InvoicePaperPreview({ paper: { value: html, error, reload } }: { paper: Load<string> }) {
  const [ready, setReady] = useState<string>();
  const isReady = html !== undefined && html === ready;
  useEffect(() => {
    if (html === undefined || isReady) return;
    const timer = setTimeout(() => setReady(html), PICTURE_WAIT);
    return () => clearTimeout(timer);
  }, [html, isReady]);
  return (
    // Containment keeps the frame's layouts from the rest of the page.
    <div className="mx-auto h-208 max-w-180 contain-layout contain-size">
      {error && (
        <p className="py-10 text-center text-ink-2">
          The paper could not be loaded. <LinkButton onClick={reload}>Try again</LinkButton>
        </p>
      )}
      {!error && !isReady && <LoadingState label="Loading the paper…" />}
      {html !== undefined && (
        <SandboxFrame
          title="Invoice"
          html={html}
          opensLinks
          hidden={!isReady}
          onReady={() => setReady(html)}
          className="h-208 border-paper-line shadow-card sm:rounded-sm sm:border"
        />
      )}
    </div>
  );
}
