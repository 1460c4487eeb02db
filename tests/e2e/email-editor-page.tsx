import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { PrimaryButton } from '../../src/kit/Button';
import { ConfirmHost } from '../../src/kit/pop-ups/ConfirmHost';
import { Dialog } from '../../src/kit/pop-ups/Dialog';
import { cleanHtml } from '../../src/lib/untrusted/clean-html';
import { EmailBodyEditor } from '../../src/records/email/EmailBodyEditor';
import { EmailRecipientsFields } from '../../src/records/email/EmailRecipientsFields';

/** The functions that the page exposes to tests. */
export type EditorPage = {
  cleanHtml: typeof cleanHtml;
  setValue: (value: string) => void;
  value: string;
  calls: number;
};

const page: EditorPage = { cleanHtml, setValue: () => {}, value: '', calls: 0 };
Object.assign(window, { editorPage: page });

function Page() {
  const [value, setValue] = useState('Hello Ana');
  const [to, onTo] = useState('');
  const [cc, onCc] = useState('');
  const [copySelf, onCopySelf] = useState(false);
  Object.assign(page, { setValue, value });
  const change = (html: string) => {
    page.calls++;
    setValue(html);
  };
  return (
    <>
      <Dialog title="Send invoice" onClose={() => {}} footer={<PrimaryButton>Send</PrimaryButton>}>
        <div className="space-y-3">
          <EmailRecipientsFields
            to={to}
            onTo={onTo}
            cc={cc}
            onCc={onCc}
            copySelf={copySelf}
            onCopySelf={onCopySelf}
            selfEmail="kim@x.co"
          />
          <EmailBodyEditor value={value} onChange={change} compact />
        </div>
      </Dialog>
      <ConfirmHost />
    </>
  );
}

createRoot(document.body.appendChild(document.createElement('div'))).render(<Page />);
