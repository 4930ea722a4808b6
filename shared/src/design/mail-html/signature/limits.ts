export const MAX_SIGNATURE_BLOCKS = 40;
export const MAX_SIGNATURE_IMAGES = 3;
/** Pixels. */
export const MIN_SIGNATURE_IMAGE_WIDTH = 40;
export const MAX_SIGNATURE_IMAGE_WIDTH = 600;
export const DEFAULT_SIGNATURE_IMAGE_WIDTH = 120;
const MIN_SPACER_HEIGHT = 4;
const MAX_SPACER_HEIGHT = 48;
export const DEFAULT_SPACER_HEIGHT = 12;
/** UTF-16 code units of the stored HTML. */
export const MAX_SIGNATURE_HTML_LENGTH = 6000;
export const MAX_SIGNATURE_IMAGE_MB = 2;
export const MAX_SIGNATURE_IMAGE_BYTES = MAX_SIGNATURE_IMAGE_MB * 1024 * 1024;
export const SIGNATURE_IMAGE_TYPES = ['image/png', 'image/jpeg', 'image/webp'] as const;

/** The value as a whole number within the bounds; the fallback for whatever is missing, no number or 0. */
const clamped = (value: unknown, fallback: number, least: number, most: number): number =>
  Math.min(most, Math.max(least, Math.round(Number(value) || fallback)));

export const clampImageWidth = (width: unknown): number =>
  clamped(width, DEFAULT_SIGNATURE_IMAGE_WIDTH, MIN_SIGNATURE_IMAGE_WIDTH, MAX_SIGNATURE_IMAGE_WIDTH);
export const clampSpacerHeight = (height: unknown): number =>
  clamped(height, DEFAULT_SPACER_HEIGHT, MIN_SPACER_HEIGHT, MAX_SPACER_HEIGHT);
