import { ReportPreviewMobileSheet } from '@/reports/panel/ReportPreviewMobileSheet';
import { ReportPreviewSidebar } from '@/reports/panel/ReportPreviewSidebar';
import type { PhoneReportProps } from './props';

/** A report in a bottom sheet. */
export const PhoneReport = ({ file, isShared, loadReportMarkdown, onClose }: PhoneReportProps) => (
  <ReportPreviewMobileSheet visible onClose={onClose}>
    <ReportPreviewSidebar
      explicitReportKey={file.key ?? ''}
      loadReportMarkdown={loadReportMarkdown}
      // There is no chat to open.
      sourceChatId={loadReportMarkdown || isShared ? null : file.chat_id}
      mode={isShared ? 'sharing' : 'normal'}
      hideResizeHandle
      onClose={onClose}
    />
  </ReportPreviewMobileSheet>
);
