import { X, ZoomIn, ZoomOut } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { LoadingComponent } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { OverlayPortal, useFocusTrap, useOverlay } from '@/design/overlay';
import { useResponsive } from '@/design/theme';
import { fitImage, zoomIn, zoomOut, type Size } from './fit-image';
import styles from './preview.module.css';
import { publicFileUrl } from './public-file-url';

const IMAGE_LOAD_TIMEOUT_MS = 10_000;

interface ImagePreviewModalProps {
  visible: boolean;
  /** An absolute address, or the storage key of a public file. */
  imageUrl: string;
  onClose: () => void;
  /** Phones show a hint about zooming. */
  isMobile: boolean;
}

/** Shows an image over the whole window. */
export function ImagePreviewModal({ visible, ...props }: ImagePreviewModalProps) {
  return visible ? (
    <OverlayPortal layer="modal">
      <Preview key={props.imageUrl} {...props} />
    </OverlayPortal>
  ) : null;
}

function Preview({ imageUrl, onClose, isMobile }: Omit<ImagePreviewModalProps, 'visible'>) {
  const layer = useRef<HTMLDivElement>(null);
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [natural, setNatural] = useState<Size | null>(null);
  const [scale, setScale] = useState(1);
  const { width, height } = useResponsive();
  useOverlay({ open: true, kind: 'dialog', onEscape: onClose });
  useFocusTrap(layer, true);

  useEffect(() => {
    if (state !== 'loading') return;
    const timer = setTimeout(() => {
      console.warn('Image load timeout');
      setState('failed');
    }, IMAGE_LOAD_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [state]);

  const box = natural ? fitImage(natural, { width, height }) : { width: 200, height: 200 };
  return (
    <div
      ref={layer}
      role="dialog"
      aria-modal="true"
      aria-label="图片预览"
      tabIndex={-1}
      data-sw-ring="none"
      className={styles.layer}
    >
      <img
        src={publicFileUrl(imageUrl)}
        alt=""
        className={styles.image}
        data-shown={state === 'shown' || undefined}
        style={{ ...box, transform: `scale(${scale})` }}
        // An image that loads after the timeout replaces the error.
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
          setNatural({ width: naturalWidth, height: naturalHeight });
          setState('shown');
        }}
        onError={() => setState('failed')}
      />
      {state === 'loading' ? (
        <div className={styles.middle}>
          <LoadingComponent isModal={false} showCard displayText="图片加载中..." />
        </div>
      ) : null}
      {state === 'failed' ? <div className={styles.middle}>图片加载失败</div> : null}
      <div className={styles.controls}>
        <GeneralPressable className={styles.button} accessibilityLabel="关闭预览" onPress={() => onClose()}>
          <X size={20} aria-hidden />
        </GeneralPressable>
        <span className={styles.space} />
        <GeneralPressable
          className={styles.button}
          accessibilityLabel="缩小"
          onPress={() => setScale(zoomOut)}
        >
          <ZoomOut size={20} aria-hidden />
        </GeneralPressable>
        <GeneralPressable className={styles.button} onPress={() => setScale(1)}>
          重置
        </GeneralPressable>
        <GeneralPressable
          className={styles.button}
          accessibilityLabel="放大"
          onPress={() => setScale(zoomIn)}
        >
          <ZoomIn size={20} aria-hidden />
        </GeneralPressable>
      </div>
      {isMobile ? <div className={styles.hint}>点击按钮进行缩放，滑动查看图片细节</div> : null}
    </div>
  );
}
