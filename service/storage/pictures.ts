import { encode } from 'uqr';
import { escapeHtml } from '../core';
import { png, type Colour } from './png';

const WHITE: Colour = [255, 255, 255];
const INK: Colour = [24, 32, 38];

const isInCircle = (x: number, y: number, radius: number) => x * x + y * y < radius * radius;

/** An avatar: a person's outline on a coloured background. */
export function avatarPicture([red, green, blue]: Colour, size = 160): Uint8Array {
  const centre = size / 2;
  const rows = Array.from({ length: size }, (_, y) => {
    const light = 1 + 0.25 * (1 - y / size);
    const shade = (part: number) => Math.min(255, Math.round(part * light));
    return [shade(red), shade(green), shade(blue)] as const;
  });
  return png(size, (x, y) => {
    const isHead = isInCircle(x - centre, y - size * 0.4, size * 0.17);
    const isShoulder = isInCircle((x - centre) * 0.85, y - size * 1.02, size * 0.36);
    return isHead || isShoulder ? WHITE : rows[y]!;
  });
}

/** A QR code with this text. */
export function qrPicture(text: string): Uint8Array {
  const scale = 10;
  const { data, size } = encode(text, { border: 2 });
  return png(size * scale, (x, y) => (data[Math.floor(y / scale)]?.[Math.floor(x / scale)] ? INK : WHITE));
}

/** A cover picture with a caption. */
export function coverPicture(caption: string, hue: number): string {
  const hslColor = (lightness: number, turn = 0) => `hsl(${(hue + turn) % 360} 48% ${lightness}%)`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360" viewBox="0 0 640 360">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${hslColor(90)}"/><stop offset="1" stop-color="${hslColor(76, 24)}"/></linearGradient></defs>
<rect width="640" height="360" fill="url(#g)"/>
<circle cx="530" cy="80" r="120" fill="${hslColor(94)}" opacity=".6"/><circle cx="90" cy="330" r="150" fill="${hslColor(70, 40)}" opacity=".35"/>
<text x="320" y="150" text-anchor="middle" font-family="system-ui, 'Noto Sans CJK SC', sans-serif" font-size="34" font-weight="600" fill="${hslColor(24)}">${escapeHtml(caption)}</text></svg>`;
}
