import { useState } from 'react';
import { isVendor } from '../../companies/company-rules';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { AiExtractReading } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { isEqual } from '../../lib/is-equal';
import type { TokenGetter } from '../../lib/requests/api';
import { mergeEdits } from '../../lib/requests/same-record';
import { ShareAccessEditor } from '../../records/sharing/ShareAccessEditor';
import { useViewer } from '../../records/use-viewer';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { normalizeRole } from '../../state/roles';
import { sharePeopleFor } from '../../state/sharing';
import { defaultVendorLoginRole, listRoles, vendorLoginRoles } from '../../team/role-api';
import { BillingPlanBlocks } from './BillingPlanBlocks';
import { Addresses, Basics, BillingDefaults, ClientContacts, VendorContact } from './CompanyFields';
import { CompanyRoles } from './CompanyRoles';
import { ContractPreview } from './ContractPreview';
import { ContractSource } from './ContractSource';
import { type CompanyForm, filledFromContract, withContract } from './company-form';
import { firstObstacle, inputOf, type NewCompanyInput, type Obstacle } from './company-input';
import { withDefaultEstimates } from './plan-blocks';
import { useContractReading } from './use-contract-reading';

type CreateCompanyDialogProps = {
  /** What stands in the form at first. The terms of the invoice template may arrive later. */
  start: CompanyForm;
  /** Why the server refused the form in `start`. */
  refusal?: string;
  /** A contract that is read as soon as the dialog opens. */
  seedContractFile?: File;
  /** Absent in the sample workspace, which reads no contracts and invites nobody. */
  getToken?: TokenGetter;
  user: WorkspaceUser;
  members: TeamMember[];
  canAssignTeammateRoles: boolean;
  /** Also gets the form, so that the dialog can open again with it when the company is refused. */
  onCreate: (input: NewCompanyInput, form: CompanyForm) => void;
  onClose: (form: CompanyForm) => void;
};

const TITLES = { supplier: 'New vendor', customer: 'New client', both: 'New company' };

/** Creates a client or a vendor, typed in or read from a contract that stays in view beside the form. */
export function CreateCompanyDialog(props: CreateCompanyDialogProps) {
  const { start, refusal, getToken, user, members, canAssignTeammateRoles, onCreate, onClose } = props;
  const [form, setForm] = useState(start);
  const [begun, setBegun] = useState(start);
  if (!isEqual(start, begun)) {
    setBegun(start);
    setForm(mergeEdits({ shown: begun, typed: form, stored: start }).value);
  }
  const [obstacle, setObstacle] = useState<Obstacle | undefined>(refusal ? { message: refusal } : undefined);
  const viewer = useViewer(user, members);
  const people = sharePeopleFor(members, viewer, normalizeRole(user.role));
  const isVendorOnly = form.type === 'supplier';

  function onChange(changes: Partial<CompanyForm>) {
    setForm((now) => ({ ...now, ...changes }));
    setObstacle(undefined);
  }
  const reading = useContractReading(props.seedContractFile, {
    getToken,
    language: form.extract.language,
    onContract(contract, isPasted) {
      setForm((now) => withContract(now, contract, isPasted));
      setObstacle(undefined);
    },
    onRead: (draft) => setForm((now) => filledFromContract(now, draft, members)),
  });
  const column = useKeptFocus<HTMLDivElement>(reading.isReading);

  const offersLogin = getToken !== undefined && isVendor(form);
  const loginRoles = useLoad(
    offersLogin ? async () => vendorLoginRoles(await listRoles(getToken), { canAssignTeammateRoles }) : null,
    [getToken, canAssignTeammateRoles],
    {
      onLoaded(roles) {
        const first = String(defaultVendorLoginRole(roles)?.id ?? '');
        setForm((now) => ({ ...now, inviteRoleId: now.inviteRoleId || first }));
      },
    },
  );

  function confirmCreateCompany(checked: CompanyForm) {
    const found = firstObstacle(checked, getToken !== undefined);
    setForm(checked);
    setObstacle(found);
    if (!found) onCreate(inputOf(checked, viewer.id, people), checked);
  }

  // The options stay for the next company, and the role is chosen by itself.
  const { extract, inviteRoleId } = form;
  const isUnsaved = refusal !== undefined || !isEqual(form, { ...start, extract, inviteRoleId });
  const fields = { form, onChange };
  return (
    <Dialog
      size="full"
      title={TITLES[form.type]}
      isUnsaved={isUnsaved}
      onClose={() => onClose(form)}
      firstFocus={(dialog) => dialog.querySelector<HTMLElement>('input[name=name]') ?? dialog}
      footer={
        <>
          {!reading.isReading && obstacle && 'message' in obstacle && (
            <div className="flex min-w-0 basis-full justify-end *:max-lg:grow lg:flex-1">
              <FormError>{obstacle.message}</FormError>
            </div>
          )}
          <SecondaryButton onClick={() => onClose(form)}>Cancel</SecondaryButton>
          {!reading.isReading && (
            <PrimaryButton disabled={!form.name.trim()} onClick={() => confirmCreateCompany(form)}>
              Create company
            </PrimaryButton>
          )}
        </>
      }
    >
      <div className="flex min-h-0 flex-1 max-lg:flex-col">
        <ContractPreview
          contract={form.contract}
          hint={`Upload a contract to preview it here${isVendorOnly ? '' : ' while you edit the plan'}.`}
        />
        <div
          ref={column}
          className="relative min-h-0 divide-y divide-line overflow-y-auto overscroll-contain px-5 outline-none max-lg:flex-1 lg:w-156"
        >
          {reading.isReading ? (
            <div className="py-5">
              <AiExtractReading fileName={form.contract?.fileName} label="Reading contract…" />
            </div>
          ) : (
            <>
              <CompanyRoles
                {...fields}
                loginRoles={offersLogin ? loginRoles : undefined}
                onRefuse={(message) => setObstacle({ message })}
              />
              <ContractSource {...fields} reading={reading} getToken={getToken} />
              {!isVendorOnly && (
                <BillingPlanBlocks
                  plan={form.plan}
                  onChange={(plan) => onChange({ plan })}
                  members={members}
                  terms={form.terms}
                  currency={form.currency}
                />
              )}
              <Basics {...fields} members={members} hasNotes={!getToken} />
              {isVendorOnly ? <VendorContact {...fields} /> : <ClientContacts {...fields} />}
              <Addresses {...fields} />
              <BillingDefaults {...fields} />
              <div className="py-4">
                <ShareAccessEditor
                  noun="client"
                  visibility={form.visibility}
                  onVisibility={(visibility) => onChange({ visibility })}
                  people={people}
                  grants={form.grants}
                  onGrants={(grants) => onChange({ grants })}
                  lockedIds={[viewer.id, form.ownerId]}
                />
              </div>
            </>
          )}
        </div>
      </div>
      {obstacle && 'question' in obstacle && (
        <ConfirmModal
          tone="accent"
          title="Use 30 days for milestones?"
          message={obstacle.question}
          confirmLabel="Use 30 days"
          cancelLabel="Go back"
          onConfirm={() => confirmCreateCompany({ ...form, plan: withDefaultEstimates(form.plan) })}
          onCancel={() =>
            setObstacle({ message: 'Add an estimated time for each milestone, or confirm the 30-day default.' })
          }
        />
      )}
    </Dialog>
  );
}
