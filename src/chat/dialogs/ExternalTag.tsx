/** Marks a person from outside the organization. */
export const ExternalTag = ({ company }: { company?: string | null }) => (
  <span className="inline-block max-w-full truncate rounded-sm bg-warning-soft px-1.5 align-middle font-medium text-2xs text-warning leading-5">
    {company ? `External · ${company}` : 'External'}
  </span>
);
