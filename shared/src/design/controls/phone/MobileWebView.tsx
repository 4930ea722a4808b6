import { X } from 'lucide-react';
import { OverlayPortal, useDialog } from '../../overlay';
import { GeneralPressable } from '../pressable/GeneralPressable';
import { BlurViewWrapper } from './BlurViewWrapper';
import styles from './phone.module.css';

interface MobileWebViewProps {
  visible: boolean;
  onClose: () => void;
  url: string;
  title?: string;
}

/** The web page viewer of native phone clients. Here it only shows that previews are not supported. */
export function MobileWebView({ visible, ...viewer }: MobileWebViewProps) {
  return visible ? (
    <OverlayPortal layer="modal">
      <Viewer {...viewer} />
    </OverlayPortal>
  ) : null;
}

function Viewer({ onClose, title }: Omit<MobileWebViewProps, 'visible'>) {
  const dialog = useDialog({ name: title, onDismiss: onClose });
  return (
    <div {...dialog} className={styles['viewer']}>
      <BlurViewWrapper style={{ height: 45 }}>
        <div className={styles['viewerHeader']}>
          <GeneralPressable className={styles['back']} accessibilityLabel="关闭" onPress={() => onClose()}>
            <X size={24} aria-hidden />
          </GeneralPressable>
          <h1 className={styles['viewerTitle']}>{title}</h1>
        </div>
      </BlurViewWrapper>
      <p className={styles['notice']}>当前平台不支持页面预览</p>
    </div>
  );
}
