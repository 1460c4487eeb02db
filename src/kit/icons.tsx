// Each importer gets its own copy of this file (tools/icon-copies.ts), so nothing but icons may stand here.
import { Frame, type IconProps, icon, length } from './icon-frame';

/**
 * A type is erased at build, so passing it on adds nothing that runs to a copy.
 */
export type { IconProps };

/**
 * `icon` gets its drawing as an element made once, when the module loads, and each showing puts
 * that same element into its own `Frame`. Lines inherit their colour, width and round ends from
 * the frame. Its `fill` is `none`, so a solid dot sets its own, and goes without a stroke, which
 * would add 0.875 to the radius of 1.25.
 */
export const AlertCircleIcon = icon(
  <>
    <circle cx="12" cy="12" r="9" />
    <path d="M12 7.5v5.25" />
    <circle cx="12" cy="16.2" r="1.25" fill="currentColor" stroke="none" />
  </>,
);
/**
 * The second `M` starts the stem apart from the triangle, which `Z` has closed. The stem's round
 * cap reaches 13.5 + 0.875 = 14.375, about one unit short of the dot, which begins at 15.45.
 */
export const AlertTriangleIcon = icon(
  <>
    <path d="M10.35 4.5 3 17.4a1.9 1.9 0 0 0 1.65 2.85h14.7A1.9 1.9 0 0 0 21 17.4L13.65 4.5a1.9 1.9 0 0 0-3.3 0ZM12 9v4.5" />
    <circle cx="12" cy="16.7" r="1.25" fill="currentColor" stroke="none" />
  </>,
);
/**
 * The shaft ends at 4.5,12, where the sides of the head meet, so moving the tip means changing
 * both.
 */
export const ArrowLeftIcon = icon(<path d="M20 12H4.5M10.75 5.75 4.5 12l6.25 6.25" />);
/**
 * The left arrow mirrored about x = 12: its tip is at 24 − 4.5 = 19.5.
 */
export const ArrowRightIcon = icon(<path d="M4 12h15.5M13.25 5.75 19.5 12l-6.25 6.25" />);
/**
 * The tail starts at the right edge of the inner circle, 12 + 3.75 = 15.75. Its bend is 5.2 wide
 * and so ends at 20.95, which is also the right edge of the outer arc, 12 + 8.95.
 */
export const AtSignIcon = icon(
  <>
    <circle cx="12" cy="12" r="3.75" />
    <path d="M15.75 8.25v5a2.6 2.6 0 0 0 5.2 0V12a8.95 8.95 0 1 0-3.5 7.1" />
  </>,
);
export const BellIcon = icon(
  <path d="M6.25 10a5.75 5.75 0 0 1 11.5 0c0 4.25 1.4 6 2.5 7.25H3.75C4.85 16 6.25 14.25 6.25 10ZM10 20.25a2.35 2.35 0 0 0 4 0" />,
);
/**
 * The outline is left open where the slash from 4,4 to 20,20 crosses it. The base, for one, stops
 * at x = 15.5, since the slash passes its height at 17.25.
 */
export const BellOffIcon = icon(
  <path d="M8.3 5.6A5.75 5.75 0 0 1 17.75 10c0 1.7.25 3 .6 4.1M6.3 9c0 5-1.4 6.9-2.55 8.25H15.5M10 20.25a2.35 2.35 0 0 0 4 0M4 4l16 16" />,
);
export const BoldIcon = icon(
  <path d="M7.5 4.75h5.25a3.55 3.55 0 0 1 0 7.1H7.5ZM7.5 11.85h6a3.7 3.7 0 0 1 0 7.4h-6Z" />,
);
export const BookmarkIcon = icon(
  <path d="M6.5 5.75A2.25 2.25 0 0 1 8.75 3.5h6.5a2.25 2.25 0 0 1 2.25 2.25V20.5L12 16.25 6.5 20.5Z" />,
);
export const BriefcaseIcon = icon(
  <>
    <rect x="3" y="7.25" width="18" height="12.75" rx="2.25" />
    <path d="M8.5 7.25V5.75A1.75 1.75 0 0 1 10.25 4h3.5a1.75 1.75 0 0 1 1.75 1.75v1.5M3 12.25c5.6 2.4 12.4 2.4 18 0" />
  </>,
);
export const BuildingIcon = icon(
  <>
    <rect x="5" y="3" width="14" height="18" rx="1.75" />
    <path d="M9 7.25h1M14 7.25h1M9 11h1M14 11h1M10 21v-4.25a1 1 0 0 1 1-1h2a1 1 0 0 1 1 1V21" />
  </>,
);
/**
 * The two arc flags take the long way round, clockwise, and leave the ring open at the upper
 * right. The tick ends in that gap at 20.25,5.5, outside the ring.
 */
export const CheckCircleIcon = icon(<path d="M20.7 10.3A9 9 0 1 1 15.5 3.7M8.5 11.25l3.25 3.25L20.25 5.5" />);
/**
 * Sets no stroke width of its own, so a caller's replaces the frame's 1.75. `TickBox` asks for
 * size 12 and width 3, which draws a line of 3 × 12 / 24 = 1.5 pixels at the usual text size.
 */
export const CheckIcon = icon(<path d="M4.75 12.75l4.75 4.75L19.25 6.75" />);
export const ChevronDownIcon = icon(<path d="M6 9.25l6 6 6-6" />);
export const ChevronLeftIcon = icon(<path d="M14.75 6l-6 6 6 6" />);
export const ChevronRightIcon = icon(<path d="M9.25 6l6 6-6 6" />);
export const ClockIcon = icon(
  <>
    <circle cx="12" cy="12" r="9" />
    <path d="M12 6.75V12l3.5 2.25" />
  </>,
);
export const CodeBlockIcon = icon(
  <>
    <rect x="3.25" y="3.25" width="17.5" height="17.5" rx="3" />
    <path d="M10 8.75 6.9 12l3.1 3.25M14 8.75 17.1 12 14 15.25" />
  </>,
);
export const CodeIcon = icon(<path d="M8 6.5 2.75 12 8 17.5M16 6.5 21.25 12 16 17.5" />);
/**
 * The sheet behind is drawn only as far as the edges of the front one, at 8.5. Nothing is filled,
 * so a whole rectangle would show through.
 */
export const CopyIcon = icon(
  <>
    <rect x="8.5" y="8.5" width="12" height="12" rx="2.25" />
    <path d="M15.5 8.5V5.75a2.25 2.25 0 0 0-2.25-2.25h-7.5A2.25 2.25 0 0 0 3.5 5.75v7.5a2.25 2.25 0 0 0 2.25 2.25H8.5" />
  </>,
);
export const CreditCardIcon = icon(
  <>
    <rect x="2.75" y="5" width="18.5" height="14" rx="2.25" />
    <path d="M2.75 9.75h18.5M6.5 15h3.5" />
  </>,
);
export const DollarSignIcon = icon(
  <path d="M12 2.75v18.5M16.8 8c-.4-1.85-2.2-3-4.8-3-2.85 0-4.75 1.3-4.75 3.35C7.25 13.05 17 10.65 17 15.5c0 2.15-2.05 3.5-5 3.5-2.8 0-4.75-1.2-5.1-3.25" />,
);
export const DownloadIcon = icon(
  <path d="M12 3.5v11.25M7.25 10.25 12 15l4.75-4.75M4 16.5v1.75a2.25 2.25 0 0 0 2.25 2.25h11.5A2.25 2.25 0 0 0 20 18.25V16.5" />,
);
export const Edit3Icon = icon(
  <path d="M4 16.25 14.9 5.35a2.05 2.05 0 0 1 2.9 0l.85.85a2.05 2.05 0 0 1 0 2.9L7.75 20H4ZM13 20h7" />,
);
export const EraserIcon = icon(
  <path d="M9 19.75 4 14.75a2 2 0 0 1 0-2.85l7.75-7.75a2 2 0 0 1 2.85 0l5.25 5.25a2 2 0 0 1 0 2.85l-7.5 7.5M8 8.1l7.85 7.85M7 19.75h13.5" />,
);
export const ExternalLinkIcon = icon(
  <path d="M13.75 4H20v6.25M20 4l-9 9M10 5H6.25A2.25 2.25 0 0 0 4 7.25v10.5A2.25 2.25 0 0 0 6.25 20h10.5A2.25 2.25 0 0 0 19 17.75V14" />,
);
export const EyeOffIcon = icon(
  <path d="M9.9 5.95A9.4 9.4 0 0 1 12 5.7c5 0 8.2 3.9 9.5 6.3a15 15 0 0 1-2.4 3.2M6.3 7.5A14.5 14.5 0 0 0 2.5 12c1.3 2.4 4.5 6.3 9.5 6.3a9.3 9.3 0 0 0 4.4-1.1M9.9 9.9a3 3 0 0 0 4.2 4.2M4 4l16 16" />,
);
/**
 * The sheet is the same path as in `FileTextIcon`, so a change to one belongs in both. Its `Z`
 * draws the slanted corner from 19,8.25 back to 13.75,3, and the fold starts and ends on those two
 * points.
 */
export const FileCheckIcon = icon(
  <>
    <path d="M13.75 3h-6.5A2.25 2.25 0 0 0 5 5.25v13.5A2.25 2.25 0 0 0 7.25 21h9.5A2.25 2.25 0 0 0 19 18.75V8.25ZM13.75 3v4a1.25 1.25 0 0 0 1.25 1.25h4" />
    <path d="M9 14.5l2.1 2.1 4-4.35" />
  </>,
);
export const FileTextIcon = icon(
  <>
    <path d="M13.75 3h-6.5A2.25 2.25 0 0 0 5 5.25v13.5A2.25 2.25 0 0 0 7.25 21h9.5A2.25 2.25 0 0 0 19 18.75V8.25ZM13.75 3v4a1.25 1.25 0 0 0 1.25 1.25h4" />
    <path d="M8.75 12.5h6.5M8.75 16.25h4" />
  </>,
);
export const FolderIcon = icon(
  <path d="M3 6.75A2.25 2.25 0 0 1 5.25 4.5h3.55a2 2 0 0 1 1.5.7l1.05 1.2a2 2 0 0 0 1.5.7h5.9A2.25 2.25 0 0 1 21 9.35v7.9a2.25 2.25 0 0 1-2.25 2.25H5.25A2.25 2.25 0 0 1 3 17.25Z" />,
);
export const ForwardIcon = icon(<path d="M4 19v-4.25A5.25 5.25 0 0 1 9.25 9.5H20M14.75 4.25 20 9.5l-5.25 5.25" />);
export const GripVerticalIcon = icon(
  <>
    <circle cx="9" cy="6" r="1.4" fill="currentColor" stroke="none" />
    <circle cx="15" cy="6" r="1.4" fill="currentColor" stroke="none" />
    <circle cx="9" cy="12" r="1.4" fill="currentColor" stroke="none" />
    <circle cx="15" cy="12" r="1.4" fill="currentColor" stroke="none" />
    <circle cx="9" cy="18" r="1.4" fill="currentColor" stroke="none" />
    <circle cx="15" cy="18" r="1.4" fill="currentColor" stroke="none" />
  </>,
);
export const HashIcon = icon(<path d="M9.75 3.75l-2 16.5M16.25 3.75l-2 16.5M4.25 9h16M3.75 15h16" />);
export const HelpCircleIcon = icon(
  <>
    <circle cx="12" cy="12" r="9" />
    <path d="M9.35 9.3a2.7 2.7 0 1 1 3.85 2.45c-.8.4-1.2.9-1.2 1.75" />
    <circle cx="12" cy="16.6" r="1.25" fill="currentColor" stroke="none" />
  </>,
);
export const HomeIcon = icon(
  <path d="M4 10.4l8-6.65 8 6.65v8.1a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2ZM9.5 20.5v-5a1.25 1.25 0 0 1 1.25-1.25h2.5a1.25 1.25 0 0 1 1.25 1.25v5" />,
);
export const InboxIcon = icon(
  <path d="M3 13.25h4.9l1.5 2.5h5.2l1.5-2.5H21M6.15 5.75 3 13.25v4a2.25 2.25 0 0 0 2.25 2.25h13.5A2.25 2.25 0 0 0 21 17.25v-4l-3.15-7.5A2 2 0 0 0 16 4.5H8a2 2 0 0 0-1.85 1.25Z" />,
);
export const InfoIcon = icon(
  <>
    <circle cx="12" cy="12" r="9" />
    <path d="M12 11v5.5" />
    <circle cx="12" cy="7.8" r="1.25" fill="currentColor" stroke="none" />
  </>,
);
export const ItalicIcon = icon(<path d="M10.25 4.75h7M6.75 19.25h7M14.25 4.75l-4.5 14.5" />);
/**
 * The lower two layers are only their front edges, because whole ones would show through the
 * unfilled sheet on top.
 */
export const LayersIcon = icon(
  <path d="M12 3.5 21 8l-9 4.5L3 8ZM3.5 12.25 12 16.5l8.5-4.25M3.5 16.25 12 20.5l8.5-4.25" />,
);
/**
 * The second half is the first turned by 180° about the centre: 9.75,13.25 becomes 14.25,10.75.
 */
export const LinkIcon = icon(
  <path d="M9.75 13.25a4.25 4.25 0 0 0 6.4.45l2.85-2.85a4.25 4.25 0 0 0-6-6L11.75 6.1M14.25 10.75a4.25 4.25 0 0 0-6.4-.45L5 13.15a4.25 4.25 0 0 0 6 6l1.25-1.25" />,
);
export const ListBulletIcon = icon(
  <>
    <path d="M9.5 6.25h11M9.5 12h11M9.5 17.75h11" />
    <circle cx="4.5" cy="6.25" r="1.5" fill="currentColor" stroke="none" />
    <circle cx="4.5" cy="12" r="1.5" fill="currentColor" stroke="none" />
    <circle cx="4.5" cy="17.75" r="1.5" fill="currentColor" stroke="none" />
  </>,
);
/**
 * The bullets are strokes 0.75 long. With round caps they come out 2.5 wide and 1.75 high, lighter
 * than the circles of `ListBulletIcon`, which are 3 across.
 */
export const ListIcon = icon(<path d="M9 6.25h11.5M9 12h11.5M9 17.75h11.5M4 6.25h.75M4 12h.75M4 17.75h.75" />);
export const ListOrderedIcon = icon(
  <path d="M10.5 6.25h10M10.5 12h10M10.5 17.75h10M4 5.25l1.5-1v5.25M3.9 14.95c.5-1.25 2.75-1 2.75.45 0 1.25-1.75 2-2.75 3.85h2.9" />,
);
export const LockIcon = icon(
  <>
    <rect x="4.5" y="10.5" width="15" height="10" rx="2.25" />
    <path d="M8 10.5v-3a4 4 0 0 1 8 0v3" />
  </>,
);
export const MailIcon = icon(
  <>
    <rect x="3" y="5" width="18" height="14" rx="2.25" />
    <path d="M3.75 7.25 12 13l8.25-5.75" />
  </>,
);
export const MessageSquareIcon = icon(
  <path d="M20.5 6.25v8.5A2.25 2.25 0 0 1 18.25 17H9l-5.5 3.75V6.25A2.25 2.25 0 0 1 5.75 4h12.5a2.25 2.25 0 0 1 2.25 2.25Z" />,
);
/**
 * Two arcs between the same two points. The numbers after `9.9 4` are a second arc, since SVG lets
 * a repeated command drop its letter. Its radius of 6.6 is less than half the distance between the
 * points, so it is drawn with about 7.14.
 */
export const MoonIcon = icon(<path d="M20 14.1A8.3 8.3 0 1 1 9.9 4 6.6 6.6 0 0 0 20 14.1Z" />);
export const MoreHorizontalIcon = icon(
  <>
    <circle cx="5.25" cy="12" r="1.5" fill="currentColor" stroke="none" />
    <circle cx="12" cy="12" r="1.5" fill="currentColor" stroke="none" />
    <circle cx="18.75" cy="12" r="1.5" fill="currentColor" stroke="none" />
  </>,
);
/**
 * Lines of no length, which show only as their round caps, so each is a dot as wide as the stroke.
 * A width of 3 matches the circles of radius 1.5 in `MoreHorizontalIcon`. It stands on the path
 * itself, so a `strokeWidth` given to the icon does not change the dots.
 */
export const MoreVerticalIcon = icon(<path d="M12 5.25h0M12 12h0M12 18.75h0" strokeWidth={3} />);
export const PanelLeftCloseIcon = icon(
  <>
    <rect x="3" y="4" width="18" height="16" rx="2.25" />
    <path d="M9 4v16M16.25 9.25 13.5 12l2.75 2.75" />
  </>,
);
/**
 * Only the chevron differs from `PanelLeftCloseIcon`, so a button that swaps the two keeps its
 * frame still.
 */
export const PanelLeftOpenIcon = icon(
  <>
    <rect x="3" y="4" width="18" height="16" rx="2.25" />
    <path d="M9 4v16M13.75 9.25 16.5 12l-2.75 2.75" />
  </>,
);
export const PaperclipIcon = icon(
  <path d="M19.75 11.25 12.25 18.75a5 5 0 0 1-7.1-7.1L13 3.8a3.35 3.35 0 0 1 4.75 4.75l-7.85 7.85a1.7 1.7 0 0 1-2.4-2.4L14.5 7" />,
);
export const PinIcon = icon(<path d="M8.25 3.5h7.5M9.5 3.5v6.25L6.5 13.25v1.75h11v-1.75l-3-3.5V3.5M12 15v5.5" />);
export const PlusIcon = icon(<path d="M12 5v14M5 12h14" />);
export const QuoteIcon = icon(<path d="M4 5.75h16M10 12h10M10 18.25h10M4.75 11v8.25" />);
/**
 * The handle starts about 7.07 from the centre of the lens, just past its radius of 6.75. That
 * lets the round cap vanish in the ring instead of showing inside it.
 */
export const SearchIcon = icon(
  <>
    <circle cx="10.75" cy="10.75" r="6.75" />
    <path d="M15.75 15.75l4.75 4.75" />
  </>,
);
export const SendIcon = icon(<path d="M20.75 3.25 3 9.5l7.25 4.25L14.5 21ZM20.75 3.25l-10.5 10.5" />);
/**
 * The outline has eight teeth of four points each, with tips about 9.4 from the centre and the
 * feet about 7.1. Its points are absolute, so a change to one tooth has to be worked out again for
 * the other seven.
 */
export const SettingsIcon = icon(
  <>
    <path d="M10.21 5.13L10.46 2.73L13.54 2.73L13.79 5.13L15.59 5.88L17.46 4.35L19.65 6.54L18.12 8.41L18.87 10.21L21.27 10.46L21.27 13.54L18.87 13.79L18.12 15.59L19.65 17.46L17.46 19.65L15.59 18.12L13.79 18.87L13.54 21.27L10.46 21.27L10.21 18.87L8.41 18.12L6.54 19.65L4.35 17.46L5.88 15.59L5.13 13.79L2.73 13.54L2.73 10.46L5.13 10.21L5.88 8.41L4.35 6.54L6.54 4.35L8.41 5.88Z" />
    <circle cx="12" cy="12" r="2.9" />
  </>,
);
export const ShoppingBagIcon = icon(
  <path d="M6.25 7.5h11.5l1.25 11a1.85 1.85 0 0 1-1.85 2H6.85A1.85 1.85 0 0 1 5 18.5ZM8.75 10.25V7a3.25 3.25 0 0 1 6.5 0v3.25" />,
);
/** The Slack logo keeps its own colours instead of taking the text colour. */
export const SlackIcon = ({ size = 18, ...rest }: Omit<IconProps, 'title'>) => (
  <svg
    xmlns="http://www.w3.org/2000/svg"
    style={{ width: length(size), height: length(size) }}
    viewBox="0 0 24 24"
    aria-hidden="true"
    {...rest}
  >
    <path fill="#36C5F0" d="M8.9 2.5a2 2 0 0 0 0 4h2V4.5a2 2 0 0 0-2-2Zm0 5.3H3.6a2 2 0 0 0 0 4h5.3a2 2 0 0 0 0-4Z" />
    <path fill="#2EB67D" d="M21.5 9.8a2 2 0 0 0-4 0v2h2a2 2 0 0 0 2-2Zm-5.3 0V4.5a2 2 0 0 0-4 0v5.3a2 2 0 0 0 4 0Z" />
    <path fill="#ECB22E" d="M14.2 22.4a2 2 0 0 0 0-4h-2v2a2 2 0 0 0 2 2Zm0-5.3h5.3a2 2 0 0 0 0-4h-5.3a2 2 0 0 0 0 4Z" />
    <path fill="#E01E5A" d="M1.6 15.1a2 2 0 0 0 4 0v-2h-2a2 2 0 0 0-2 2Zm5.3 0v5.3a2 2 0 0 0 4 0v-5.3a2 2 0 0 0-4 0Z" />
  </svg>
);
export const SmilePlusIcon = icon(
  <>
    <path d="M20.75 12.25A9 9 0 1 1 12.25 3.25M8.25 14a4.6 4.6 0 0 0 7.5 0M18.75 2.5v6M15.75 5.5h6" />
    <circle cx="9.25" cy="9.6" r="1.1" fill="currentColor" stroke="none" />
    <circle cx="14.25" cy="9.6" r="1.1" fill="currentColor" stroke="none" />
  </>,
);
export const SparklesIcon = icon(
  <path d="M10.5 5c.7 4.3 2.7 6.3 7 7-4.3.7-6.3 2.7-7 7-.7-4.3-2.7-6.3-7-7 4.3-.7 6.3-2.7 7-7ZM18.75 3v4M16.75 5h4" />,
);
/**
 * The letter is two pieces that stop at 9.95 and 14.6, which keeps the bar at 12 clear of it.
 */
export const StrikethroughIcon = icon(
  <path d="M4 12h16M16.6 8c-.25-2-2-3.25-4.6-3.25-2.7 0-4.5 1.25-4.5 3.25 0 .8.25 1.45.75 1.95M7.1 15.75c.35 2.2 2.2 3.5 4.95 3.5 2.9 0 4.75-1.3 4.75-3.4 0-.45-.1-.9-.3-1.25" />,
);
/**
 * The rays run from 7.25 to 9.25 from the centre. On the diagonals both are multiplied by 0.707,
 * so 7.25 becomes 5.13 and the ray starts at 12 + 5.13 = 17.13.
 */
export const SunIcon = icon(
  <>
    <circle cx="12" cy="12" r="4" />
    <path d="M12 4.75L12 2.75M17.13 6.87L18.54 5.46M19.25 12L21.25 12M17.13 17.13L18.54 18.54M12 19.25L12 21.25M6.87 17.13L5.46 18.54M4.75 12L2.75 12M6.87 6.87L5.46 5.46" />
  </>,
);
/**
 * Not made with `icon`, whose drawing is fixed and could not take `barColor`. The letter keeps the
 * text colour while the bar takes the given one. `barColor` is taken out of the props here, as
 * `Frame` would pass it on to the `svg`.
 */
export const TextColorIcon = ({ barColor = 'currentColor', ...rest }: IconProps & { barColor?: string }) => (
  <Frame {...rest}>
    <path d="M7 14.75 12 3.5l5 11.25M8.6 11.25h6.8" />
    <rect x="4" y="18" width="16" height="3" rx="1" fill={barColor} stroke="none" />
  </Frame>
);
export const Trash2Icon = icon(
  <path d="M4 6.5h16M9 6.5V5.25A1.75 1.75 0 0 1 10.75 3.5h2.5A1.75 1.75 0 0 1 15 5.25V6.5M5.75 6.5l.8 12a2.15 2.15 0 0 0 2.15 2h6.6a2.15 2.15 0 0 0 2.15-2l.8-12M10 11v5M14 11v5" />,
);
export const TypeIcon = icon(<path d="M4.75 7.75V5h14.5v2.75M12 5v14M9.25 19h5.5" />);
export const UnderlineIcon = icon(<path d="M7 4.25v6.5a5 5 0 0 0 10 0v-6.5M5.5 20h13" />);
/**
 * The cloud is open at the foot between 7.75 and 16.25, an equal distance either side of the arrow
 * at 12.
 */
export const UploadCloudIcon = icon(
  <path d="M7.75 18.5H7a4.55 4.55 0 0 1-.55-9.05 6 6 0 0 1 11.5 1.35 3.9 3.9 0 0 1-.45 7.7h-1.25M12 20.75V12.25M8.75 15.25 12 12l3.25 3.25" />,
);
export const UserIcon = icon(
  <>
    <circle cx="12" cy="8" r="4" />
    <path d="M4.5 20.25c.7-3.8 3.6-5.75 7.5-5.75s6.8 1.95 7.5 5.75" />
  </>,
);
export const UserPlusIcon = icon(
  <>
    <circle cx="9.5" cy="8" r="3.75" />
    <path d="M2.75 20c.6-3.6 3.2-5.5 6.75-5.5s6.15 1.9 6.75 5.5M19 8v6M16 11h6" />
  </>,
);
export const UsersIcon = icon(
  <>
    <circle cx="9" cy="8" r="3.75" />
    <path d="M2.25 20c.6-3.6 3.2-5.5 6.75-5.5s6.15 1.9 6.75 5.5M15.5 4.4a3.75 3.75 0 0 1 0 7.2M18.25 14.9c1.9.8 3.1 2.5 3.5 5.1" />
  </>,
);
export const XIcon = icon(<path d="M6 6l12 12M18 6 6 18" />);
