import { useEffect, useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { Dialog } from '../kit/pop-ups/Dialog';
import { useLoad } from '../kit/use-load';
import {
  BACKGROUND_PUSH_HINT_EVENT,
  type BackgroundHint,
  deviceBackgroundHint,
  isBackgroundHintDue,
  markBackgroundHintSeen,
  openAppSettings,
} from '../lib/push/background-push';

/** Explains how to let notices through while the app is closed, on phones that restrict background activity. */
function BackgroundPushHintDialog({ hint: { brand, steps }, onClose }: { hint: BackgroundHint; onClose: () => void }) {
  const finish = () => {
    markBackgroundHintSeen();
    onClose();
  };
  return (
    <Dialog
      onClose={finish}
      isFirm
      isUnsaved={false}
      title={`One more step on your ${brand} phone`}
      detail={`${brand} phones stop apps in the background, so Plovrin can't show notifications once it is closed. To get them:`}
      footer={
        <>
          <SecondaryButton onClick={finish}>Done</SecondaryButton>
          <PrimaryButton onClick={() => void openAppSettings().catch(() => {})}>Open settings</PrimaryButton>
        </>
      }
    >
      <ol className="list-decimal space-y-2 pl-5">
        {steps.map((step) => (
          <li key={step}>{step}</li>
        ))}
      </ol>
      <p className="mt-3 text-ink-3 text-xs">Menu names can differ between system versions.</p>
    </Dialog>
  );
}

/** Shows the hint dialog after push has been set up on a phone that needs the hint. */
export function BackgroundPushHintHost() {
  const [hint, setHint] = useState<BackgroundHint>();
  useEffect(() => {
    let mounted = true;
    const show = async () => {
      const found = await deviceBackgroundHint().catch(() => undefined);
      if (found && mounted) setHint(found);
    };
    window.addEventListener(BACKGROUND_PUSH_HINT_EVENT, show);
    // This code may load only after the event.
    if (isBackgroundHintDue()) void show();
    return () => {
      mounted = false;
      window.removeEventListener(BACKGROUND_PUSH_HINT_EVENT, show);
    };
  }, []);
  return hint && <BackgroundPushHintDialog hint={hint} onClose={() => setHint(undefined)} />;
}

/** A banner in the settings that reopens the hint dialog, on phones that need the hint. */
export function BackgroundPushBanner() {
  const { value: hint } = useLoad(deviceBackgroundHint, []);
  const [isOpen, setIsOpen] = useState(false);
  if (!hint) return null;
  return (
    <div className="flex items-center justify-between gap-3 rounded-lg border border-line bg-panel px-4 py-3 text-sm">
      <p className="min-w-0">Not getting notifications when Plovrin is closed?</p>
      <SecondaryButton size="sm" onClick={() => setIsOpen(true)}>
        How to fix
      </SecondaryButton>
      {isOpen && <BackgroundPushHintDialog hint={hint} onClose={() => setIsOpen(false)} />}
    </div>
  );
}
