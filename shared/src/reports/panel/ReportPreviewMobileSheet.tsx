import type { ReactNode } from 'react';
import { GeneralModal } from '@/design/controls/modal';
import styles from './mobile-sheet.module.css';

interface ReportPreviewMobileSheetProps {
  visible: boolean;
  onClose: () => void;
  /** What it holds, for screen readers. */
  label?: string;
  children: ReactNode;
}

/** On a narrow page a report, or whatever else has no room beside it, comes up from below. */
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
