import { CirclePlus, CircleX } from 'lucide-react';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './phone-attach.module.css';

/** Replaces the send button while there is nothing to send. */
export const PhoneAttachToggle = ({ open, onToggle }: { open: boolean; onToggle: () => void }) => {
  const Icon = open ? CircleX : CirclePlus;
  return (
    <GeneralPressable
      className={styles.toggle}
      accessibilityLabel="添加文件"
      onPress={onToggle}
      webDomProps={{ 'aria-expanded': open }}
    >
      <Icon size={26} strokeWidth={1.6} aria-hidden />
    </GeneralPressable>
  );
};
