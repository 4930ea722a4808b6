import { memo, useCallback } from 'react';
import { CompanyBasicActionCard } from '../../../cards/results/CompanyBasicActionCard';
import { TendataActionCard } from '../../../cards/results/TendataActionCard';
import { ChatCardActionCard } from '../../../cards/results/ChatCardActionCard';
import { ReportAction } from '../../../cards/results/ReportAction';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { useOptionalStore } from '@/platform/use-optional-store';
import { openResult, type Result } from './open-result';

interface Props {
  item: Result;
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
            // Without a chat, the first-use tour does not explain the card.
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
  item: Extract<Result, { kind: 'report' }>;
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
