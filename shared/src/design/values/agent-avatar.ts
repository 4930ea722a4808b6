/*
 * Supplies what an agent's avatar is drawn from: pictures for a fixed set of ids, an emoji with a
 * background colour, or an initial. The background is found as a colour key, from a map for the
 * listed emojis and by a hash for other text. The key then becomes a CSS variable, so the colour
 * follows the theme.
 */
import type { ThemeColorName } from '@/design/tokens';
import { getLocalImageSource, type ImageSource } from '@/platform/local-image';

/** The avatars offered for outreach assistants; "mimi" is reserved for the demonstration. */
export const OUTREACH_AVATAR_IDS: readonly string[] = Array.from(
  { length: 16 },
  (_, index) => `outreach_avatar_${String(index + 1).padStart(2, '0')}`,
);
export const DEMO_OUTREACH_AVATAR_ID = 'outreach_avatar_mimi';
/** Size of the picture relative to its box. */
export const AGENT_AVATAR_IMAGE_SCALE = 0.65;

/**
 * Surrounding spaces are ignored; null and undefined become an empty string, which is not a listed
 * id.
 */
export const isOutreachAvatarId = (text: string | null | undefined): boolean => {
  const id = text?.trim() ?? '';
  return id === DEMO_OUTREACH_AVATAR_ID || OUTREACH_AVATAR_IDS.includes(id);
};
const buildOutreachAvatarPath = (id: string) => `outreach/avatars/${id}.png`;
export const getOutreachAvatarSource = (id: string): ImageSource =>
  getLocalImageSource(buildOutreachAvatarPath(id));

/** The envelope is listed with and without its emoji variation selector. */
const EMOJIS_BY_COLOR: readonly (readonly [ThemeColorName, readonly string[]])[] = [
  ['YELLOW_2', ['🤝', '🎯', '💡', '✨', '💰', '⚡', '🏆']],
  ['ALI_10', ['🔍', '📊', '\u2709\uFE0F', '\u2709', '🔗', '📋']],
  ['BRAND_10', ['📈', '🚀', '🌍', '🧭']],
  ['BG_HOVER_NEW', ['💼', '🏭', '🛒', '📦']],
];
export const AGENT_EMOJI_BG_MAP: ReadonlyMap<string, ThemeColorName> = new Map(
  EMOJIS_BY_COLOR.flatMap(([color, emojis]) =>
    emojis.map((emoji): [string, ThemeColorName] => [emoji, color]),
  ),
);
/**
 * The hash picks by position, so changing the order or length gives other colours to emojis
 * outside the map.
 */
export const FALLBACK_BG_KEYS = ['YELLOW_2', 'BRAND_10', 'ALI_10', 'BG_HOVER_NEW', 'GLASS_2'] as const;

/**
 * Adds up the UTF-16 code units, so the order of characters does not count: "ab" and "ba" both
 * give 97 + 98 = 195, and 195 % 5 picks the first fallback key. Empty text gives 0.
 */
export function hashEmoji(text: string): number {
  let sum = 0;
  for (let index = 0; index < text.length; index += 1) sum = (sum + text.charCodeAt(index)) % 2147483647;
  return sum;
}

export function resolveAgentAvatarBackgroundKey(emoji: string): ThemeColorName {
  const text = emoji.trim();
  return (
    AGENT_EMOJI_BG_MAP.get(text) ?? FALLBACK_BG_KEYS[hashEmoji(text) % FALLBACK_BG_KEYS.length] ?? 'YELLOW_2'
  );
}
/**
 * `BG_HOVER_NEW` becomes `var(--c-bg-hover-new)`.
 */
export const resolveAgentAvatarBackgroundColor = (emoji: string): string =>
  `var(--c-${resolveAgentAvatarBackgroundKey(emoji).toLowerCase().replaceAll('_', '-')})`;

/** The first code point of the name, in upper case. */
export function resolveAgentAvatarInitial(name: string | null | undefined): string {
  // Destructuring walks the string by code points, so an emoji stored as two code units is not cut
  // in half.
  const [first = ''] = name?.trim() ?? '';
  return /^[a-z]$/.test(first) ? first.toUpperCase() : first;
}

export const DEFAULT_AGENT_AVATAR_EMOJI = '💰';
export const AGENT_AVATAR_EMOJIS: readonly string[] =
  '💰 🎯 🔍 💼 📊 📈 🚀 💡 \u2709\uFE0F ✨ 🌍 🏭 🛒 📦 🤝 🔗 📋 ⚡ 🧭 🏆'.split(' ');
/**
 * `||` instead of `??` lets a blank `avatar_url` fall back to the default too.
 */
export const resolveAgentAvatar = ({ avatar_url }: { avatar_url?: string | null | undefined }): string =>
  avatar_url?.trim() || DEFAULT_AGENT_AVATAR_EMOJI;
