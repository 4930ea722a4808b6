import { domToPng } from 'modern-screenshot';
import { afterEach, expect, it, vi } from 'vitest';
import { SHARE_IMAGE_CAPTURE_DOM_ID } from './capture-root';
import { captureShareImageStack } from './capture-share-image';

vi.mock('modern-screenshot', () => ({ domToPng: vi.fn<typeof domToPng>() }));
const capture = vi.mocked(domToPng);
afterEach(() => document.body.replaceChildren());

it.each([null, 'left: -20000px; opacity: 0;'])(
  'restores the style %j after success and failure',
  async (style) => {
    const host = document.body.appendChild(document.createElement('div'));
    if (style !== null) host.setAttribute('style', style);
    capture.mockImplementationOnce(async () => {
      expect([host.style.left, host.style.opacity, host.style.getPropertyPriority('left')]).toEqual([
        '0px',
        '1',
        'important',
      ]);
      return 'data:image/png;base64,AA==';
    });
    expect(await captureShareImageStack({ current: host })).toBe('data:image/png;base64,AA==');
    expect(host.getAttribute('style')).toBe(style);
    capture.mockRejectedValueOnce(new Error('too slow'));
    await expect(captureShareImageStack({ current: host })).rejects.toThrow('too slow');
    expect(host.getAttribute('style')).toBe(style);
    // The result of a canvas that exceeds the browser's limits.
    capture.mockResolvedValueOnce('data:,');
    await expect(captureShareImageStack({ current: host })).rejects.toThrow('empty picture');
  },
);

it('captures the share image element if it exists, otherwise the element of the view', async () => {
  capture.mockImplementation(async (node) => `data:image/${(node as unknown as Element).className}`);
  const element = Object.assign(document.createElement('div'), { className: 'own' });
  expect(await captureShareImageStack({ current: { getNode: () => element } })).toBe('data:image/own');
  expect(await captureShareImageStack({ current: { getNode: () => null, node: element } })).toBe(
    'data:image/own',
  );
  await expect(captureShareImageStack({ current: {} })).rejects.toThrow(
    'Unable to resolve DOM element for capture',
  );
  await expect(captureShareImageStack({ current: null })).rejects.toThrow('Missing capture view ref');
  const host = Object.assign(document.createElement('div'), {
    className: 'host',
    id: SHARE_IMAGE_CAPTURE_DOM_ID,
  });
  document.body.append(host);
  expect(await captureShareImageStack({ current: element })).toBe('data:image/host');
});
