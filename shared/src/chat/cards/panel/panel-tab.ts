import type { MessageId, TendataMessageAction } from '@/conversation/types';

/** Accessible name of the tab list. */
export const PANEL_LABEL = '打开的结果';

/**
 * A tab of the panel beside the chat, as plain data; `TabContent` renders it. The kind "analysis" shows a company with what another
 * chat found out about it. The request ids make the company's profile open its form or scroll to the analysis, once for each id.
 */
export type ChatCardSidebarTab = { key: string; label: string } & (
  | { kind: 'prospects'; cardId: number }
  | { kind: 'company'; companyId: number; editRequestId?: number; analysisRequestId?: number }
  | { kind: 'analysis'; companyId: number; chatId: string; analysisRequestId?: number }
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
