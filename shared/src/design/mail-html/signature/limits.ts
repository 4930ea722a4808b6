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

/** Converts a value to an integer within the limits; uses the fallback for 0 and invalid values. */
const toInteger = (value: unknown, fallback: number, min: number, max: number): number =>
  Math.min(max, Math.max(min, Math.round(Number(value) || fallback)));

export const clampImageWidth = (width: unknown): number =>
  toInteger(width, DEFAULT_SIGNATURE_IMAGE_WIDTH, MIN_SIGNATURE_IMAGE_WIDTH, MAX_SIGNATURE_IMAGE_WIDTH);
export const clampSpacerHeight = (height: unknown): number =>
  toInteger(height, DEFAULT_SPACER_HEIGHT, MIN_SPACER_HEIGHT, MAX_SPACER_HEIGHT);
