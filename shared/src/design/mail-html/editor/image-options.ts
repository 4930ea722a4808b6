export const DEFAULT_IMAGE_WIDTH_OPTIONS = [120, 200, 320, 480] as const;

export interface RichTextImageOptions {
  /** Pixels, one button each. */
  widthOptions?: readonly number[];
  minWidth?: number;
  maxWidth?: number;
  /** No limit if 0 or undefined. */
  maxCount?: number;
  defaultWidth?: number;
}

export interface ResolvedImageOptions {
  widthOptions: readonly number[];
  minWidth: number;
  maxWidth: number;
  maxCount: number | undefined;
  defaultWidth: number;
}

export function resolveImageOptions(options: RichTextImageOptions = {}): ResolvedImageOptions {
  const widthOptions = options.widthOptions ?? DEFAULT_IMAGE_WIDTH_OPTIONS;
  const minWidth = Math.max(1, Math.round(options.minWidth ?? 40));
  const maxWidth = Math.max(minWidth, Math.round(options.maxWidth ?? 600));
  const width = Math.round(options.defaultWidth ?? widthOptions[0] ?? 120);
  return {
    widthOptions,
    minWidth,
    maxWidth,
    maxCount: options.maxCount && options.maxCount > 0 ? options.maxCount : undefined,
    defaultWidth: Math.min(maxWidth, Math.max(minWidth, width)),
  };
}
