import { useState } from 'react';
import { PrimaryButton } from '../kit/Button';
import type { Column } from '../kit/list/columns';
import { ListFilterBar } from '../kit/list/filters/ListFilterBar';
import { List } from '../kit/list/List';
import { matchesQuery } from '../kit/matches-query';
import { askPrompt, confirmDelete } from '../kit/pop-ups/ask';
import { RowMenu, RowMenuItem } from '../kit/pop-ups/RowMenu';
import { SectionTitle } from '../kit/SectionTitle';
import { StatusPill } from '../kit/StatusPill';
import { EmptyState, FailedState, LoadingState } from '../kit/states';
import { Tabs } from '../kit/Tabs';
import { pluralize } from '../lib/formats/plural';
import { useReturnTo } from '../records/page/use-return-to';
import { NewTemplateDialog } from './NewTemplateDialog';
import { OpenTemplate, type OpenTemplateInputs } from './OpenTemplate';
import { PROVIDED_TEMPLATES } from './provided-templates';
import type { TemplateListEntry } from './template-entry';
import { alreadyReported } from './template-operations';

type TemplateTab = 'mine' | 'provided';

type InvoiceTemplatesPanelProps = OpenTemplateInputs & {
  templates: TemplateListEntry[];
  canCreate: boolean;
  listLoading: boolean;
  listError?: string;
  onRetryList: () => void;
  tab: TemplateTab;
  onTab: (tab: TemplateTab) => void;
  openId: string | null;
  onOpenId: (id: string | null) => void;
};

const TABS = [
  { id: 'mine', label: 'My templates' },
  { id: 'provided', label: 'Provided templates' },
] as const;
const TEMPLATE_KIND_LABELS = { invoice: 'Invoice' };

const defaultMark = ({ live }: TemplateListEntry) => live && <StatusPill tone="success">Default</StatusPill>;
const nameOf = ({ name }: TemplateListEntry) => name;

const COLUMNS: Column<TemplateListEntry>[] = [
  {
    key: 'name',
    label: 'Name',
    cell: (entry) => (
      <>
        <span className="mr-1">{entry.name}</span> {defaultMark(entry)}
      </>
    ),
  },
  { key: 'kind', label: 'Type', width: 80, value: ({ kind }) => TEMPLATE_KIND_LABELS[kind] },
];
const SAMPLE_COLUMNS: Column<TemplateListEntry>[] = [
  ...COLUMNS,
  { key: 'creator', label: 'Created by', value: ({ createdBy }) => createdBy },
  { key: 'updated', label: 'Last updated', width: 132, value: ({ updatedAt }) => updatedAt },
];

/** The organization's invoice templates and the provided ones, or the editor of the open one. */
export function InvoiceTemplatesPanel(props: InvoiceTemplatesPanelProps) {
  const { templates, openId, onOpenId, listLoading } = props;
  const open = [...templates, ...PROVIDED_TEMPLATES].find(({ id }) => id === openId);
  const leaveTemplateEditor = () => onOpenId(null);
  // Back in the list, the focus returns to the template that was open.
  const [lastOpenId, setLastOpenId] = useState<string | null>(null);
  if (open && open.id !== lastOpenId) setLastOpenId(open.id);
  if (open) return <OpenTemplate key={open.id} {...props} entry={open} onBack={leaveTemplateEditor} />;
  return openId && listLoading ? (
    <LoadingState label="Loading this template…" />
  ) : (
    <TemplateList {...props} lastOpenId={lastOpenId} />
  );
}

function TemplateList(props: InvoiceTemplatesPanelProps & { lastOpenId: string | null }) {
  const { templates, canCreate, listLoading, listError, onRetryList, tab, onTab, onOpenId, onChange, server } = props;
  const [search, setSearch] = useState('');
  const [isCreating, setCreating] = useState(false);
  const holder = useReturnTo(props.lastOpenId);
  const isMine = tab === 'mine';
  const rows = (isMine ? templates : PROVIDED_TEMPLATES).filter(({ name, kind }) =>
    matchesQuery(search, name, TEMPLATE_KIND_LABELS[kind]),
  );

  async function duplicateTemplateEntry(templateId: number, name: string) {
    const answer = await askPrompt({
      title: 'Name the copy',
      defaultValue: `${name} copy`,
      confirmLabel: 'Duplicate',
      fieldLabel: 'Name',
    });
    const copy = answer && (await server?.onDuplicateTemplate(templateId, answer).catch(alreadyReported));
    if (copy) onOpenId(copy.id);
  }

  async function deleteTemplateEntry({ id, templateId, name }: TemplateListEntry) {
    if (!(await confirmDelete(name))) return;
    if (templateId) await server?.onDeleteTemplate(templateId).catch(alreadyReported);
    else onChange((list) => list.filter((entry) => entry.id !== id));
  }

  const setDefaultTemplateEntry = (templateId: number) => server?.onSetDefault(templateId).catch(alreadyReported);

  function menuOf(entry: TemplateListEntry) {
    const { id, templateId, name, live } = entry;
    const items = [
      { label: isMine ? 'Edit' : 'View', run: () => onOpenId(id) },
      templateId && { label: 'Duplicate', run: () => duplicateTemplateEntry(templateId, name) },
      isMine && !live && { label: 'Delete', run: () => deleteTemplateEntry(entry) },
      templateId && !live && { label: 'Set as default', run: () => setDefaultTemplateEntry(templateId) },
    ].filter((item) => !!item);
    return (
      <RowMenu label={`Actions for ${name}`}>
        {(close) =>
          items.map(({ label, run }) => (
            <RowMenuItem
              key={label}
              danger={label === 'Delete'}
              onClick={() => {
                close();
                void run();
              }}
            >
              {label}
            </RowMenuItem>
          ))
        }
      </RowMenu>
    );
  }

  const error = isMine && listError;
  const isLoading = isMine && listLoading;
  function drawList() {
    if (error) {
      return (
        <div role="alert">
          <FailedState title={`Your templates could not be loaded: ${error}`} why="" onRetry={onRetryList} />
        </div>
      );
    }
    if (isLoading) return <LoadingState label="Loading templates…" />;
    if (rows.length === 0) return <EmptyState title="No templates match that search." />;
    return (
      <List
        label="Templates"
        rows={rows}
        columns={server ? COLUMNS : SAMPLE_COLUMNS}
        nameOf={nameOf}
        onOpen={({ id }) => onOpenId(id)}
        actions={(entry) => <div data-controls>{menuOf(entry)}</div>}
        card={(entry) => ({
          title: entry.name,
          status: defaultMark(entry),
          meta: [TEMPLATE_KIND_LABELS[entry.kind], !server && entry.createdBy, !server && entry.updatedAt],
          actions: menuOf(entry),
        })}
      />
    );
  }

  return (
    <div ref={holder} className="space-y-4">
      <SectionTitle
        title="Templates"
        action={isMine && canCreate && <PrimaryButton onClick={() => setCreating(true)}>+ New template</PrimaryButton>}
      />
      <div className="*:px-1.5">
        <Tabs label="Templates" tabs={TABS} active={tab} onTab={onTab} />
      </div>
      <ListFilterBar
        search={search}
        onSearch={setSearch}
        searchPlaceholder="Search"
        resultLabel={error || isLoading ? undefined : pluralize(rows.length, 'result')}
      />
      {drawList()}
      {isCreating && (
        <NewTemplateDialog onUploadPdf={server?.onUploadPdf} onCreated={onOpenId} onClose={() => setCreating(false)} />
      )}
    </div>
  );
}
