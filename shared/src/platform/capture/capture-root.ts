/** The id of the invisible element in which the messages of a share image are rendered. */
export const SHARE_IMAGE_CAPTURE_DOM_ID = 'sw-share-image-capture-host';
export const WEB_CAPTURE_OFFSCREEN_LEFT_PX = -20000;

const isElement = (value: unknown): value is HTMLElement =>
  typeof HTMLElement !== 'undefined' && value instanceof HTMLElement;

/** Returns the DOM element of a view, which is the element itself or a wrapper with `getNode` or `node`. */
export function unwrapWebHostElement(view: unknown): HTMLElement {
  if (isElement(view)) return view;
  if (view && typeof view === 'object') {
    const { getNode, node } = view as { getNode?: unknown; node?: unknown };
    const element: unknown = typeof getNode === 'function' ? getNode.call(view) : undefined;
    if (isElement(element)) return element;
    if (isElement(node)) return node;
  }
  throw new Error('Unable to resolve DOM element for capture');
}

export const resolveWebCaptureRoot = (view: unknown): HTMLElement =>
  (typeof document === 'undefined' ? null : document.getElementById(SHARE_IMAGE_CAPTURE_DOM_ID)) ??
  unwrapWebHostElement(view);

/** Waits for web fonts, so that the image shows the final ones. Browsers without support are treated as ready. */
export async function waitWebFontsReady(): Promise<void> {
  try {
    if (typeof document !== 'undefined') await document.fonts?.ready;
  } catch {
    // Continues with the available fonts.
  }
}
