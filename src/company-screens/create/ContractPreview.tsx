import { canFramePdf, isPdfFile } from '../../files/local-file';
import { LocalWordPreview } from '../../files/preview/WordPreview';
import { useLoad } from '../../kit/use-load';
import { objectAddress } from '../../lib/untrusted/object-address';
import type { FormContract } from './company-form';

type ContractPreviewProps = { contract: FormContract | null; hint: string };

/** Shows the contract beside the form. On narrow screens it takes a strip above the form. */
export const ContractPreview = ({ contract, hint }: ContractPreviewProps) => (
  <div
    className={`flex min-h-0 min-w-0 shrink-0 flex-col border-line bg-sunken max-lg:border-b lg:flex-1 lg:border-r ${contract ? 'max-lg:h-1/3' : ''}`}
  >
    <p className="flex gap-2 px-5 py-2.5 text-xs">
      <span className="shrink-0 font-medium">Contract preview</span>
      <span title={contract?.fileName} className="truncate text-ink-2">
        {contract?.fileName}
      </span>
    </p>
    <Content file={contract?.file} text={contract?.text ?? ''} hint={hint} />
  </div>
);

function Content({ file, text, hint }: Pick<FormContract, 'file' | 'text'> & { hint: string }) {
  const pdf = file && isPdfFile(file) && canFramePdf() ? file : null;
  const { value: address } = useLoad(pdf && (async () => objectAddress(pdf)), [pdf], {
    release: (made) => URL.revokeObjectURL(made),
  });
  if (pdf)
    return address && <iframe title="Contract preview" src={`${address}#view=FitH`} className="min-h-0 flex-1" />;
  if (file && (/\.docx$/i.test(file.name) || file.type.includes('wordprocessingml'))) {
    return <LocalWordPreview file={file} />;
  }
  if (text.trim()) {
    return (
      <textarea
        readOnly
        aria-label="Contract preview"
        value={text}
        className="-outline-offset-2 min-h-0 flex-1 resize-none border-line border-t bg-panel px-5 py-4 leading-relaxed"
      />
    );
  }
  return <p className="px-5 pb-2.5 text-ink-2 max-lg:text-xs lg:m-auto lg:text-center">{hint}</p>;
}
