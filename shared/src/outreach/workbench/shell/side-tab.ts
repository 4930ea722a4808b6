import type { OutreachPoolMember } from '../../model/member';

/** A prefilled message for the chat about a company's plan. A new key fills it in again. */
export interface RevisionPreset {
  message: string;
  key: number;
}

/** A tab of the side panel. Holds data instead of elements, since its content is rendered when shown. */
export type SideTab = { key: string; label: string } & (
  | {
      kind: 'prospect';
      /** 0: unknown. */
      agentId: number;
      member: OutreachPoolMember;
      tab?: string;
      preset?: RevisionPreset;
    }
  | {
      kind: 'chat';
      agentId: number;
      /** "acquire": the chat searches for new customers. */
      mode: 'assistant' | 'acquire';
    }
);
