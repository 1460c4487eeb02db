import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../src/auth/AuthProvider';
import { listCompanies, toPlatformCompany } from '../src/companies/company-list';
import type { CustomerRights } from '../src/invoices/editor/customer/save-customer';
import { InvoiceEditor } from '../src/invoices/editor/InvoiceEditor';
import type { InvoiceEditorSeed } from '../src/invoices/editor/invoice-form';
import { invoiceRowFromApi, listInvoices } from '../src/invoices/invoice-list';
import type { TokenGetter } from '../src/lib/requests/api';
import type { PlatformCompany } from '../src/state/company';
import { PLATFORM_SEED } from '../src/state/sample/seed';
import { listInvoiceTemplates } from '../src/templates/invoice-template-list';
import { listWorks, toPlatformWork } from '../src/work/work-list';
import { createStandIn } from '../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from './session';

type StandIn = ReturnType<typeof createStandIn>;
type Answer = Response | Promise<Response> | undefined;

/** Answers some requests in place of the stand-in. */
export function answering(answer: (path: string, ask: RequestInit | undefined, pass: typeof fetch) => Answer) {
  // Taken at the time of the call, so several calls stack up and the latest is asked first. A call
  // before `openInvoiceEditor` has no effect there, as that sets a `fetch` of its own.
  const pass = fetch;
  // Only a plain `undefined` passes the request on. A promise counts as an answer whatever it
  // resolves to, so an async `answer` must call `pass` itself.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => answer(path, ask, pass) ?? pass(path, ask));
}
/** Offers two accounts to receive an invoice. */
export const withTwoAccounts = () =>
  answering((path) =>
    path.endsWith('/stripe/choices')
      ? Response.json([
          { id: 1, nickname: 'Main', primary: true },
          { id: 2, nickname: 'Events', primary: false },
        ])
      : undefined,
  );

/**
 * Opens the editor for a new invoice of the first customer, or of what `seed` says. `prepare` runs before, and `changes`
 * are made to that customer. The test file must mock the build settings and take back its stubs.
 */
export async function openInvoiceEditor(
  prepare?: (standIn: StandIn, templateId: number, getToken: TokenGetter) => unknown,
  changes: Partial<PlatformCompany> = {},
  rights: Partial<CustomerRights> = {},
  seed?: InvoiceEditorSeed,
) {
  const standIn = createStandIn();
  const patches: unknown[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // Every PATCH must carry a JSON body, or the parsing throws inside `fetch`.
    if (ask?.method === 'PATCH') patches.push(JSON.parse(String(ask.body)));
    return standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // Read before `prepare`, so invoices that `prepare` makes are among those that `created`
  // returns.
  const before = new Set((await listInvoices(getToken)).map(({ id }) => id));
  const [customer, ...others] = (await listCompanies(getToken)).map(toPlatformCompany);
  const liveCompanies = customer ? [{ ...customer, ...changes }, ...others] : [];
  const liveWorks = (await listWorks(getToken)).map(toPlatformWork);
  await prepare?.(standIn, (await listInvoiceTemplates(getToken))[0]?.id ?? 0, getToken);
  // Read again after `prepare`, so that the editor knows the invoices that were made there.
  const invoices = (await listInvoices(getToken)).map(invoiceRowFromApi);
  const host = { onClose: vi.fn(), onToast: vi.fn(), onCompanyCreated: vi.fn() };
  const ignored = { onRun() {}, onApply() {}, onLiveChanged() {}, onOpenInvoice() {} };
  const editor = (editingInvoiceId?: string) => (
    <AuthContext value={{ getToken } as unknown as AuthContextValue}>
      <InvoiceEditor
        key={editingInvoiceId}
        editingInvoiceId={editingInvoiceId}
        data={PLATFORM_SEED}
        seed={seed ?? { companyId: customer?.id }}
        customerRights={{ maySee: true, mayManage: true, ...rights }}
        liveCompanies={liveCompanies}
        liveWorks={liveWorks}
        invoices={invoices}
        {...host}
        {...ignored}
      />
    </AuthContext>
  );
  const { rerender } = render(editor());
  // The id is also the editor's key, so another invoice mounts a fresh editor instead of keeping
  // the old form's state. For id 5 it is `live-5`.
  const reopen = (id?: number) => rerender(editor(`live-${id}`));
  const user = userEvent.setup();
  async function press(name: string | RegExp) {
    const button = await screen.findByRole('button', { name });
    // The selector also covers a button in a disabled fieldset, whose own `disabled` property
    // stays false. Without the wait, a click during loading would be lost.
    await waitFor(() => expect(button.matches(':disabled')).toBe(false));
    await user.click(button);
  }
  async function fill(label: string, text: string) {
    // Clearing leaves the focus in the field, and that is where the paste goes. The text arrives
    // in one event, not key by key.
    await user.clear(screen.getByLabelText(label));
    await user.paste(text);
  }
  async function read(text: string) {
    // Opens the paste box only if it is not there yet, so a test can read several texts in a row.
    if (!screen.queryByLabelText(/^Paste a/)) await press('Paste text');
    await user.clear(screen.getByLabelText(/^Paste a/));
    await user.paste(text);
    await press('Extract from paste');
  }
  async function choose(field: string, option: string | RegExp) {
    await user.click((await screen.findAllByLabelText(field))[0] as HTMLElement);
    await user.click(await screen.findByRole('option', { name: option }));
  }
  const created = async () => (await listInvoices(getToken)).filter(({ id }) => !before.has(id));
  const closed = () => waitFor(() => expect(host.onClose).toHaveBeenCalled());
  return {
    standIn,
    getToken,
    customer,
    host,
    user,
    press,
    fill,
    choose,
    read,
    created,
    closed,
    reopen,
    patches,
  };
}
