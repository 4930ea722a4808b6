import { useState, type CSSProperties } from 'react';
import styles from './pictures.module.css';

interface FittedImageProps {
  src: string;
  alt: string;
  /** In px, or any CSS length. */
  maxHeight: number | string;
  /** Else its place is as wide as it gets. */
  maxWidth?: string;
  allowUpscale?: boolean | undefined;
  onError?: () => void;
}
/** Until its size is known a picture is taken for one of 16 to 10. */
const GUESS = 1.6;

/** A whole picture, as wide as its place and no higher than it may be; never larger than it is unless allowed. */
export function FittedImage({
  src,
  alt,
  maxHeight,
  maxWidth = '100%',
  allowUpscale = false,
  onError,
}: FittedImageProps) {
  const [size, setSize] = useState<{ src: string; width: number; height: number } | null>(null);
  const own = size?.src === src && size.width && size.height ? size : null;
  const ratio = own ? own.width / own.height : GUESS;
  const highest = typeof maxHeight === 'number' ? `${maxHeight}px` : maxHeight;
  const widest = own && !allowUpscale ? `${own.width}px, ` : '';
  const style: CSSProperties = {
    width: `min(${maxWidth}, ${widest}calc(${highest} * ${ratio}))`,
    aspectRatio: ratio,
  };
  return (
    <img
      src={src}
      alt={alt}
      className={styles['image']}
      style={style}
      onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
        setSize({ src, width, height })
      }
      onError={onError}
    />
  );
}
