import type { ComponentProps } from 'react';
import { DeleteButton } from '../../kit/Button';
import { AppSelect } from '../../kit/fields/AppSelect';
import { EraserIcon, TypeIcon } from '../../kit/icons';
import { PDF_TEXT_COLORS, PDF_TEXT_FONTS, PDF_TEXT_SIZES, type TextStyle } from './boxes';
import type { Boxes } from './use-boxes';

const TOOLS = [
  { id: 'cover', label: 'Cover', hint: 'Cover — drag a box to redact text', Icon: EraserIcon },
  { id: 'text', label: 'Text', hint: 'Text — drag a box, then type', Icon: TypeIcon },
] as const;
const FONTS = PDF_TEXT_FONTS.map(({ id, label }) => ({ value: id, label }));
const SIZES = PDF_TEXT_SIZES.map((size) => ({ value: String(size), label: String(size) }));

const Toggle = (props: ComponentProps<'button'>) => (
  <button
    type="button"
    className="inline-flex h-7 min-w-7 items-center justify-center gap-1.5 rounded-md px-2 font-medium text-ink-2 text-xs transition-colors not-aria-pressed:hover:bg-press aria-pressed:bg-invert aria-pressed:text-on-invert"
    {...props}
  />
);

export const Toolbar = ({ editing: { tool, setTool, style, restyle, selected, remove } }: { editing: Boxes }) => (
  <div className="flex flex-wrap items-center gap-x-4 gap-y-2 border-line border-b px-4 py-2">
    <fieldset aria-label="Tools" className="flex gap-1">
      {TOOLS.map(({ id, label, hint, Icon }) => (
        <Toggle key={id} title={hint} aria-pressed={id === tool} onClick={() => setTool(id)}>
          <Icon size={14} />
          {label}
        </Toggle>
      ))}
    </fieldset>
    {/* The row keeps its height when its content changes, or the pages would move under a drawing finger. */}
    <div className="flex min-h-8 items-center gap-2 max-md:order-last max-md:basis-full">
      {style ? (
        <StyleControls style={style} onChange={restyle} />
      ) : (
        <p className="text-ink-2 text-xs">Drag a box on any page to cover text. Scroll to reach other pages.</p>
      )}
    </div>
    <DeleteButton className="ml-auto" disabled={!selected} onClick={() => selected && remove(selected.id)} />
  </div>
);

const StyleControls = ({ style, onChange }: { style: TextStyle; onChange: (changes: Partial<TextStyle>) => void }) => (
  <>
    <div className="w-24 sm:w-36">
      <AppSelect
        size="sm"
        aria-label="Font"
        value={style.font}
        options={FONTS}
        onChange={(font) => onChange({ font })}
      />
    </div>
    <div className="w-16">
      <AppSelect
        size="sm"
        aria-label="Font size"
        value={String(style.font_size)}
        options={SIZES}
        onChange={(size) => onChange({ font_size: Number(size) })}
      />
    </div>
    <Toggle aria-label="Bold" title="Bold" aria-pressed={style.bold} onClick={() => onChange({ bold: !style.bold })}>
      <b>B</b>
    </Toggle>
    <fieldset aria-label="Text color" className="flex gap-1">
      {PDF_TEXT_COLORS.map(({ id, label }) => (
        <button
          key={id}
          type="button"
          aria-label={label}
          title={label}
          aria-pressed={id === style.color}
          onClick={() => onChange({ color: id })}
          style={{ backgroundColor: id }}
          className="size-6 rounded-full border-2 border-panel ring-1 ring-edge aria-pressed:ring-2 aria-pressed:ring-accent"
        />
      ))}
    </fieldset>
  </>
);
