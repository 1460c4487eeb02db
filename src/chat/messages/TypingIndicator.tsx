/** The line under a message list that says who is typing. It keeps its height, so that the list does not jump. */
export const TypingIndicator = ({ text }: { text: string }) => (
  <div aria-live="polite" className="flex h-5 shrink-0 items-center gap-2 px-4 text-ink-3 text-xs md:px-5">
    {text && (
      <>
        <span aria-hidden="true" className="flex gap-0.5">
          {[0, 120, 240].map((delay) => (
            <span
              key={delay}
              className="size-1 animate-hop rounded-full bg-ink-3"
              style={{ animationDelay: `${delay}ms` }}
            />
          ))}
        </span>
        <span className="truncate pr-0.5 italic">{text}</span>
      </>
    )}
  </div>
);
