/*
 * Holds the view options and font of code blocks and diagrams, and derives sizes, colors and
 * language labels from loosely typed input, with a fallback for missing values.
 */
import { Radius } from '@/design/tokens';

export type DiagramView = 'diagram' | 'source';
export const VIEW_MODE_OPTIONS: readonly { key: DiagramView; label: string }[] = [
  { key: 'diagram', label: '图表' },
  { key: 'source', label: '源代码' },
];
export const VIEW_MODE_TRACK_PADDING = 4;

export const MonoFontFamily =
  'ui-monospace, SFMono-Regular, Menlo, Monaco, Consolas, "Liberation Mono", "Courier New", monospace';

export interface CodeBlockMetrics {
  fontSize: number;
  lineHeight: number;
  paddingVertical: number;
  paddingHorizontal: number;
  borderRadius: number;
  showHeader: boolean;
}

export function getCodeBlockMetrics(
  fontSize: number | undefined,
  isVerySmallScreen: boolean,
): CodeBlockMetrics {
  const standard = isVerySmallScreen ? 11 : 13;
  // A given size takes precedence over the screen: 16 gives 13.12, rounded to 13, and 12 gives
  // 9.84, raised to the minimum of 10. Zero counts as not given.
  const size = fontSize ? Math.max(10, Math.round(fontSize * 0.82)) : standard;
  return {
    fontSize: size,
    lineHeight: Math.round(size * 1.55),
    paddingVertical: isVerySmallScreen ? 10 : 12,
    paddingHorizontal: isVerySmallScreen ? 12 : 14,
    borderRadius: Radius[6],
    showHeader: true,
  };
}

export interface CodeBlockTokens {
  background: string;
  text: string;
  muted: string;
  action: string;
}

/**
 * Copies just these four fields, so extra properties of the argument are dropped.
 */
export const buildCodeBlockTokens = ({
  background,
  text,
  muted,
  action,
}: CodeBlockTokens): CodeBlockTokens => ({ background, text, muted, action });

/**
 * Entries must be lower case, as names are trimmed and lowercased before the lookup.
 */
const UNNAMED_LANGUAGES = new Set(['', 'text', 'plain', 'plaintext']);

/** The language shown above a code block; null for plain text. */
export function normalizeCodeLanguage(language: string | null | undefined): string | null {
  const name = (language ?? '').trim().toLowerCase();
  return UNNAMED_LANGUAGES.has(name) ? null : name;
}

const DEFAULT_FONT_SIZE = 16;

export function resolveFontSize(value: unknown): number {
  // parseFloat reads a leading number, so "18px" gives 18. NaN, infinite values and other types
  // end in the default, but zero and negative numbers pass through.
  const size = typeof value === 'string' ? Number.parseFloat(value) : value;
  return typeof size === 'number' && Number.isFinite(size) ? size : DEFAULT_FONT_SIZE;
}
