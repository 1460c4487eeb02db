import { IconButton } from '../Button';
import { AlertCircleIcon, CheckCircleIcon, XIcon } from '../icons';

const TONES = {
  success: { badge: 'bg-success-soft text-success', Icon: CheckCircleIcon },
  info: { badge: 'bg-info-soft text-info', Icon: AlertCircleIcon },
  error: { badge: 'bg-danger-soft text-danger', Icon: AlertCircleIcon },
};
export type NoticeTone = keyof typeof TONES;
export type ShowNotice = (message: string, tone?: NoticeTone) => void;

/** How long a notice stays, in milliseconds. The caller runs the timer. */
export const NOTICE_MS: Record<NoticeTone, number> = { success: 6000, info: 6000, error: 9000 };

type NoticeProps = { message: string; tone?: NoticeTone; onClose: () => void };

function Notice({ message, tone = 'info', onClose }: NoticeProps) {
  const { badge, Icon } = TONES[tone];
  return (
    <div className="pointer-events-auto flex w-full max-w-md animate-drop items-center gap-3 rounded-lg border border-line bg-raised py-2.5 pr-2 pl-3 shadow-menu">
      <span className={`inline-flex size-7 shrink-0 items-center justify-center rounded-full ${badge}`}>
        <Icon size={16} />
      </span>
      <p className="min-w-0 flex-1 font-medium text-ink text-sm [overflow-wrap:anywhere]">{message}</p>
      {/* A press on the notice leaves the focus where it is, which may be a field of a dialog. */}
      <IconButton name="Dismiss" onMouseDown={(event) => event.preventDefault()} onClick={onClose} className="size-7">
        <XIcon size={15} />
      </IconButton>
    </div>
  );
}

type NoticePlaceProps = {
  /** Each notice has a new `id`, so that it drops in and is read out also when its text is the same as the last one's. */
  notice: { id: number; message: string; tone?: NoticeTone } | null;
  onClose: () => void;
};

/** Only a confirmation dialog lies above a notice, because it comes into the page later. */
const PLACE =
  'pointer-events-none fixed inset-x-0 top-[max(1rem,env(safe-area-inset-top))] z-confirm flex justify-center px-4 sm:top-6';

/**
 * The place of the notices, at the top of the window. Mount it with the page: screen readers read out only what comes
 * into a polite region that is there already.
 */
export function NoticePlace({ notice, onClose }: NoticePlaceProps) {
  const card = notice && <Notice key={notice.id} message={notice.message} tone={notice.tone} onClose={onClose} />;
  const isError = notice?.tone === 'error';
  return (
    <>
      <div aria-live="polite" className={PLACE}>
        {!isError && card}
      </div>
      {/* An alert is read out as it comes. Within the polite region, it would be read out twice. */}
      {isError && (
        <div role="alert" className={PLACE}>
          {card}
        </div>
      )}
    </>
  );
}
