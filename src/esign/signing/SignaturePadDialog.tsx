import { type RefObject, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { GhostButton, SecondaryButton, SubmitButton } from '../../kit/Button';
import { SegmentedControl } from '../../kit/fields/choices';
import { takeFocus } from '../../kit/focus';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { SCRIPT_FONT } from './field-values';
import { BAR_BUTTON } from './SigningBar';
import { drawingOn, openPad } from './signature-pad';
import { isImageDataUrl } from './signing-rules';

const MODES = [
  { id: 'draw', label: 'Draw' },
  { id: 'type', label: 'Type' },
] as const;

type SignaturePadDialogProps = {
  title?: string;
  initialValue?: string;
  onCancel: () => void;
  /** Receives the typed name, or the drawing as a PNG data address. */
  onSave: (value: string) => void;
};

export function SignaturePadDialog({
  title = 'Sign here',
  initialValue = '',
  onCancel,
  onSave,
}: SignaturePadDialogProps) {
  const drawing = isImageDataUrl(initialValue) ? initialValue : undefined;
  const [mode, setMode] = useState<'draw' | 'type'>(initialValue && !drawing ? 'type' : 'draw');
  const [typed, setTyped] = useState(drawing ? '' : initialValue);
  const [hasInk, setHasInk] = useState(false);
  const [clearings, setClearings] = useState(0);
  const canvas = useRef<HTMLCanvasElement>(null);
  const isReady = mode === 'draw' ? hasInk : typed.trim() !== '';

  function submit() {
    const value = mode === 'draw' ? canvas.current && drawingOn(canvas.current) : typed.trim();
    if (value) onSave(value);
  }
  function restart(next: typeof mode, clearedTimes: number) {
    setMode(next);
    setClearings(clearedTimes);
    setHasInk(false);
  }

  return (
    <Dialog
      title={title}
      detail="Draw with your mouse or finger, or type your name."
      risesOnPhones
      onClose={onCancel}
      onSubmit={submit}
      footer={
        <>
          {mode === 'draw' && (
            <GhostButton
              disabled={!hasInk}
              onClick={() => restart('draw', clearings + 1)}
              className={`mr-auto ${BAR_BUTTON}`}
            >
              Clear
            </GhostButton>
          )}
          <SecondaryButton onClick={onCancel} className={BAR_BUTTON}>
            Cancel
          </SecondaryButton>
          <SubmitButton disabled={!isReady} className={BAR_BUTTON}>
            Use signature
          </SubmitButton>
        </>
      }
    >
      <SegmentedControl options={MODES} value={mode} onChange={(next) => next !== mode && restart(next, 0)} />
      <div className="relative mt-3 box-content h-44 rounded-lg border border-field bg-paper has-[input:focus]:border-focus low:h-36! sm:h-52">
        <span className="pointer-events-none absolute inset-x-5 top-[72%] border-edge border-t" />
        {mode === 'draw' ? (
          <Pad
            key={clearings}
            canvas={canvas}
            image={clearings === 0 ? drawing : undefined}
            onInk={() => setHasInk(true)}
          />
        ) : (
          <input
            ref={takeFocus}
            aria-label="Your full name"
            placeholder="Type your full name"
            autoComplete="name"
            autoCapitalize="words"
            value={typed}
            onChange={({ target }) => setTyped(target.value)}
            style={SCRIPT_FONT}
            // tokens.css sets every input to 16 px on touch screens, so only `zoom` can enlarge this one.
            className="absolute bottom-[28%] w-full px-3 text-center text-3xl text-paper-ink leading-normal outline-none touch:[zoom:1.75]"
          />
        )}
      </div>
    </Dialog>
  );
}

type PadProps = { canvas: RefObject<HTMLCanvasElement | null>; image: string | undefined; onInk: () => void };

function Pad({ canvas, image, onInk }: PadProps) {
  const markInk = useEffectEvent(onInk);
  useLayoutEffect(
    () => (canvas.current ? openPad(canvas.current, image, () => markInk()) : undefined),
    [canvas, image],
  );
  return (
    <canvas
      ref={canvas}
      role="img"
      aria-label="Signature pad"
      className="relative size-full cursor-crosshair touch-none"
    />
  );
}
