import { useCallback } from 'react';
import { useToast } from '@/design/theme';
import type { MessageId } from './types';

/** A card of an embedded chat that was pressed: the chat has no panel there in which it could open. */
export type ChatCardSidebarBlockedAction =
  | { type: 'chatCard'; chatCardId: number; chatCardName?: string }
  | { type: 'company'; companyId: number; title?: string }
  | { type: 'tendata'; messageId: MessageId; title?: string }
  | { type: 'report'; reportKey?: string; reportName?: string };

/** Where to look instead; null where the screen around the chat opens such cards itself. */
export type BlockedActionCopy = Record<ChatCardSidebarBlockedAction['type'], string | null>;

export const DEFAULT_BLOCKED_ACTION_COPY: BlockedActionCopy = {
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
