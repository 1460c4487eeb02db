import { type ReactNode, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { DownloadButton } from '../../kit/DownloadButton';
import { FormError } from '../../kit/fields/Field';
import { FileTextIcon, PanelLeftOpenIcon } from '../../kit/icons';
import { Surface } from '../../kit/Surface';
import { type Tab, Tabs } from '../../kit/Tabs';
import { useMatches } from '../../lib/device/use-matches';
import { DetailDrawer } from './DetailDrawer';
import { DetailHeader, type DetailHeaderProps } from './DetailHeader';

type DetailSplitShellProps = DocumentProps &
  SidebarProps &
  Omit<DetailHeaderProps, 'children'> & {
    /** Controls shown at the right end of the header. */
    headerAction?: ReactNode;
  };

type DocumentProps = {
  docName: string;
  onDownload?: () => unknown;
  /** Controls shown to the left of "Download". */
  docActions?: ReactNode;
  preview: ReactNode;
  /** The page's error line. It stands above the preview, or in the drawer while that covers the page. */
  error?: string | null;
  /** For previews that scroll by themselves: the page fills its container's height and doesn't scroll. */
  pinHeader?: boolean;
};

type SidebarProps = {
  /** Content shown above the tabs. */
  sidebarHeader?: ReactNode;
  tabs: Tab[];
  activeTab: string;
  onTab: (id: string) => void;
  sidebarBody: ReactNode;
};

/**
 * The layout of a record with a document: the preview, and the details beside it or, on narrow screens, in a drawer.
 */
export function DetailSplitShell({
  backLabel,
  onBack,
  title,
  subtitle,
  badge,
  headerAction,
  docName,
  onDownload,
  docActions,
  preview,
  error,
  pinHeader = false,
  ...sidebar
}: DetailSplitShellProps) {
  const isNarrow = useMatches('(max-width: 1279px)');
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  // Widening the window closes the drawer, or it would reappear as soon as the window is narrow again.
  if (isDrawerOpen && !isNarrow) setDrawerOpen(false);

  return (
    <div
      className={`flex min-h-0 flex-col ${pinHeader ? 'h-full flex-1 basis-0 overflow-hidden' : 'min-h-full flex-1'}`}
    >
      <DetailHeader backLabel={backLabel} onBack={onBack} title={title} subtitle={subtitle} badge={badge}>
        {isNarrow && (
          <SecondaryButton size="sm" className="max-md:tap" onClick={() => setDrawerOpen(true)}>
            <PanelLeftOpenIcon size={12} className="text-ink-3" />
            Details
          </SecondaryButton>
        )}
        {headerAction}
      </DetailHeader>
      <div
        className={`grid min-h-0 gap-4 md:mt-3 ${
          // A document has the most tabs, which fit beside each other in the wider column.
          pinHeader
            ? 'flex-1 grid-rows-[minmax(0,1fr)] xl:grid-cols-[minmax(0,1fr)_400px]'
            : 'items-start max-xl:flex-1 max-xl:items-stretch xl:grid-cols-[minmax(0,1fr)_340px]'
        }`}
      >
        <DocumentColumn
          docName={docName}
          onDownload={onDownload}
          docActions={docActions}
          preview={preview}
          pinHeader={pinHeader}
          error={isDrawerOpen ? null : error}
        />
        {!isNarrow && (
          <aside aria-label="Details" className={pinHeader ? 'min-h-0' : 'sticky top-0'}>
            <Surface className={`flex flex-col overflow-y-auto ${pinHeader ? 'h-full' : 'max-h-[calc(100dvh-11rem)]'}`}>
              <Sidebar {...sidebar} />
            </Surface>
          </aside>
        )}
      </div>
      {isNarrow && isDrawerOpen && (
        <DetailDrawer title={title} onClose={() => setDrawerOpen(false)}>
          <ErrorLine error={error} />
          {/* A scrolling box needs the drawer's touch classes too, or the browser takes the closing swipe. */}
          <div className="flex min-h-0 flex-1 touch-pan-y touch-pinch-zoom flex-col overflow-y-auto overscroll-contain">
            <Sidebar {...sidebar} inDrawer />
          </div>
        </DetailDrawer>
      )}
    </div>
  );
}

const ErrorLine = ({ error }: Pick<DocumentProps, 'error'>) =>
  error && (
    <div className="shrink-0 border-line border-b px-4 py-2">
      <FormError>{error}</FormError>
    </div>
  );

/** A document's name and controls above its preview. `docNote` stands after the name. */
export const DocumentColumn = ({
  docName,
  docNote,
  onDownload,
  docActions,
  preview,
  error,
  pinHeader,
}: DocumentProps & { docNote?: string }) => (
  <Surface
    className={`flex min-w-0 flex-col overflow-hidden max-md:rounded-none max-md:border-x-0 max-md:border-t-0 ${
      pinHeader ? 'min-h-0' : 'min-h-64 xl:min-h-[calc(100dvh-11rem)]'
    }`}
  >
    <div className="flex min-h-11 shrink-0 items-center gap-2 border-line border-b px-4">
      <FileTextIcon size={16} className="shrink-0 text-ink-3" />
      <span className="min-w-0 truncate font-medium">{docName}</span>
      {docNote && <span className="shrink-0 text-ink-3">{docNote}</span>}
      {(docActions || onDownload) && (
        <div className="ml-auto flex shrink-0 items-center gap-2">
          {docActions}
          {onDownload && <DownloadButton hasIcon className="max-md:tap" onDownload={onDownload} />}
        </div>
      )}
    </div>
    <ErrorLine error={error} />
    <div className={`min-h-0 flex-1 bg-sunken sm:p-6 ${pinHeader ? 'overflow-hidden' : 'overflow-auto'}`}>
      {preview}
    </div>
  </Surface>
);

const Sidebar = ({
  sidebarHeader,
  tabs,
  activeTab,
  onTab,
  sidebarBody,
  inDrawer,
}: SidebarProps & { inDrawer?: boolean }) => (
  <>
    {sidebarHeader && <div className="shrink-0 p-4">{sidebarHeader}</div>}
    <Tabs wraps label="Details" tabs={tabs} active={activeTab} onTab={onTab} />
    <div
      role="tabpanel"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll a panel without controls
      tabIndex={0}
      aria-label={tabs.find(({ id }) => id === activeTab)?.label}
      // The drawer scrolls as a whole. So does the column, by the minimum height, when its window is short.
      className={`-outline-offset-2 flex flex-col p-4 ${inDrawer ? 'shrink-0 grow' : 'min-h-60 flex-1 overflow-y-auto overflow-x-hidden overscroll-contain'}`}
    >
      {sidebarBody}
    </div>
  </>
);
