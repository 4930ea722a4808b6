import { pause } from '../pause';
import { resolveWebCaptureRoot, waitWebFontsReady } from './capture-root';

/** The host lies unclipped in the window's corner while it is drawn; every later rule of the page is overruled. */
const ON_STAGE = Object.entries({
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
/** Browsers draw nothing on a larger canvas. What is longer becomes a smaller picture of the whole. */
const LONGEST_SIDE = 65_000;

/** Reading a size makes the page lay out now; the frame after it has the result on screen. */
async function laidOut(element: HTMLElement): Promise<void> {
  element.getBoundingClientRect();
  await new Promise((resolve) => requestAnimationFrame(resolve));
}

/** A PNG data address of the element, which has its own style again afterwards, whatever happened. */
export async function captureDomWithModernScreenshot(element: HTMLElement): Promise<string> {
  const style = element.getAttribute('style');
  element.setAttribute('style', style ? `${style.trim().replace(/;$/, '')}; ${ON_STAGE}` : ON_STAGE);
  try {
    // Out of sight they would not begin to load, and the capture would wait for each until it gives up.
    for (const image of element.querySelectorAll('img')) image.loading = 'eager';
    const { domToPng } = await import('modern-screenshot');
    await laidOut(element);
    await pause(SETTLE_MS);
    const picture = await domToPng(element, {
      scale: 2,
      backgroundColor: '#ffffff',
      // A formula's brackets grow only in its own letters; all other texts have the system's.
      font: element.querySelector('.katex') ? {} : false,
      fetch: { bypassingCache: true },
      timeout: TIMEOUT_MS,
      maximumCanvasSize: LONGEST_SIDE,
    });
    if (!picture.startsWith('data:image/')) throw new Error('The browser has drawn an empty picture');
    return picture;
  } finally {
    if (style === null) element.removeAttribute('style');
    else element.setAttribute('style', style);
  }
}

/** Turns the laid-out messages into a picture. One capture at a time: two would disturb each other's styles. */
export async function captureShareImageStack(view: { readonly current: unknown }): Promise<string> {
  if (!view.current) throw new Error('Missing capture view ref');
  await waitWebFontsReady();
  const element = resolveWebCaptureRoot(view.current);
  await laidOut(element);
  return captureDomWithModernScreenshot(element);
}
