import { type ReactNode, type RefObject, useId, useLayoutEffect, useRef } from 'react';
import { ModalCloseButton } from '../Button';
import { backdropCloseProps } from './backdrop';
import { Layer } from './Layer';
import { nothing } from './layers';

const WIDTHS = { sm: 'max-w-96', md: 'max-w-128', lg: 'max-w-3xl', full: 'h-full max-w-360 overflow-hidden' };
const PHONE_SHEET =
  'max-sm:max-w-none max-sm:animate-sheet max-sm:rounded-t-2xl max-sm:rounded-b-none max-sm:pb-[env(safe-area-inset-bottom)]';

type DialogProps = {
  title: ReactNode;
  /** The accessible name, for a dialog whose title changes. The default is the title. */
  label?: string;
  /** One sentence of context below the title. */
  detail?: ReactNode;
  onClose: () => void;
  /** Something typed is unsaved: Escape, Back and a press beside the dialog ask first. "×" closes at once. */
  isUnsaved?: boolean;
  /** A firm dialog has no "×", and closes neither by Escape nor by a press beside it. Back asks first. */
  isFirm?: boolean;
  /** A busy dialog can't be closed. */
  busy?: boolean;
  /** Escape closes the dialog even while it is busy. */
  escapesWhileBusy?: boolean;
  /** "full" nearly fills the window. Its children get the room below the title, unpadded, and scroll themselves. */
  size?: keyof typeof WIDTHS;
  /** Below 640 px the dialog is a sheet at the bottom of the screen, within reach of a thumb. */
  risesOnPhones?: boolean;
  children?: ReactNode;
  /** The buttons, the main one last. */
  footer?: ReactNode;
  /** With `onSubmit`, the dialog is a form that Enter submits. */
  onSubmit?: () => void;
  /** Picks the element to focus on opening. The default is the dialog itself. */
  firstFocus?: (dialog: HTMLElement) => HTMLElement | null | undefined;
  role?: 'dialog' | 'alertdialog';
  /** The z-index class of the dialog. */
  layer?: 'z-dialog' | 'z-confirm';
};

/** A modal dialog. Mount it only while open. Its body scrolls between the title and the buttons. */
export function Dialog({
  title,
  label,
  detail,
  onClose,
  isFirm = false,
  isUnsaved = isFirm,
  busy = false,
  escapesWhileBusy = false,
  size = 'md',
  risesOnPhones = false,
  children,
  footer,
  onSubmit,
  firstFocus,
  role = 'dialog',
  layer = 'z-dialog',
}: DialogProps) {
  const id = useId();
  const dialog = useRef<HTMLDivElement>(null);
  useFocusWhile(busy, dialog);
  const isFull = size === 'full';
  const context = detail && (
    <div
      id={`${id}-detail`}
      className={`text-ink-2 [overflow-wrap:anywhere] ${role === 'alertdialog' ? 'pt-4' : ''} ${isFull ? 'px-5' : ''}`}
    >
      {detail}
    </div>
  );
  const content = (
    <>
      <div className="flex items-start gap-3 pt-4 pr-3 pl-5">
        <h2 id={`${id}-title`} className="min-w-0 flex-1 py-1 font-semibold text-ink text-lg [overflow-wrap:anywhere]">
          {title}
        </h2>
        {!isFirm && <ModalCloseButton onClose={onClose} disabled={busy} />}
      </div>
      {isFull ? (
        <>
          {context}
          <div
            // At its end, a list in here hands the wheel on to the dialog.
            className="mt-3 flex min-h-0 flex-1 flex-col border-line not-last:border-b border-t low:min-h-48 low:[&_*]:overscroll-auto"
          >
            {children}
          </div>
        </>
      ) : (
        (detail || children) && (
          <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-5 pb-1">
            {context}
            {children && <div className="pt-4">{children}</div>}
          </div>
        )
      )}
      {footer && <div className="flex flex-wrap justify-end gap-2 px-5 pt-4 pb-5">{footer}</div>}
    </>
  );
  const column = 'flex min-h-0 flex-col';
  // In a low window, such as at a strong zoom, the title and the buttons of a large dialog scroll too.
  const inner = `${column} grow ${isFull ? 'low:overflow-y-auto' : ''}`;
  return (
    <Layer
      modal
      onClose={onClose}
      onEscape={isFirm ? nothing : undefined}
      isUnsaved={isUnsaved && !busy}
      busy={busy && !escapesWhileBusy}
      firstFocus={() => {
        const first = dialog.current && firstFocus ? firstFocus(dialog.current) : dialog.current;
        return first?.matches(':disabled') ? dialog.current : first;
      }}
      className={`fixed inset-0 flex animate-fade items-center justify-center overscroll-contain bg-scrim text-ink text-sm ${isFull ? 'p-2 sm:p-4' : 'p-4'} ${risesOnPhones ? 'max-sm:items-end max-sm:px-0 max-sm:pb-0' : ''} ${layer}`}
      {...backdropCloseProps(busy)}
    >
      {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both possible roles support aria-modal. */}
      <div
        ref={dialog}
        role={role}
        aria-modal="true"
        aria-label={label}
        aria-labelledby={label ? undefined : `${id}-title`}
        aria-describedby={detail ? `${id}-detail` : undefined}
        aria-busy={busy || undefined}
        tabIndex={-1}
        className={`max-h-full w-full animate-pop rounded-xl border border-line bg-raised shadow-dialog outline-none ${column} ${WIDTHS[size]} ${risesOnPhones ? PHONE_SHEET : ''}`}
      >
        {onSubmit ? (
          <form
            className={inner}
            onSubmit={(event) => {
              event.preventDefault();
              if (!busy) onSubmit();
            }}
          >
            {content}
          </form>
        ) : (
          <div className={inner}>{content}</div>
        )}
      </div>
    </Layer>
  );
}

/**
 * A busy dialog disables the pressed button, which would lose the focus. This hook keeps the focus on the dialog
 * meanwhile and returns it to the button afterwards.
 */
function useFocusWhile(busy: boolean, dialog: RefObject<HTMLElement | null>) {
  const pressed = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const focused = document.activeElement;
    if (busy && focused instanceof HTMLElement && focused.matches(':disabled')) {
      pressed.current = focused;
      dialog.current?.focus();
    } else if (!busy) {
      if (focused === dialog.current) pressed.current?.focus();
      pressed.current = null;
    }
  }, [busy, dialog]);
}
