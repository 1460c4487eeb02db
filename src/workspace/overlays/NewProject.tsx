import { NewProjectDialog } from '../../intake/new-project/NewProjectDialog';
import { takeWorks } from '../actions/works';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { openWork } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

const close = (w: Workspace) => w.setState({ createDialog: null });

function openCreated(w: Workspace, id: string, problems?: string) {
  close(w);
  if (problems) showNotice(w, `Project created, but ${problems}`, 'error');
  else showNotice(w, 'Project created', 'success');
  go(w, openWork(id));
}

/** Mounts the new-project dialog, and opens the project once it is created. */
export function NewProject() {
  const w = useHandle();
  return (
    <NewProjectDialog
      data={useWorkspace(({ data }) => data)}
      liveCompanies={useWorkspace(({ lists }) => lists.directory.value.companies)}
      defaultCompanyId={useWorkspace(({ place }) => place.openCompanyId)}
      getToken={useWorkspace(({ server }) => server?.getToken)}
      kept={useWorkspace((state) => state.keptProjectChoices)}
      onKept={(keptProjectChoices) => w.setState({ keptProjectChoices })}
      onClose={() => close(w)}
      onCreated={(data, id) => {
        w.setState({ data });
        openCreated(w, id);
      }}
      onLiveCreated={(work, problems) => {
        // A live event may have brought the work into the list already.
        takeWorks(w, (works) => [work, ...works.filter(({ id }) => id !== work.id)]);
        openCreated(w, work.id, problems);
      }}
      onLiveCompanyCreated={() => reload(w, 'directory')}
      onOfferSlackLink={(slackLinkOffer) => w.setState({ slackLinkOffer })}
      onLateFailure={(why) => showNotice(w, `The project was not created: ${why}`, 'error')}
    />
  );
}
