import type { MessageId, TendataMessageAction } from '@/conversation/types';

/** Accessible name of the tab list. */
export const PANEL_LABEL = '打开的结果';

/**
 * A tab of the panel beside the chat, as plain data; `TabContent` renders it. `edit` and `analysis` are the
 * ids of requests to open the company's form or analysis. The kind "analysis" shows a company with what another chat
 * found out about it.
 */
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
      /** The chat that wrote the report, if it was opened from a company. */
      sourceChatId?: string;
    }
);
