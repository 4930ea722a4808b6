import { Building2, X } from 'lucide-react';
import { CountBadge } from '@/chat/window/header/CountBadge';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './case-preview.module.css';

interface ChatEmptyCasePreviewHeaderProps {
  title: string;
  sharingCompaniesLength: number;
  onOpenProspects: () => void;
  onClose: () => void;
}

/** Header of an example on phones, with a button for its companies. */
export const ChatEmptyCasePreviewHeader = (props: ChatEmptyCasePreviewHeaderProps) => (
  <header className={styles.bar}>
    <span className={styles.side} />
    <h2 className={styles.title}>{props.title}</h2>
    <div className={styles.side}>
      {props.sharingCompaniesLength > 0 ? (
        <GeneralPressable
          className={styles.action}
          accessibilityLabel="潜客列表"
          onPress={() => props.onOpenProspects()}
        >
          <Building2 size={22} strokeWidth={1.75} aria-hidden />
          <CountBadge count={props.sharingCompaniesLength} />
        </GeneralPressable>
      ) : null}
      <GeneralPressable className={styles.action} accessibilityLabel="关闭" onPress={() => props.onClose()}>
        <X size={20} aria-hidden />
      </GeneralPressable>
    </div>
  </header>
);
