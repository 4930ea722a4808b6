import { useMemo } from 'react';
import { encode } from 'uqr';
import styles from './qr-code.module.css';

/** Wide enough to be read from an album as well. */
const SHARP_SIZE = 480;

/** The text as a picture of its squares; empty for one that no code can hold. */
function drawCode(text: string): string {
  try {
    const { data, size } = encode(text || ' ', { border: 1 });
    const square = Math.ceil(SHARP_SIZE / size);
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
 * A text as a code for the phone's camera. A phone cannot scan what it shows itself: pressed for long, a picture (and
 * only that) is read by WeChat or saved for Alipay.
 */
export function QRCode({ value, size = 128 }: { value: string; size?: number }) {
  const picture = useMemo(() => drawCode(value), [value]);
  if (!picture) return <div style={{ width: size, height: size }} />;
  return <img className={styles.code} src={picture} alt="QR code" width={size} height={size} />;
}
