import { ReportPreviewMobileSheet } from '@/reports/panel/ReportPreviewMobileSheet';
import { ReportPreviewSidebar } from '@/reports/panel/ReportPreviewSidebar';
import type { PhoneReportProps } from './props';

/** A report in a bottom sheet. If `loadReportMarkdown` provides the text, there is no chat to open. */
export const PhoneReport = ({ file, isShared, loadReportMarkdown, onClose }: PhoneReportProps) => (
  <ReportPreviewMobileSheet visible onClose={onClose}>
    <ReportPreviewSidebar
      explicitReportKey={file.key ?? ''}
      loadReportMarkdown={loadReportMarkdown}
      sourceChatId={loadReportMarkdown || isShared ? null : file.chat_id}
      mode={isShared ? 'sharing' : 'normal'}
      hideResizeHandle
      onClose={onClose}
    />
  </ReportPreviewMobileSheet>
);
