import type { MessageId, TendataMessageAction } from '@/conversation/types';

/** Names the row of tabs. */
export const PANEL_LABEL = '打开的结果';

/** One tab of the panel beside the chat: data only. Its content is drawn by kind when the tab is shown. */
export type ChatCardSidebarTab = { key: string; label: string } & (
  | { kind: 'prospects'; cardId: number }
  | { kind: 'company'; companyId: number; edit?: number; analysis?: number }
  | { kind: 'analysis'; companyId: number; chatId: string; analysis?: number }
  | { kind: 'customs'; messageId: MessageId; chatId: number; action?: TendataMessageAction }
  | {
      kind: 'report';
      reportKey?: string;
      messageId?: MessageId;
      fileId?: string;
      companyId?: number;
      /** The chat that wrote it, for a report found at a company. */
      sourceChatId?: string;
    }
);
