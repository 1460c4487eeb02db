import { Suspense, useEffect, useState } from 'react';
import { type LateScreen, late } from '../../kit/late';
import { isMobileBuild } from '../../lib/build-settings';
import { afterFirstLists } from '../lists/after-first-lists';
import { showNotice } from '../notice';
import type { State } from '../state';
import { useHandle, useWorkspace } from '../workspace';

type Overlay = {
  /** The overlay's name in the notice "… could not be opened." */
  name: string;
  /** The overlay is open while this field of the store is not null. */
  field: { [Field in keyof State]: null extends State[Field] ? Field : never }[keyof State];
  Screen: LateScreen;
  /** Whether the overlay's code is fetched before it is opened. Set this for overlays that people use all the time. */
  isAhead?: true;
};

/** Everything that opens above the sections. Each connector reads the store itself. */
const OVERLAYS: Overlay[] = [
  {
    name: 'New documents',
    field: 'newDocument',
    Screen: late(async () => (await import('./NewDocument')).NewDocument),
    isAhead: true,
  },
  {
    name: 'The new company',
    field: 'newCompany',
    Screen: late(async () => (await import('./NewCompany')).NewCompany),
  },
  {
    name: 'New project',
    field: 'createDialog',
    Screen: late(async () => (await import('./NewProject')).NewProject),
  },
  {
    name: 'Smart create',
    field: 'smartCreate',
    Screen: late(async () => (await import('./SmartCreate')).SmartCreate),
  },
  {
    name: 'E-signature',
    field: 'signatureIntent',
    Screen: late(async () => (await import('./SignaturePreparation')).SignaturePreparation),
  },
  {
    name: 'The invoice',
    field: 'invoicePanel',
    Screen: late(async () => (await import('./InvoicePanel')).InvoicePanel),
  },
  {
    name: 'The bill',
    field: 'billRequestDialog',
    Screen: late(async () => (await import('./RequestBill')).RequestBill),
  },
  {
    name: 'The Slack offer',
    field: 'slackLinkOffer',
    Screen: late(async () => (await import('./SlackOffer')).SlackOffer),
  },
  {
    name: "The vendor's login link",
    field: 'vendorLogin',
    // The server gives this link only once. The new company's code is here by then, so nothing has to be fetched.
    Screen: late(async () => (await import('./NewCompany')).VendorLogin),
  },
  {
    name: "The question about the record's chat",
    field: 'recordChatRequest',
    Screen: late(async () => (await import('./RecordChatPrompt')).RecordChatPrompt),
  },
  {
    name: 'Organization setup',
    field: 'onboardingOpen',
    Screen: late(async () => (await import('./Onboarding')).Onboarding),
  },
  {
    name: 'The inbox',
    field: 'inboxOpen',
    Screen: late(async () => (await import('./Inbox')).Inbox),
  },
  {
    name: 'Search',
    field: 'searchOpened',
    Screen: late(async () => (await import('../search/SearchOverlay')).SearchOverlay),
    isAhead: true,
  },
];

function fetchAhead() {
  for (const { isAhead, Screen } of OVERLAYS) if (isAhead) void Screen.fetch();
  // A form needs this to list many companies. If it were missing then, the page would fail with all that was typed.
  import('../../kit/list/LongRows').catch(() => {});
}

const BackgroundPushHint = late(async () => (await import('../../settings/BackgroundPush')).BackgroundPushHintHost);

const VendorDocsHost = late(async () => (await import('../../companies/MissingVendorDocsHost')).MissingVendorDocsHost);

/** Mounts the host after the first view. Until then, its question is asked by the shared confirmation. */
function LateVendorDocsHost() {
  const w = useHandle();
  const [hasArrived, setHasArrived] = useState(false);
  useEffect(() => afterFirstLists(w, () => void VendorDocsHost.fetch().then(setHasArrived)), [w]);
  return hasArrived && <VendorDocsHost />;
}

export function Overlays() {
  const w = useHandle();
  useEffect(() => afterFirstLists(w, fetchAhead), [w]);
  return (
    <>
      {OVERLAYS.map((overlay) => (
        <WhileOpen key={overlay.field} {...overlay} />
      ))}
      <LateVendorDocsHost />
      {isMobileBuild && (
        <Suspense>
          <BackgroundPushHint />
        </Suspense>
      )}
    </>
  );
}

/** When the overlay's code does not arrive, a notice says so and the overlay closes: opening it again tries again. */
function WhileOpen({ name, field, Screen }: Overlay) {
  const w = useHandle();
  const isOpen = useWorkspace((state) => state[field] !== null);
  const [hasArrived, setHasArrived] = useState(false);
  useEffect(() => {
    if (!isOpen) return;
    let isWanted = true;
    void Screen.fetch().then((arrived) => {
      if (!isWanted) return;
      if (arrived) return setHasArrived(true);
      w.setState({ [field]: null });
      showNotice(
        w,
        `${name} could not be opened. Check your internet connection and try again, or reload the page.`,
        'error',
      );
    });
    return () => {
      isWanted = false;
    };
  }, [w, isOpen, name, field, Screen]);
  return isOpen && (hasArrived || Screen.isHere()) && <Screen />;
}
