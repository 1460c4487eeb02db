import { useEffect, useRef, useState } from 'react';
import { NewProjectDialog } from '../../intake/new-project/NewProjectDialog';
import { useIsMounted } from '../../kit/use-saving';
import { takeWork } from '../actions/works';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { personMay } from '../person';
import { go } from '../place/go';
import { watchMovingOn } from '../place/moved-on';
import { companyOnScreen } from '../place/place';
import { openWork } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { useDirectory } from './use-directory';

const close = (w: Workspace) => w.setState({ createDialog: null });

/** Mounts the new-project dialog, and opens the project once it is created. */
export function NewProject() {
  const w = useHandle();
  const isMounted = useIsMounted();
  // The page behind the dialog may change.
  const [defaultCompanyId] = useState(() => companyOnScreen(w.getState().place));
  const hasMovedOn = useRef(watchMovingOn(w));
  // A client whom a colleague has just added must not be created a second time.
  useEffect(() => reload(w, 'directory'), [w]);

  function showCreated(id: string, problems?: string) {
    if (problems) showNotice(w, `Project created, but ${problems}`, 'error');
    else showNotice(w, 'Project created', 'success');
    // The dialog may have been closed while the project was being created, and the person may be at the next one.
    if (!isMounted.current && hasMovedOn.current()) return;
    close(w);
    go(w, openWork(id));
    hasMovedOn.current = watchMovingOn(w);
  }

  return (
    <NewProjectDialog
      data={useWorkspace(({ data }) => data)}
      liveCompanies={useDirectory().companies}
      defaultCompanyId={defaultCompanyId}
      mayAddClient={useWorkspace((state) => personMay(state, 'manage_companies'))}
      hidesClients={useWorkspace((state) => !personMay(state, 'view_companies'))}
      getToken={useWorkspace(({ server }) => server?.getToken)}
      kept={useWorkspace((state) => state.keptProjectChoices)}
      onKept={(keptProjectChoices) => w.setState({ keptProjectChoices })}
      onClose={() => close(w)}
      onCreated={(data, id) => {
        w.setState({ data });
        showCreated(id);
      }}
      onLiveCreated={(work, problems) => {
        takeWork(w, work);
        showCreated(work.id, problems);
      }}
      onLiveCompanyCreated={() => reload(w, 'directory')}
      onOfferSlackLink={(slackLinkOffer) => hasMovedOn.current() || w.setState({ slackLinkOffer })}
    />
  );
}
