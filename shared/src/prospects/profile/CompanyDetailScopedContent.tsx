import { useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { CompanyBasicDetail } from './CompanyBasicDetail';
import type { CompanyDetailScopedContentProps } from './props';

/** A profile that chooses among the chats that looked at its company; whoever shows it is not told. */
export function CompanyDetailScopedContent({ initialChatId, ...profile }: CompanyDetailScopedContentProps) {
  const [from, setFrom] = useState(initialChatId);
  const [chatId, setChatId] = useState<ChatId | null>(initialChatId);
  if (from !== initialChatId) {
    setFrom(initialChatId);
    setChatId(initialChatId);
  }
  return (
    <CompanyBasicDetail
      {...profile}
      selectedChatId={chatId}
      onOpenChatFactsTab={setChatId}
      onBackToChatFactsList={chatId === null ? undefined : () => setChatId(null)}
    />
  );
}
