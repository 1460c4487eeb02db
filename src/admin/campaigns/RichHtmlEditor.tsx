import type { ChainedCommands, Editor } from '@tiptap/core';
import { useEffect, useEffectEvent, useState } from 'react';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { askPrompt, type PromptOptions } from '../../kit/pop-ups/ask';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { withoutTables } from '../../lib/untrusted/pasted-html';
import { readUrl, typedLink } from '../../lib/untrusted/safe-link';
import { publicOrigin } from '../../lib/untrusted/token-link';

const EMPTY = '<p></p>';
const SURFACE =
  'min-h-70 space-y-3 rounded-b-lg p-4 text-base -outline-offset-2 [&_.ProseMirror-selectednode]:outline-2 [&_a]:text-accent-ink [&_a]:underline [&_h2]:font-semibold [&_h2]:text-xl [&_ol]:list-decimal [&_ol]:pl-6 [&_ul]:list-disc [&_ul]:pl-6';

const FORMATS: { label: string; name: string; toggle: (chain: ChainedCommands) => ChainedCommands }[] = [
  { label: 'H2', name: 'heading', toggle: (chain) => chain.toggleHeading({ level: 2 }) },
  { label: 'Bold', name: 'bold', toggle: (chain) => chain.toggleBold() },
  { label: 'Italic', name: 'italic', toggle: (chain) => chain.toggleItalic() },
  { label: 'List', name: 'bulletList', toggle: (chain) => chain.toggleBulletList() },
];

const loadEditorCode = () => import('./create-campaign-editor');

type RichHtmlEditorProps = { html: string; onChange: (html: string) => void; editable?: boolean };

/** Edits a fragment of HTML. Only an edit calls `onChange`; showing a body never does. */
export function RichHtmlEditor({ html, onChange, editable = true }: RichHtmlEditorProps) {
  const { value: code, error, reload } = useLoad(loadEditorCode, []);
  const [host, attach] = useState<HTMLElement | null>(null);
  const [editor, setEditor] = useState<Editor | null>(null);
  const [active, setActive] = useState<string[]>([]);
  const latest = useEffectEvent(() => ({ html, onChange }));

  useEffect(() => {
    if (!code || !host) return;
    const made = code.createCampaignEditor({
      element: host,
      content: latest().html || EMPTY,
      editable,
      editorProps: {
        attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': 'Body', class: SURFACE },
        transformPastedHTML: withoutTables,
      },
      onUpdate: ({ editor }) => latest().onChange(editor.getHTML()),
      onTransaction: ({ editor }) =>
        setActive([...FORMATS.map(({ name }) => name), 'link'].filter((name) => editor.isActive(name))),
    });
    setEditor(made);
    return () => made.destroy();
  }, [code, host, editable]);

  useEffect(() => {
    const wanted = html || EMPTY;
    if (!editor || editor.isDestroyed || editor.getHTML() === wanted) return;
    editor.chain().setMeta('addToHistory', false).setContent(wanted, { emitUpdate: false }).run();
  }, [editor, html]);

  return (
    <>
      {editor && editable && <Toolbar editor={editor} active={active} />}
      {error ? (
        <LoadFailure onRetry={reload}>{error}</LoadFailure>
      ) : (
        !editor && <LoadingState label="Loading editor…" />
      )}
      <div ref={attach} />
    </>
  );
}

/** Completes a typed address. In a mail, a page of this site needs the site's own address before its path. */
function addressInMail(typed: string) {
  if (!typed.startsWith('/')) return typedLink(typed);
  return readUrl(typed, publicOrigin())?.href ?? null;
}

function Toolbar({ editor, active }: { editor: Editor; active: string[] }) {
  const [isRefused, setRefused] = useState(false);
  const focused = () => editor.chain().focus();

  /** Gives an empty text for an emptied field, and null for a cancelled question or an address that leads nowhere. */
  async function askAddress(question: PromptOptions) {
    const typed = await askPrompt(question);
    const address = typed && addressInMail(typed);
    setRefused(typed !== null && address === null);
    return editor.isDestroyed ? null : address;
  }

  async function editLink() {
    const defaultValue = editor.getAttributes('link').href ?? 'https://';
    const href = await askAddress({
      title: 'Link URL',
      defaultValue,
      fieldLabel: 'URL',
      confirmLabel: 'Apply',
      required: false,
    });
    if (href === null) return;
    const link = focused().extendMarkRange('link');
    (href ? link.setLink({ href }) : link.unsetLink()).run();
  }

  async function insertImage() {
    const src = await askAddress({
      title: 'Image URL',
      defaultValue: 'https://',
      fieldLabel: 'URL',
      confirmLabel: 'Insert',
      placeholder: 'https://…',
    });
    if (src) focused().setImage({ src }).run();
  }

  return (
    <div className="grid gap-2 border-line border-b p-2">
      <div className="flex flex-wrap gap-1">
        {FORMATS.map(({ label, name, toggle }) => (
          <ToolbarButton
            key={name}
            label={label}
            active={active.includes(name)}
            onClick={() => toggle(focused()).run()}
          />
        ))}
        <ToolbarButton label="Link" active={active.includes('link')} onClick={editLink} />
        <ToolbarButton label="Image" onClick={insertImage} />
      </div>
      {isRefused && (
        <FormError>
          Use a full address that starts with https://, http://, mailto: or tel:, or a page of this site.
        </FormError>
      )}
    </div>
  );
}

const ToolbarButton = ({ label, onClick, active }: { label: string; onClick: () => void; active?: boolean }) => (
  <button
    type="button"
    aria-pressed={active}
    // The text keeps the focus, so that typing goes on at once.
    onMouseDown={(event) => event.preventDefault()}
    onClick={onClick}
    className="h-7 rounded-md px-2.5 font-medium text-ink-2 text-xs transition-colors hover:bg-press aria-pressed:bg-accent-soft aria-pressed:text-accent-ink max-md:h-9"
  >
    {label}
  </button>
);
