import { useState } from 'react';
import type { ChatId } from '@/conversation/types';
import { CompanyBasicDetail } from './CompanyBasicDetail';
import { nextRequestId } from './next-request-id';
import type { CompanyDetailScopedContentProps } from './props';

/** A profile that manages the selected chat itself. */
export function CompanyDetailScopedContent({ initialChatId, ...profile }: CompanyDetailScopedContentProps) {
  const [previousInitialId, setPreviousInitialId] = useState(initialChatId);
  const [chatId, setChatId] = useState<ChatId | null>(initialChatId);
  const [requestId, setRequestId] = useState(0);
  if (previousInitialId !== initialChatId) {
    setPreviousInitialId(initialChatId);
    setChatId(initialChatId);
  }
  return (
    <CompanyBasicDetail
      {...profile}
      selectedChatId={chatId}
      analysisRequestId={Math.max(requestId, profile.analysisRequestId ?? 0)}
      onOpenAnalysisTab={(chosen) => {
        setChatId(chosen);
        setRequestId(nextRequestId());
      }}
      onBackToAnalysisList={chatId === null ? undefined : () => setChatId(null)}
    />
  );
}
