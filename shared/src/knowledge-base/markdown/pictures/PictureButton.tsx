import { useState, type ReactNode } from 'react';
import { KbImagePreview } from './KbImagePreview';
import styles from './pictures.module.css';

/** Wraps an image so that pressing it opens the preview. */
export function PictureButton({ src, alt, children }: { src: string; alt: string; children: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className={styles['open']}
        aria-label={alt ? `查看大图：${alt}` : '查看大图'}
        onClick={() => setOpen(true)}
      >
        {children}
      </button>
      <KbImagePreview visible={isOpen} uri={src} alt={alt} onClose={() => setOpen(false)} />
    </>
  );
}

export const PictureFailure = ({ name }: { name: string }) => (
  <span className={styles['failure']}>［图片加载失败］{name}</span>
);
