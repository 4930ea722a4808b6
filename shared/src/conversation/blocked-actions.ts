import { useCallback } from 'react';
import { useToast } from '@/design/theme';
import type { MessageId } from './types';

/** A card that the user clicked in an embedded chat, which has no panel to open it. */
export type ChatCardSidebarBlockedAction =
  | { type: 'chatCard'; chatCardId: number; chatCardName?: string }
  | { type: 'company'; companyId: number; title?: string }
  | { type: 'tendata'; messageId: MessageId; title?: string }
  | { type: 'report'; reportKey?: string; reportName?: string };

/** The message that tells the user where to open the card; null if the surrounding screen opens it. */
export type BlockedActionCopy = Record<ChatCardSidebarBlockedAction['type'], string | null>;

const DEFAULT_BLOCKED_ACTION_COPY: BlockedActionCopy = {
  chatCard: '潜客列表请到「对话」页查看',
  company: '该客户详情请到「对话」或潜客管理查看',
  tendata: '海关数据请到「对话」页查看',
  report: '报告请到「对话」页查看',
};

export function useBlockedSidebarActionToast(copy?: Partial<BlockedActionCopy>) {
  const toast = useToast();
  return useCallback(
    ({ type }: ChatCardSidebarBlockedAction) => {
      const notice = { ...DEFAULT_BLOCKED_ACTION_COPY, ...copy }[type];
      if (notice) toast.info(notice);
    },
    [toast, copy],
  );
}
