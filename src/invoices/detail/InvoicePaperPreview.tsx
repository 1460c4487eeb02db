import { useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { SandboxFrame } from '../../kit/SandboxFrame';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';

export function InvoicePaperPreview({ paper: { value: html, error, reload } }: { paper: Load<string> }) {
  const [drawn, setDrawn] = useState(html);
  return (
    // The frame asks for a layout several times while it starts. Containment keeps those from the rest of the page.
    <div className="relative mx-auto h-208 max-w-180 contain-layout contain-size">
      {error && (
        <p className="py-10 text-center text-ink-2">
          The paper could not be loaded. <LinkButton onClick={reload}>Try again</LinkButton>
        </p>
      )}
      {!error && html === undefined && <LoadingState label="Loading the paper…" />}
      {!error &&
        html !== undefined &&
        // A frame is white until it has drawn its document, so the old paper shows through it until then. A frame that is
        // hidden entirely would not begin to draw.
        [...new Set([drawn ?? html, html])].map((one, position) => (
          <SandboxFrame
            key={one}
            title={position === 0 ? 'Invoice' : 'New paper'}
            html={one}
            opensLinks
            onDrawn={() => setDrawn(one)}
            className={`absolute top-0 h-208 border-paper-line shadow-card sm:rounded-sm sm:border ${position === 0 ? '' : 'opacity-1'}`}
          />
        ))}
    </div>
  );
}
