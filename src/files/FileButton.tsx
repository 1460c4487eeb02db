import { type ComponentProps, type ComponentType, useRef } from 'react';
import { SecondaryButton } from '../kit/Button';

type ButtonProps = ComponentProps<typeof SecondaryButton>;

type FileButtonProps = Omit<ButtonProps, 'onClick'> & {
  /** The button's text, unless it has children, and the name of its file input. */
  label: string;
  accept?: string;
  multiple?: boolean;
  /** With `capture`, phones open the rear camera. */
  capture?: boolean;
  /** The kit's button to draw. */
  as?: ComponentType<ButtonProps>;
  /** Gets at least one file. */
  onFiles: (files: [File, ...File[]]) => void;
  /** Called when the system's file chooser opens. */
  onChooser?: () => void;
};

/** A button that opens the system's file chooser. */
export function FileButton(props: FileButtonProps) {
  const { label, accept, multiple, capture, as, onFiles, onChooser, children, ...button } = props;
  const Button = as ?? SecondaryButton;
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        aria-label={label}
        accept={accept}
        multiple={multiple}
        capture={capture ? 'environment' : undefined}
        disabled={button.disabled || button.busy}
        onChange={({ currentTarget }) => {
          const [first, ...others] = currentTarget.files ?? [];
          currentTarget.value = ''; // The input is cleared, or the same file could not be chosen again.
          if (first) onFiles([first, ...others]);
        }}
      />
      <Button
        {...button}
        onClick={() => {
          onChooser?.();
          input.current?.click();
        }}
      >
        {children ?? label}
      </Button>
    </>
  );
}
