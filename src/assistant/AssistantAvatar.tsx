export type Mood =
  'hello' | 'winking' | 'happy' | 'helping' | 'thinking' | 'idea' | 'surprised' | 'focused' | 'celebrating';

/**
 * The assistant's face. It has no alt text, because the surrounding control carries the name. The drawings from which
 * the pictures were made are in tools/avatars.
 */
export const AssistantAvatar = ({ mood, size = 36 }: { mood: Mood; size?: number }) => (
  <img
    src={`/avatars/plovrin_avatar_${mood}.png`}
    alt=""
    style={{ width: `${size / 16}rem`, height: `${size / 16}rem` }}
    draggable={false}
    className="shrink-0 rounded-full"
  />
);
