import { IconButton } from '@/design/controls/button';
import { OverlayPortal, useBackdropPress, useDialog } from '@/design/overlay';
import { X } from 'lucide-react';
import { FittedImage } from './FittedImage';
import styles from './pictures.module.css';

interface KbImagePreviewProps {
  visible: boolean;
  uri: string | null;
  alt: string;
  onClose: () => void;
}
/** Shows an image over the whole window. */
export const KbImagePreview = ({ visible, uri, ...props }: KbImagePreviewProps) =>
  visible && uri ? (
    <OverlayPortal layer="modal" fades>
      <Preview uri={uri} {...props} />
    </OverlayPortal>
  ) : null;

function Preview({ uri, alt, onClose }: { uri: string; alt: string; onClose: () => void }) {
  const dialog = useDialog({ name: '图片预览', onDismiss: onClose });
  return (
    <div className={styles['layer']}>
      <button
        type="button"
        tabIndex={-1}
        className={styles['scrim']}
        aria-label="关闭图片预览"
        onClick={useBackdropPress(true, 0, onClose)}
      />
      <div className={styles['card']} {...dialog}>
        <FittedImage src={uri} alt={alt} maxHeight="max(280px, 72dvh)" maxWidth="100vw - 80px" />
        {alt ? <p>{alt}</p> : null}
        <IconButton Icon={X} label="关闭" className={styles['close']} onClick={onClose} />
      </div>
    </div>
  );
}
