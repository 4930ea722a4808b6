import { Camera, File, Image } from 'lucide-react';
import { useScreenFlag } from '@/design/theme';
import { GeneralPressable } from '@/design/controls/pressable';
import { Platform } from '@/platform/platform';
import type { ComposerStore } from './composer-store';
import styles from './phone-attach.module.css';

/** Attachment options on phones and narrow pages. */
export function PhoneAttachPanel({ composer, onClose }: { composer: ComposerStore; onClose: () => void }) {
  const { handlePickFiles: pick } = composer.attachments.getState();
  const isWebPage = useScreenFlag((screen) => screen.isMobileWeb);
  const options = [
    // This client has no camera support.
    ...(isWebPage ? [] : [{ label: '相机', Icon: Camera, run: () => {} }]),
    // Phone apps have no file dialog for images.
    { label: '相册', Icon: Image, run: () => (Platform.OS === 'web' ? pick('image/*') : undefined) },
    { label: '文件', Icon: File, run: () => pick() },
  ];
  return (
    <div className={styles.panel}>
      {options.map(({ label, Icon, run }) => (
        <GeneralPressable
          key={label}
          className={styles.way}
          onPress={() => {
            onClose();
            return run();
          }}
        >
          <span>
            <Icon size={24} strokeWidth={1.6} aria-hidden />
          </span>
          {label}
        </GeneralPressable>
      ))}
    </div>
  );
}
