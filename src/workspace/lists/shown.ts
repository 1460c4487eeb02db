import { canSeeShared, fullName, viewerIdFor } from '../../state/sharing';
import { derived } from '../derived';
import type { ListName, State } from '../state';

// What counts as the workspace's records: the server's lists, or the sample's data.

export const companiesShown = ({ server, lists, data }: State) =>
  server ? lists.directory.value.companies : data.companies;
export const invoicesShown = ({ server, lists, data }: State) => (server ? lists.invoices.value : data.invoices);
export const billsShown = ({ server, lists, data }: State) => (server ? lists.bills.value : data.bills);
export const approvalsShown = ({ server, lists, data }: State) => (server ? lists.approvals.value : data.approvals);

export const viewer = derived(
  [({ server }) => server?.me.user.id, ({ data }) => data.user, ({ data }) => data.teamMembers],
  (meId, user, members) => ({ id: viewerIdFor(meId, user, members), name: fullName(user) }),
);

/** The projects that the person may see. The sample shows none. */
export const worksShown = derived([({ lists }) => lists.works.value, viewer], (works, person) =>
  works.filter((work) => canSeeShared(work, person)),
);

/** Nothing of a list has arrived yet: it is no sign that there is nothing. */
export const isArriving = ({ server, lists }: State, ...names: ListName[]) =>
  server !== null && names.some((name) => ['waiting', 'loading'].includes(lists[name].state));
