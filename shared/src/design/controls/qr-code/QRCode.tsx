import { useMemo } from 'react';
import { encode } from 'uqr';
import styles from './qr-code.module.css';

/** Image size in px; large enough to be recognized when saved to an album. */
const IMAGE_SIZE = 480;

/** Draws the code as a data URL; returns '' if the text is too long for a QR code. */
function drawCode(text: string): string {
  try {
    const { data, size } = encode(text || ' ', { border: 1 });
    const square = Math.ceil(IMAGE_SIZE / size);
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = size * square;
    const pen = canvas.getContext('2d');
    if (!pen) return '';
    pen.fillStyle = '#fff';
    pen.fillRect(0, 0, canvas.width, canvas.height);
    pen.fillStyle = '#000';
    data.forEach((row, y) =>
      row.forEach((isDark, x) => isDark && pen.fillRect(x * square, y * square, square, square)),
    );
    return canvas.toDataURL();
  } catch {
    return '';
  }
}

/**
 * A QR code. Rendered as an `<img>`, because on the phone itself users scan it by a long press, which WeChat and Alipay
 * support only for images.
 */
export function QRCode({ value, size = 128 }: { value: string; size?: number }) {
  const picture = useMemo(() => drawCode(value), [value]);
  if (!picture) return <div style={{ width: size, height: size }} />;
  return <img className={styles.code} src={picture} alt="QR code" width={size} height={size} />;
}
