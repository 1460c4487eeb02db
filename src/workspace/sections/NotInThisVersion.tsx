import { LinkButton } from '../../kit/Button';
import { ArrowLeftIcon } from '../../kit/icons';
import { SectionTitle } from '../../kit/SectionTitle';
import { go } from '../place/go';
import { isDetailOpen } from '../place/place';
import { closeRecord } from '../place/steps';
import { useHandle, useWorkspace } from '../workspace';

/** The placeholder for a section that this version has no screen for. With `hasHeading`, its frame shows the name. */
export function NotInThisVersion({ name, hasHeading = false }: { name: string; hasHeading?: boolean }) {
  const w = useHandle();
  // A link to a record hides the phone's navigation, so the placeholder needs its own way back.
  const hasDetail = useWorkspace(({ place }) => isDetailOpen(place));
  return (
    <div className={hasDetail ? 'max-md:p-4' : ''}>
      {hasDetail && (
        <LinkButton className="tap mb-3 inline-flex items-center gap-1.5 text-sm" onClick={() => go(w, closeRecord)}>
          <ArrowLeftIcon size={14} />
          {name}
        </LinkButton>
      )}
      {(hasDetail || !hasHeading) && <SectionTitle title={name} />}
      <p className="mt-4 rounded-lg border border-edge border-dashed px-6 py-10 text-center text-ink-2 text-sm">
        {name} can't be opened in this version.
      </p>
    </div>
  );
}
