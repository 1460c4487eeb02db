import { LinkButton } from '../../kit/Button';
import { SandboxFrame } from '../../kit/SandboxFrame';
import { LoadingState } from '../../kit/states';
import type { Load } from '../../kit/use-load';

export function InvoicePaperPreview({ paper: { value: html, error, reload } }: { paper: Load<string> }) {
  return (
    // The frame asks for a layout several times while it starts. Containment keeps those from the rest of the page.
    <div className="mx-auto h-208 max-w-180 contain-layout contain-size">
      {error && (
        <p className="py-10 text-center text-ink-2">
          The paper could not be loaded. <LinkButton onClick={reload}>Try again</LinkButton>
        </p>
      )}
      {!error && html === undefined && <LoadingState label="Loading the paper…" />}
      {html !== undefined && (
        <SandboxFrame
          title="Invoice"
          html={html}
          opensLinks
          className="h-208 border-paper-line shadow-card sm:rounded-sm sm:border"
        />
      )}
    </div>
  );
}
