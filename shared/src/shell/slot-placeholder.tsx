import { X } from 'lucide-react';
import type { ComponentType } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './slot-placeholder.module.css';

/** Said wherever something can be opened that does not exist yet; an empty box would look broken. */
const COMING = '这项功能还在准备中';

/** Stands for a dialog: named, and as easy to close as the real one. */
export function dialogPlaceholder<Props extends object>(
  title: string,
  read: (props: Props) => { visible: boolean; onClose: () => void },
): ComponentType<Props> {
  const Placeholder = (props: Props) => (
    <GeneralModal
      {...read(props)}
      title={title}
      description={COMING}
      singleButton
      showButton={false}
      width={480}
      formContent={null}
    />
  );
  return Placeholder;
}

/** Stands for what fills a dialog that its host draws, and that has no title bar. */
export function dialogContentPlaceholder(title: string): ComponentType<{ onClose: () => void }> {
  const Placeholder = ({ onClose }: { onClose: () => void }) => (
    <div className={styles.content}>
      <div>
        <h2>{title}</h2>
        <p>{COMING}</p>
      </div>
      <GeneralPressable accessibilityLabel="关闭弹窗" className={styles.close} onPress={onClose}>
        <X size={16} aria-hidden />
      </GeneralPressable>
    </div>
  );
  return Placeholder;
}
