import type { ReactNode } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import styles from './mobile-sheet.module.css';

interface ReportPreviewMobileSheetProps {
  visible: boolean;
  onClose: () => void;
  /** Label for screen readers. */
  label?: string;
  children: ReactNode;
}

/** Bottom sheet for narrow pages, which have no room for a side panel. */
export const ReportPreviewMobileSheet = ({
  visible,
  onClose,
  label = '报告预览',
  children,
}: ReportPreviewMobileSheetProps) => (
  <GeneralModal
    visible={visible}
    fromBottom
    accessibilityLabel={label}
    showButton={false}
    contentPadding={0}
    onClose={onClose}
    formContent={<div className={styles.content}>{children}</div>}
  />
);
