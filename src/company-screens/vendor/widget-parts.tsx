/** A link that the person has to pass on by hand. One click selects all of it. */
export const LinkToPassOn = ({ link }: { link: string }) => (
  <p className="select-all break-all rounded-md bg-sunken px-3 py-2 text-xs">{link}</p>
);

export const SavedMark = () => (
  <p role="alert" className="text-success text-xs">
    Saved
  </p>
);
