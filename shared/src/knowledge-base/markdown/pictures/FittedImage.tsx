import { useState, type CSSProperties } from 'react';
import styles from './pictures.module.css';

interface FittedImageProps {
  src: string;
  alt: string;
  /** In px, or any CSS length. */
  maxHeight: number | string;
  /** Defaults to the width of its container. */
  maxWidth?: string;
  allowUpscale?: boolean | undefined;
  onError?: () => void;
}
/** Aspect ratio assumed until the image has loaded. */
const DEFAULT_RATIO = 1.6;

/** Fits an image into a width and a height, without enlarging it unless allowed. */
export function FittedImage({
  src,
  alt,
  maxHeight,
  maxWidth = '100%',
  allowUpscale = false,
  onError,
}: FittedImageProps) {
  const [size, setSize] = useState<{ src: string; width: number; height: number } | null>(null);
  const natural = size?.src === src && size.width && size.height ? size : null;
  const ratio = natural ? natural.width / natural.height : DEFAULT_RATIO;
  const heightLimit = typeof maxHeight === 'number' ? `${maxHeight}px` : maxHeight;
  const naturalLimit = natural && !allowUpscale ? `${natural.width}px, ` : '';
  const style: CSSProperties = {
    width: `min(${maxWidth}, ${naturalLimit}calc(${heightLimit} * ${ratio}))`,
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
