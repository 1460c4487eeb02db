import { useState } from 'react';
import {
  type AttachmentFilter,
  applyFilterChip,
  type FilterChipId,
  filterChipOf,
  type SignatureFilter,
} from './filters';
import { ROOT_FOLDER } from './folders';

const PAGE = 20;

/** With its callback, a filter is kept by the caller; without, by the library. */
export type FilterProps = {
  signatureFilter?: SignatureFilter;
  onSignatureFilter?: (filter: SignatureFilter) => void;
  attachmentFilter?: AttachmentFilter;
  onAttachmentFilter?: (filter: AttachmentFilter) => void;
};

/** The caller's value if the caller listens to changes, else a state of its own that starts at `initial`. */
export function useKept<T>(value: T | undefined, onChange: ((value: T) => void) | undefined, initial: T) {
  const [own, setOwn] = useState(initial);
  const set: (value: T) => void = onChange ?? setOwn;
  return [onChange ? (value ?? initial) : own, set] as const;
}

const firstPage = (of: string) => ({ of, visible: PAGE, expanded: [] as string[] });

/** What the list shows. The library holds it, so that it outlasts an open document or batch. */
export function useLibraryView(props: FilterProps) {
  const [signature, setSignature] = useKept(props.signatureFilter, props.onSignatureFilter, 'all');
  const [attachment, setAttachment] = useKept(props.attachmentFilter, props.onAttachmentFilter, 'all');
  const [tab, setTab] = useState<'all' | 'history'>('all');
  const [search, setSearch] = useState('');
  const [folder, setFolder] = useState(ROOT_FOLDER.key);

  const shown = JSON.stringify([tab, folder, search, signature, attachment]);
  const [kept, setPaging] = useState(firstPage(shown));
  const paging = kept.of === shown ? kept : firstPage(shown);
  if (paging !== kept) setPaging(paging);
  const { visible, expanded } = paging;

  const chooseChip = (chip: FilterChipId) => {
    const [nextSignature, nextAttachment] = applyFilterChip(chip);
    setSignature(nextSignature);
    setAttachment(nextAttachment);
  };
  return {
    tab,
    setTab,
    search,
    setSearch,
    signature,
    attachment,
    folder,
    setFolder,
    visible,
    expanded,
    chooseChip,
    chip: filterChipOf(signature, attachment),
    isFiltered: search.trim() !== '' || signature !== 'all' || attachment !== 'all',
    clear() {
      setSearch('');
      chooseChip('all');
    },
    openFolder(key: string) {
      setSearch('');
      setFolder(key);
    },
    showMore: () => setPaging({ ...paging, visible: visible + PAGE }),
    toggleBatch: (key: string) =>
      setPaging({
        ...paging,
        expanded: expanded.includes(key) ? expanded.filter((one) => one !== key) : [...expanded, key],
      }),
  };
}
export type LibraryView = ReturnType<typeof useLibraryView>;
