/** Where the messages of a share image are laid out, out of sight, before they become a picture. */
export const SHARE_IMAGE_CAPTURE_DOM_ID = 'sw-share-image-capture-host';
export const WEB_CAPTURE_OFFSCREEN_LEFT_PX = -20000;

const isElement = (value: unknown): value is HTMLElement =>
  typeof HTMLElement !== 'undefined' && value instanceof HTMLElement;

/** The page element behind a view, which may be the element itself or a wrapper that knows it. */
export function unwrapWebHostElement(view: unknown): HTMLElement {
  if (isElement(view)) return view;
  if (view && typeof view === 'object') {
    const { getNode, node } = view as { getNode?: unknown; node?: unknown };
    const got: unknown = typeof getNode === 'function' ? getNode.call(view) : undefined;
    if (isElement(got)) return got;
    if (isElement(node)) return node;
  }
  throw new Error('Unable to resolve DOM element for capture');
}

export const resolveWebCaptureRoot = (view: unknown): HTMLElement =>
  (typeof document === 'undefined' ? null : document.getElementById(SHARE_IMAGE_CAPTURE_DOM_ID)) ??
  unwrapWebHostElement(view);

/** The picture must show the final letters; a page that cannot tell is taken as ready. */
export async function waitWebFontsReady(): Promise<void> {
  try {
    if (typeof document !== 'undefined') await document.fonts?.ready;
  } catch {
    // Then with the letters there are.
  }
}
