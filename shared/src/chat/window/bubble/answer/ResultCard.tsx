import { memo, useCallback } from 'react';
import { CompanyBasicActionCard } from '../../../cards/results/CompanyBasicActionCard';
import { TendataActionCard } from '../../../cards/results/TendataActionCard';
import { ChatCardActionCard } from '../../../cards/results/ChatCardActionCard';
import { ReportAction } from '../../../cards/results/ReportAction';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { useOptionalStore } from '@/platform/use-optional-store';
import type { AnswerItem } from './anchors';
import { openResult } from './open-result';

interface Props {
  item: Exclude<AnswerItem, { kind: 'interrupt' }>;
  message: ChatMessage;
}

/** Card of one result. Does not render while the text around it grows. */
export const ResultCard = memo(
  function ResultCard({ item, message }: Props) {
    const view = useChatView();
    const open = useCallback(() => openResult(item, message, view), [item, message, view]);
    switch (item.kind) {
      case 'report':
        return <ReportCard item={item} message={message} onPress={open} />;
      case 'chat_card':
        return (
          <ChatCardActionCard
            card={item.action.card}
            // The first-use tour only runs in the user's own chat, not in an example or a shared image.
            {...(view.disableWalkit ? {} : { chatId: message.chat_id ?? view.chatId })}
            onPress={open}
          />
        );
      case 'company_basic':
        return <CompanyBasicActionCard companyBasic={item.action.companyBasic} onPress={open} />;
      case 'tendata':
        return <TendataActionCard action={item.action} onPress={open} />;
    }
  },
  (before, after) =>
    before.item === after.item &&
    before.message.id === after.message.id &&
    before.message.type === after.message.type &&
    before.message.chat_id === after.message.chat_id,
);

function ReportCard({
  item,
  message,
  onPress,
}: {
  item: Extract<AnswerItem, { kind: 'report' }>;
  message: ChatMessage;
  onPress: () => void;
}) {
  const isOpen = useOptionalStore(
    ChatContext.useOptionalStoreApi(),
    ({ reportPreviewVisable, reportPreviewMid }) =>
      reportPreviewVisable && String(reportPreviewMid) === String(message.id),
    false,
  );
  return (
    <ReportAction
      action={item.action}
      isInterrupted={message.type !== 'SYSTEM'}
      isOpen={isOpen}
      onPress={onPress}
    />
  );
}
