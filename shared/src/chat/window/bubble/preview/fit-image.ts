export interface Size {
  width: number;
  height: number;
}

/** Scales an image down to leave a margin; small images keep their size. */
export function fitImage(image: Size, window: Size): Size {
  const hasSize = image.width > 0 && image.height > 0;
  const { width, height } = hasSize ? image : { width: window.width * 0.6, height: window.height * 0.6 };
  const scale = Math.min(1, (window.width * 0.95) / width, (window.height * 0.9) / height);
  return { width: width * scale, height: height * scale };
}

const MIN_SCALE = 0.5;
const MAX_SCALE = 3;
const ZOOM_STEP = 1.2;
export const zoomIn = (scale: number): number => Math.min(MAX_SCALE, scale * ZOOM_STEP);
export const zoomOut = (scale: number): number => Math.max(MIN_SCALE, scale / ZOOM_STEP);
