import { pause } from '../pause';
import { resolveWebCaptureRoot, waitWebFontsReady } from './capture-root';

/** Styles of the element during the capture: unclipped in the corner of the window. Overrides all other rules. */
const CAPTURE_STYLE = Object.entries({
  position: 'fixed',
  left: '0',
  top: '0',
  transform: 'none',
  'z-index': '0',
  'pointer-events': 'none',
  visibility: 'visible',
  opacity: '1',
  'max-height': 'none',
  overflow: 'visible',
})
  .map(([name, value]) => `${name}: ${value} !important`)
  .join('; ');
const SETTLE_MS = 80;
const TIMEOUT_MS = 60_000;
/** Maximum canvas size of browsers; longer content is scaled down. */
const MAX_CANVAS_SIZE = 65_000;

/** Waits for the layout: reading the size forces it, and it is visible in the next frame. */
async function waitForLayout(element: HTMLElement): Promise<void> {
  element.getBoundingClientRect();
  await new Promise((resolve) => requestAnimationFrame(resolve));
}

/** Captures an element as a PNG data URL. Its style is restored afterwards, also after an error. */
export async function captureDomWithModernScreenshot(element: HTMLElement): Promise<string> {
  const style = element.getAttribute('style');
  element.setAttribute(
    'style',
    style ? `${style.trim().replace(/;$/, '')}; ${CAPTURE_STYLE}` : CAPTURE_STYLE,
  );
  try {
    // Lazy images outside of the view would not load, and the capture would wait for them until its timeout.
    for (const image of element.querySelectorAll('img')) image.loading = 'eager';
    const { domToPng } = await import('modern-screenshot');
    await waitForLayout(element);
    await pause(SETTLE_MS);
    const picture = await domToPng(element, {
      scale: 2,
      backgroundColor: '#ffffff',
      // Only formulas need embedded fonts; other text uses system fonts.
      font: element.querySelector('.katex') ? {} : false,
      fetch: { bypassingCache: true },
      timeout: TIMEOUT_MS,
      maximumCanvasSize: MAX_CANVAS_SIZE,
    });
    if (!picture.startsWith('data:image/')) throw new Error('The browser has drawn an empty picture');
    return picture;
  } finally {
    if (style === null) element.removeAttribute('style');
    else element.setAttribute('style', style);
  }
}

/** Creates the share image. Must not run twice at the same time, as both would change the style of the element. */
export async function captureShareImageStack(view: { readonly current: unknown }): Promise<string> {
  if (!view.current) throw new Error('Missing capture view ref');
  await waitWebFontsReady();
  const element = resolveWebCaptureRoot(view.current);
  await waitForLayout(element);
  return captureDomWithModernScreenshot(element);
}
