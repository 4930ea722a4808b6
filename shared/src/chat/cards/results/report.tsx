import { ChatContext } from '@/conversation/chat-context';
import { extractReportActionFromMessage } from '@/conversation/results/actions';
import type { ReportMessageAction } from '@/conversation/types';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useOptionalStore } from '@/platform/use-optional-store';
import { CardFrame } from './CardFrame';
import { reportText } from './card-texts';
import type { ResultKind } from './kinds';

/** A report, finished or still being written. */
export const report: ResultKind<ReportMessageAction> = {
  find(answer) {
    const action = extractReportActionFromMessage(answer);
    // A finished report is at the end of the answer; an unfinished one stays where it was started.
    return action ? [{ key: 'report', action, index: action.key ? Infinity : action.index }] : [];
  },
  Card: function ReportCard({ action, message, onPress }) {
    const isOpen = useOptionalStore(
      ChatContext.useOptionalStoreApi(),
      ({ reportPreviewVisable, reportPreviewMid }) =>
        reportPreviewVisable && String(reportPreviewMid) === String(message.id),
      false,
    );
    return (
      <CardFrame
        kind="report"
        icon="customer/doc_type_3x.png"
        text={reportText(action, message.type !== 'SYSTEM')}
        isOpen={isOpen}
        onPress={onPress}
      />
    );
  },
  open: ({ key, name }, { chatId, message }) =>
    emitCrossPlatformEvent('chat:reportPreviewOpen', {
      chatId,
      mid: String(message.id),
      ...(key ? { reportKey: key } : {}),
      ...(name ? { reportName: name } : {}),
    }),
};
