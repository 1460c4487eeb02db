import { FailedState, LoadingState } from '../../kit/states';
import { useListPlace } from '../../records/page/use-list-place';
import { reload } from '../lists/loader';
import { isArriving, openWorkShown } from '../lists/shown';
import { useHandle, useWorkspace } from '../workspace';
import { NotInThisVersion } from './NotInThisVersion';
import { OpenWork } from './OpenWork';

export function ProjectsSection() {
  const w = useHandle();
  const work = useWorkspace(openWorkShown);
  const isAsked = useWorkspace(({ place }) => place.openWorkId !== null);
  const isLoading = useWorkspace((state) => isArriving(state, 'works'));
  const works = useWorkspace(({ lists }) => lists.works);
  const holder = useListPlace(work?.id ?? null);
  return (
    <div ref={holder} className="flex flex-1 flex-col">
      {work ? (
        <OpenWork work={work} />
      ) : isAsked && isLoading ? (
        <LoadingState label="Loading work…" />
      ) : works.state === 'failed' ? (
        <FailedState title="The projects could not be loaded" why={works.why} onRetry={() => reload(w, 'works')} />
      ) : (
        <NotInThisVersion name="Projects" />
      )}
    </div>
  );
}
