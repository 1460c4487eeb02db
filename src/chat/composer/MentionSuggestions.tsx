import { keepFocus } from '../../kit/focus';
import { AtSignIcon } from '../../kit/icons';
import { ChatAvatar } from '../messages/ChatAvatar';
import type { Suggestion } from './use-mentions';

type MentionSuggestionsProps = {
  suggestions: Suggestion[];
  highlighted: number;
  onHighlight: (index: number) => void;
  onPick: (suggestion: Suggestion) => void;
};

export const MentionSuggestions = ({ suggestions, highlighted, onHighlight, onPick }: MentionSuggestionsProps) => (
  <div
    role="listbox"
    aria-label="Mention someone"
    className="absolute bottom-full left-0 z-popover mb-1.5 w-88 max-w-full rounded-lg border border-line bg-raised p-1 shadow-menu"
  >
    {suggestions.map((suggestion, index) => {
      const { id, name, detail } = suggestion;
      return (
        <button
          key={id ?? name}
          type="button"
          role="option"
          tabIndex={-1}
          aria-selected={index === highlighted}
          onMouseMove={() => onHighlight(index)}
          onMouseDown={keepFocus}
          onClick={() => onPick(suggestion)}
          className="flex h-8 w-full items-center gap-2 rounded-md px-2 text-left text-sm aria-selected:bg-accent-soft"
        >
          {id === undefined ? (
            <AtSignIcon size={16} className="mx-0.75 shrink-0 text-ink-2" />
          ) : (
            <ChatAvatar id={id} name={name} size={22} />
          )}
          <span className="truncate font-medium">{id === undefined ? `@${name}` : name}</span>
          {detail && <span className="min-w-0 flex-1 truncate text-ink-2 text-xs">{detail}</span>}
        </button>
      );
    })}
  </div>
);
