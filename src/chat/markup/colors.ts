/** The text colours by their names in the markup, in the order of the picker. */
export const CHAT_COLORS = ['red', 'orange', 'green', 'blue', 'purple', 'gray'] as const;
export type ChatColor = (typeof CHAT_COLORS)[number];

export const isChatColor = (value: unknown): value is ChatColor => CHAT_COLORS.some((color) => color === value);

export const CHAT_COLOR_LABELS: Record<ChatColor, string> = {
  red: 'Red',
  orange: 'Orange',
  green: 'Green',
  blue: 'Blue',
  purple: 'Purple',
  gray: 'Gray',
};

/** The picker's swatches. Coloured text takes the theme's own shades (chat-text.css), which stay readable in the dark. */
export const CHAT_COLOR_HEX: Record<ChatColor, string> = {
  red: '#dc2626',
  orange: '#ea580c',
  green: '#16a34a',
  blue: '#2563eb',
  purple: '#9333ea',
  gray: '#64748b',
};
