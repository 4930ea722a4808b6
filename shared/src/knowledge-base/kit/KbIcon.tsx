/*
 * Draws the icons of the knowledge base by short names, so that callers don't import from
 * lucide-react themselves. One table links the names to the components, and both the name type and
 * the list of names are derived from it. `KbIcon` looks up the component and applies the shared
 * size, stroke and colour defaults.
 */
import {
  ArrowLeft,
  ArrowRight,
  ArrowUpRight,
  BookOpen,
  Building2,
  Check,
  ChevronDown,
  ChevronRight,
  ChevronUp,
  CircleAlert,
  CircleQuestionMark,
  Clock,
  Cloud,
  Database,
  Download,
  File,
  Folder,
  Globe,
  History,
  Image,
  Layers,
  LayoutGrid,
  Link,
  Mail,
  Menu,
  MessageSquare,
  Minus,
  Pencil,
  Plus,
  RefreshCw,
  Search,
  Send,
  Sparkles,
  Square,
  Star,
  Target,
  ThumbsDown,
  ThumbsUp,
  Upload,
  X,
  type LucideIcon,
} from 'lucide-react';
import type { CSSProperties } from 'react';

/**
 * `satisfies` checks that the values are icons but keeps the exact keys, which `KbIconName` needs.
 * A type annotation with `Record<string, …>` would widen the names to any string. Renaming a key
 * breaks its callers at compile time.
 */
const ICONS = {
  alert: CircleAlert,
  'arrow-left': ArrowLeft,
  'arrow-right': ArrowRight,
  'arrow-up-right': ArrowUpRight,
  book: BookOpen,
  building: Building2,
  check: Check,
  'chevron-down': ChevronDown,
  'chevron-right': ChevronRight,
  'chevron-up': ChevronUp,
  clock: Clock,
  cloud: Cloud,
  database: Database,
  download: Download,
  file: File,
  folder: Folder,
  globe: Globe,
  grid: LayoutGrid,
  help: CircleQuestionMark,
  history: History,
  image: Image,
  layers: Layers,
  link: Link,
  mail: Mail,
  menu: Menu,
  message: MessageSquare,
  minus: Minus,
  pen: Pencil,
  plus: Plus,
  refresh: RefreshCw,
  search: Search,
  send: Send,
  sparkles: Sparkles,
  star: Star,
  stop: Square,
  target: Target,
  'thumb-down': ThumbsDown,
  'thumb-up': ThumbsUp,
  upload: Upload,
  x: X,
} satisfies Record<string, LucideIcon>;
export type KbIconName = keyof typeof ICONS;
/**
 * The cast is needed because `Object.keys` is typed as `string[]`.
 */
export const KB_ICON_NAMES = Object.keys(ICONS) as KbIconName[];

export const KB_ICON_SIZE = { sm: 15, md: 18, lg: 22 } as const;

interface KbIconProps {
  name: KbIconName;
  size?: number;
  /** Defaults to the text colour. */
  color?: string;
  strokeWidth?: number;
  /**
   * Fills the shape with the text colour, which is also what `color` sets; otherwise only the
   * outline is drawn.
   */
  filled?: boolean;
  /**
   * Spread last, so it can override `color` and the `flex: 'none'` that keeps the icon from
   * shrinking in a row.
   */
  style?: CSSProperties;
}

/** Decorative and hidden from screen readers: the text or button around it has the label. */
export function KbIcon({
  name,
  size = KB_ICON_SIZE.md,
  color,
  strokeWidth = 1.6,
  filled,
  style,
}: KbIconProps) {
  const Icon = ICONS[name];
  return (
    <Icon
      size={size}
      strokeWidth={strokeWidth}
      fill={filled ? 'currentColor' : 'none'}
      style={{ flex: 'none', color, ...style }}
      aria-hidden
    />
  );
}
