import { useId, useRef } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { Captioned } from '../../kit/fields/Field';
import { useLoad } from '../../kit/use-load';
import { objectAddress } from '../../lib/untrusted/object-address';

export function PhotoField({ photo, onChange }: { photo?: File; onChange: (photo?: File) => void }) {
  const id = useId();
  const picker = useRef<HTMLInputElement>(null);
  const { value: preview } = useLoad(photo ? async () => objectAddress(photo, photo.name) : null, [photo], {
    release: (address) => URL.revokeObjectURL(address),
  });
  function remove() {
    if (picker.current) picker.current.value = '';
    picker.current?.focus();
    onChange(undefined);
  }
  return (
    <Captioned id={id} label="Photo (optional) — take a picture or choose from library">
      <input
        ref={picker}
        id={id}
        name="photo"
        type="file"
        accept="image/*"
        capture="environment"
        onChange={(event) => onChange(event.target.files?.[0])}
        className="w-full rounded-md text-ink-3 text-sm file:mr-3 file:h-8 file:rounded-md file:border file:border-edge file:px-3 file:font-medium file:text-ink hover:file:bg-hover"
      />
      {photo && (
        <div className="mt-3 flex items-center gap-3">
          {/* biome-ignore lint/a11y/noRedundantAlt: "photo" names what was chosen. */}
          <img src={preview} alt="Selected photo preview" className="size-16 rounded-md object-cover" />
          <SecondaryButton onClick={remove}>Remove photo</SecondaryButton>
        </div>
      )}
    </Captioned>
  );
}
