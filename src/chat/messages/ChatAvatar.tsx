import { length } from '../../kit/icon-frame';

/** Rose, amber, emerald, sky, indigo, violet, teal, orange, fuchsia and cyan, each dark enough for white letters. */
const AVATAR_COLORS = [
  '#d0244f',
  '#a86008',
  '#0b7f5b',
  '#0b74ad',
  '#5552d9',
  '#7f47dd',
  '#0f7d75',
  '#c4480f',
  '#b02cc0',
  '#0e7a96',
];

function chatInitials(name: string) {
  const [person = ''] = name.split('@');
  const [first, ...others] = (person.match(/[^\s._-]+/g) ?? []).map((part) => [...part]);
  if (!first) return '?';
  return `${first[0]}${others.at(-1)?.[0] ?? first[1] ?? ''}`.toUpperCase();
}

type ChatAvatarProps = {
  id?: number | null;
  name: string;
  size?: number;
  /** Without `active`, there is no presence dot. */
  active?: boolean;
  /** The CSS colour of the ring around the presence dot. */
  ring?: string;
};

/** The initials of a person or a company, on a colour that follows from the id. */
export function ChatAvatar({ id, name, size = 32, active, ring = 'var(--color-panel)' }: ChatAvatarProps) {
  const dot = length(Math.max(8, Math.round(0.34 * size)));
  return (
    <span
      aria-hidden="true"
      className="relative inline-flex shrink-0 select-none items-center justify-center rounded-[25%] font-semibold text-white leading-none"
      style={{
        width: length(size),
        height: length(size),
        fontSize: length(Math.max(9, Math.round(0.38 * size))),
        background: AVATAR_COLORS[Math.abs(id ?? 0) % AVATAR_COLORS.length],
      }}
    >
      {chatInitials(name)}
      {active !== undefined && (
        <span
          className={`-right-0.5 -bottom-0.5 absolute rounded-full ${active ? 'bg-success' : 'bg-edge'}`}
          style={{ width: dot, height: dot, boxShadow: `0 0 0 2px ${ring}` }}
        />
      )}
    </span>
  );
}
