import { useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { CompanyBasicDetail } from './CompanyBasicDetail';
import { nextPress } from './next-press';
import type { CompanyDetailScopedContentProps } from './props';

/** A profile that chooses among the chats that looked at its company; whoever shows it is not told. */
export function CompanyDetailScopedContent({ initialChatId, ...profile }: CompanyDetailScopedContentProps) {
  const [from, setFrom] = useState(initialChatId);
  const [chatId, setChatId] = useState<ChatId | null>(initialChatId);
  const [press, setPress] = useState(0);
  if (from !== initialChatId) {
    setFrom(initialChatId);
    setChatId(initialChatId);
  }
  return (
    <CompanyBasicDetail
      {...profile}
      selectedChatId={chatId}
      initialAnalysis={Math.max(press, profile.initialAnalysis ?? 0)}
      onOpenChatFactsTab={(chosen) => {
        setChatId(chosen);
        setPress(nextPress());
      }}
      onBackToChatFactsList={chatId === null ? undefined : () => setChatId(null)}
    />
  );
}
