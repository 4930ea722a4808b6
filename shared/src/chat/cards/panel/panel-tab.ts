import type { MessageId, TendataMessageAction } from '@/conversation/types';

/** Accessible name of the tab list, and of the sheet around it on phones. */
export const PANEL_LABEL = '打开的结果';

/**
 * A tab of the panel beside the chat, as plain data; `TabContent` renders it. A new `editRequestId` makes the company's profile open
 * its form, a new `analysisRequestId` makes it scroll to the analysis.
 */
export type ChatCardSidebarTab = { key: string; label: string } & (
  | { kind: 'prospects'; cardId: number }
  | { kind: 'company'; companyId: number; editRequestId?: number; analysisRequestId?: number }
  /** A company with what one chat found out about it. */
  | { kind: 'analysis'; companyId: number; chatId: string; analysisRequestId?: number }
  /** `action`: the records when the tab was opened, if an answer opened it. */
  | { kind: 'customs'; messageId: MessageId; chatId: number; action?: TendataMessageAction }
  | {
      kind: 'report';
      /** The report's storage key; missing if the tab was opened while the report was being written. */
      reportKey?: string;
      messageId?: MessageId;
      fileId?: string;
      companyId?: number;
      /** The chat that wrote the report, if known. */
      sourceChatId?: string;
    }
);
