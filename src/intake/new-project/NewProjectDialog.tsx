/*
 * Holds the form for a new project, checks it and has it created. A press of the create button
 * asks `refusedPart` first, and only a form without a refused part goes on through `save` to
 * `create`, which settles the client and then takes the local or the live path. The form state is
 * shared with the reading hook, which gets `setForm` to change it. The `attempts` ref outlasts a
 * failed press, so that a retry picks up the client and the start time of the earlier one.
 */
import { useRef, useState } from 'react';
import { listCompanies, toPlatformCompany } from '../../companies/company-list';
import { isOfAudience, termsOfNewClient } from '../../companies/company-rules';
import type { SlackSubject } from '../../connections/slack/link-api';
import { mayLinkSlack } from '../../connections/slack/slack-api';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { AiExtractReading } from '../../kit/states';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { isEqual } from '../../lib/is-equal';
import { answerOrReason } from '../../lib/requests/answer-or-reason';
import type { TokenGetter } from '../../lib/requests/api';
import { ShareAccessEditor } from '../../records/sharing/ShareAccessEditor';
import { useViewer } from '../../records/use-viewer';
import type { PlatformCompany } from '../../state/company';
import type { PlatformData } from '../../state/data';
import { normalizeRole } from '../../state/roles';
import { canSeeShared, grantsToSave, sharePeopleFor } from '../../state/sharing';
import type { PlatformWork } from '../../state/work';
import { AskForApproval } from '../../work/plan/AskForApproval';
import { PaymentItemsEditor } from '../../work/plan/PaymentItemsEditor';
import { currencyOf } from '../../work/work-facts';
import { type Attempts, createProjectLive, createProjectLocally, type NewProject } from './create-project';
import { ProjectFields } from './ProjectFields';
import {
  blankProject,
  NEW_CLIENT,
  PROBLEMS,
  type ProjectForm,
  type ProjectPart,
  reconcileClientChoice,
  refusedPart,
  withDocuments,
  withPaymentDays,
  withTyped,
} from './project-form';
import { type ReadingChoices, ReadingSection } from './ReadingSection';
import { useProjectReading } from './use-project-reading';

/** The choices that last from one opening of the dialog to the next. */
export type KeptProjectChoices = ReadingChoices & { askForApproval: boolean };
const FIRST_CHOICES: KeptProjectChoices = { askForApproval: false, language: '', pasteOpen: false, pasteText: '' };

type NewProjectDialogProps = {
  data: PlatformData;
  liveCompanies: PlatformCompany[];
  defaultCompanyId?: string | null;
  mayAddClient: boolean;
  /** Whether the person's role hides all clients. */
  hidesClients?: boolean;
  /** Without `getToken`, nothing is read and the project is created in `data`. */
  getToken: TokenGetter | undefined;
  /**
   * The dialog keeps no copy of these choices. The parent has to store what `onKept` gives it and
   * pass it back here, or a ticked box would not show as ticked.
   */
  kept: KeptProjectChoices | undefined;
  onKept: (kept: KeptProjectChoices) => void;
  onClose: () => void;
  onCreated: (data: PlatformData, workId: string) => void;
  /**
   * The project exists even when `problems` is set. The text tells what failed beside it, such as
   * a file that was not uploaded.
   */
  onLiveCreated: (work: PlatformWork, problems?: string) => void;
  /** A company was created or changed on the server. */
  onLiveCompanyCreated: () => void;
  onOfferSlackLink?: (subject: SlackSubject) => void;
};

/** The reading replaces the form, and with it the control that had the focus. */
const focusDialog = (inside: HTMLElement | null) => inside?.closest<HTMLElement>('[role=dialog]')?.focus();

/** Creates a project, by hand or from a contract. Mount it only while open. */
export function NewProjectDialog(props: NewProjectDialogProps) {
  const { data, liveCompanies, defaultCompanyId, getToken, kept = FIRST_CHOICES, onLiveCompanyCreated } = props;
  const viewer = useViewer(data.user, data.teamMembers);
  const role = normalizeRole(data.user.role);
  const people = sharePeopleFor(data.teamMembers, viewer, role);
  // Companies of every type that the viewer may see. They serve the links and the currency, while
  // `clients` below is narrowed to what can be the primary client.
  const companies = liveCompanies.filter((company) => canSeeShared(company, viewer));
  // Takes the list as an argument because `withKnownClient` runs it again on a freshly loaded one.
  // Cutting each company to three fields also keeps the comparison of `form.clients` below from
  // reacting to changes in its other fields.
  const clientsAmong = (all: PlatformCompany[]) =>
    all
      .filter((company) => isOfAudience('clients', company) && canSeeShared(company, viewer))
      .map(({ id, name, billingAddress }) => ({ id, name, billingAddress }));
  const clients = clientsAmong(liveCompanies);

  // The initializer runs in the first render only, so `blank` stays the yardstick for unsaved
  // changes while the form moves on. It also means that a later change of `mayAddClient` does not
  // reach an open dialog.
  const [blank] = useState(() => ({
    ...blankProject(clients, defaultCompanyId, { userId: viewer.id, name: viewer.name, role }),
    mayAddClient: props.mayAddClient,
  }));
  const [form, setForm] = useState(blank);
  // State is set during the render, so React renders again at once with the new list. `clients` is
  // a new array each time, which is why it is compared by value: with `!==` this would never
  // settle. For the same reason the reconciled form has to carry the new `clients`.
  if (!isEqual(form.clients, clients)) setForm(reconcileClientChoice(form, clients, defaultCompanyId));
  const reading = useProjectReading(setForm, getToken, kept.language);
  const { busy, error, save } = useSaving();
  /** The part of the form because of which the last press has sent nothing. */
  const [refused, setRefused] = useState<ProjectPart>();
  // A ref, because `createProjectLive` writes into this very object while it runs. The client's id
  // is noted there before a later step can fail, and `close` reads it without waiting for a
  // render.
  const attempts = useRef<Attempts>({});
  /** The client that a refused attempt has left behind. */
  const [createdClient, setCreatedClient] = useState('');
  const isMounted = useIsMounted();

  // Works on the latest form rather than the one of this render, so that a change made by the
  // reading in the meantime is not overwritten.
  const change = (changes: Partial<ProjectForm>) => setForm((now) => withTyped(now, changes));
  // Only the 'document' step hides the form, and the create button with it. During the 'terms'
  // step the form stays open to typing.
  const isHidden = reading.step === 'document';
  // Spreads over the whole set, so the parent gets complete choices even from the first change:
  // ticking approval on an untouched set gives `askForApproval: true` with an empty language and a
  // closed paste box.
  const keep = (changes: Partial<KeptProjectChoices>) => props.onKept({ ...kept, ...changes });
  const others = companies.filter(({ id }) => id !== form.choice);
  // A contract's own terms go first.
  const newClientTerms = { ...termsOfNewClient(data.invoiceTemplate), ...form.newClientTerms };
  const currency = form.choice === NEW_CLIENT ? newClientTerms.currency : currencyOf(form.choice, companies);
  // Passed to both the access editor and `grantsToSave`, so that the screen and the saved grants
  // treat the same people as locked. The same id stands here twice when the viewer is the owner.
  const lockedIds = [viewer.id, form.ownerId];
  const ownerName = people.find(({ id }) => id === form.ownerId)?.name ?? viewer.name;

  // `client` is set from its creation on the server until `createProjectLive` has succeeded and
  // cleared it. Finding one here means that an attempt failed or is still running, and the
  // workspace may not know of the client yet.
  function reportClient() {
    if (attempts.current.client) onLiveCompanyCreated();
  }
  function close() {
    reportClient();
    props.onClose();
  }

  /** A client that is there already is not added again. A colleague may have added it since the dialog opened. */
  async function withKnownClient(project: NewProject): Promise<NewProject> {
    // The stored name was trimmed, so this one is too. A client added by an earlier attempt must
    // stay a new client: if it were found in the list and chosen by id, the retry would skip
    // setting its access and would offer no Slack channel for it.
    const isAdded = attempts.current.client?.name === project.newClientName.trim();
    if (project.choice !== NEW_CLIENT || isAdded) return project;
    // Without a token, or when the list request brings no answer, `latest` is undefined and the
    // companies the dialog already has are used instead.
    const latest = getToken && (await answerOrReason(listCompanies(getToken))).answer?.map(toPlatformCompany);
    return { ...project, choice: reconcileClientChoice(project, clientsAmong(latest ?? liveCompanies)).choice };
  }

  async function create(given: NewProject) {
    const project = await withKnownClient(given);
    if (!getToken) {
      const created = createProjectLocally(data, project);
      return props.onCreated(created.data, created.workId);
    }
    const { work, problems, slackSubject } = await createProjectLive(
      project,
      attempts.current,
      getToken,
      onLiveCompanyCreated,
    ).catch((failure) => {
      // Shown as a hint beside the name field, where a changed name would add a second client on
      // the next press.
      setCreatedClient(attempts.current.client?.name ?? '');
      // If the dialog was closed during the request, no later `close` will report the client, so
      // it is done here.
      if (!isMounted.current) reportClient();
      // Thrown on so that `save` learns of the failure and the lines below do not run without a
      // work.
      throw failure;
    });
    // The project is handed over first, so that it does not wait for the Slack request below.
    props.onLiveCreated(work, problems);
    if (slackSubject && (await mayLinkSlack(getToken))) props.onOfferSlackLink?.(slackSubject);
  }

  function submitNewProject() {
    const part = refusedPart(form);
    // Set even when nothing is refused, which clears the message of the press before.
    setRefused(part);
    if (part) return;
    // Filtering `others` drops a ticked company that has since become the primary client: with 'a'
    // and 'b' ticked and 'a' chosen, only 'b' is linked.
    const linked = others
      .filter(({ id }) => form.linkedIds.includes(id))
      .map(({ id, name, type }) => ({ id, name, type }));
    // Undefined for a public project, and `createProjectLive` then makes no access request for the
    // work or its new client.
    const access = form.visibility === 'private' ? grantsToSave(lockedIds, form.grants, people) : undefined;
    void save(() =>
      create({ ...form, newClientTerms, ownerName, askForApproval: kept.askForApproval, linked, access }),
    );
  }

  // A refused part hides the error of an earlier save. Its message is worked out from the current
  // form at each render, but the refusal itself lasts until the next press.
  const shownError = refused ? PROBLEMS[refused](form) : error;
  return (
    <Dialog
      title="New project"
      detail="Starts in Agreements unless you choose another status."
      size="lg"
      busy={busy}
      // The clients on offer, and with them the first choice, may arrive later.
      isUnsaved={!isEqual({ ...form, clients: blank.clients, choice: blank.choice }, blank)}
      onClose={close}
      escapesWhileBusy
      footer={
        <>
          <SecondaryButton disabled={busy} onClick={close}>
            Cancel
          </SecondaryButton>
          {!isHidden && (
            <PrimaryButton busy={busy} onClick={submitNewProject}>
              {busy ? 'Creating…' : 'Create project'}
            </PrimaryButton>
          )}
        </>
      }
    >
      {isHidden ? (
        <div key="reading" ref={focusDialog}>
          <AiExtractReading fileName={form.contractName} />
        </div>
      ) : (
        <div className="grid grid-cols-1 gap-4 pb-1">
          {shownError && (
            // The error sticks to the top, so that it is seen from the end of the form too.
            <div className="sticky top-0 z-sticky -my-2 bg-raised py-2">
              <FormError>{shownError}</FormError>
            </div>
          )}
          <ReadingSection
            form={form}
            reading={reading}
            getToken={getToken}
            choices={kept}
            onChoices={keep}
            onDocuments={(files) => setForm((now) => withDocuments(now, files))}
            onRemoveDocument={(file) => change({ documents: form.documents.filter((other) => other !== file) })}
          />
          <ProjectFields
            form={form}
            others={others}
            people={people}
            createdClient={createdClient}
            currency={currency}
            hidesClients={props.hidesClients}
            onChange={change}
            onDates={(before) => setForm((now) => withPaymentDays(now, before))}
          />
          <hr className="border-line" />
          <PaymentItemsEditor
            plan={form.plan}
            onChange={(plan) => change({ plan })}
            workAmount={form.amount ?? 0}
            currency={currency}
          />
          <AskForApproval checked={kept.askForApproval} onChange={(askForApproval) => keep({ askForApproval })} />
          <hr className="border-line" />
          <ShareAccessEditor
            noun="work"
            people={people}
            lockedIds={lockedIds}
            visibility={form.visibility}
            onVisibility={(visibility) => change({ visibility })}
            grants={form.grants}
            onGrants={(grants) => change({ grants })}
          />
        </div>
      )}
    </Dialog>
  );
}
