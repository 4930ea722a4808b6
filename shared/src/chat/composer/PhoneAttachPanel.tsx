import { Camera, File, Image } from 'lucide-react';
import { useScreenFlag } from '@/design/theme';
import { GeneralPressable } from '@/design/controls/pressable';
import type { ComposerStore } from './composer-store';
import styles from './phone-attach.module.css';

/** Attachment options on phones and narrow pages. */
export function PhoneAttachPanel({ composer, onClose }: { composer: ComposerStore; onClose: () => void }) {
  const { handlePickFiles: pick, handleSelectImage: pickImages } = composer.attachments.getState();
  const isWebPage = useScreenFlag((screen) => screen.isMobileWeb);
  const options = [
    ...(isWebPage ? [] : [{ label: '相机', Icon: Camera, run: () => pickImages('camera') }]),
    { label: '相册', Icon: Image, run: () => pickImages('gallery') },
    { label: '文件', Icon: File, run: pick },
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
