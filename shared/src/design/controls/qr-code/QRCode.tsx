import { useMemo } from 'react';
import { encode } from 'uqr';
import styles from './qr-code.module.css';

/** The dark squares as one path; empty for a text that no code can hold. */
function drawCode(text: string): { size: number; path: string } {
  try {
    const { data, size } = encode(text || ' ', { border: 1 });
    const squares = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')));
    return { size, path: squares.join('') };
  } catch {
    return { size: 1, path: '' };
  }
}

/** A text as a code for the phone's camera. It stays black on white in both palettes. */
export function QRCode({ value, size = 128 }: { value: string; size?: number }) {
  const code = useMemo(() => drawCode(value), [value]);
  if (!code.path) return <div style={{ width: size, height: size }} />;
  return (
    <svg
      role="img"
      aria-label="QR code"
      className={styles.code}
      width={size}
      height={size}
      viewBox={`0 0 ${code.size} ${code.size}`}
      shapeRendering="crispEdges"
    >
      <path d={code.path} />
    </svg>
  );
}
