import { EmptyState, FailedState, LoadingState } from '../../kit/states';
import { type Load, useLoad } from '../../kit/use-load';

const ARTICLE = `mx-auto w-full max-w-3xl bg-paper p-5 font-[Georgia,serif] text-base text-paper-ink leading-relaxed shadow-card ring-1 ring-paper-line [overflow-wrap:anywhere] sm:p-12
  [&_:is(h1,h2,h3,h4,h5,h6)]:mt-5 [&_:is(h1,h2,h3,h4,h5,h6)]:mb-2 [&_:is(h1,h2,h3,h4,h5,h6)]:font-sans [&_:is(h1,h2,h3,h4,h5,h6)]:font-semibold [&_h1]:text-2xl [&_h2]:text-xl [&_h3]:text-lg
  [&_:is(p,ul,ol,table,blockquote)]:my-3 [&>:first-child]:mt-0! [&_:is(ul,ol)]:pl-6 [&_ol]:list-decimal [&_ul]:list-disc [&_a[href]]:underline
  [&_blockquote]:border-paper-line [&_blockquote]:border-l-2 [&_blockquote]:pl-4 [&_blockquote]:italic [&_img]:h-auto [&_img]:max-w-full
  [&_table]:block [&_table]:overflow-x-auto [&_:is(td,th)]:border [&_:is(td,th)]:border-paper-line [&_:is(td,th)]:px-2 [&_:is(td,th)]:py-1 [&_:is(td,th)]:[overflow-wrap:normal] [&_th]:bg-paper-line/50`;

/** Shows HTML from `wordToSafeHtml` as a page. */
const WordHtmlArticle = ({ html }: { html: string }) => (
  // biome-ignore lint/security/noDangerouslySetInnerHtml: `wordToSafeHtml` has cleaned it.
  <article className={ARTICLE} dangerouslySetInnerHTML={{ __html: html }} />
);

/** The converter and the sanitiser load with the first Word file. */
export const convertWord = async (bytes: ArrayBuffer) => (await import('./word-html')).wordToSafeHtml(bytes);

type WordViewProps = {
  html: Load<string>;
  /** The sentence that follows an error. */
  wayOut?: string;
  canRetry?: boolean;
};

export function WordView({ html: { value, error, reload }, wayOut, canRetry }: WordViewProps) {
  if (error) {
    const why = wayOut ? `${error} ${wayOut}` : error;
    return <FailedState title="Preview unavailable" why={why} onRetry={canRetry ? reload : undefined} />;
  }
  if (value === undefined) return <LoadingState label="Loading preview…" />;
  if (!value) return <EmptyState title="No preview" detail="This Word document has no readable text." />;
  return (
    <>
      <p className="mb-3 text-center text-ink-2 text-xs">
        Simplified view: numbers and proposed changes may differ from the file.
      </p>
      <WordHtmlArticle html={value} />
    </>
  );
}

async function readLocalFile(file: File) {
  if (/\.doc$/i.test(file.name)) throw new Error('Preview works for .docx. Export as .docx, or upload a PDF.');
  if (!/\.docx$/i.test(file.name) && !file.type.includes('wordprocessingml')) {
    throw new Error('Preview works for .docx files.');
  }
  return convertWord(await file.arrayBuffer());
}

/** The preview of a Word file that has not been uploaded yet. */
export function LocalWordPreview({ file }: { file: File }) {
  const html = useLoad(() => readLocalFile(file), [file.name, file.size, file.lastModified]);
  return (
    <div className="h-full min-h-0 flex-1 overflow-auto p-4">
      <WordView html={html} />
    </div>
  );
}
