import type { OutreachPoolMember } from '../../model/member';

/** A first sentence for the talk about a company's plan; another key asks for it again. */
export interface RevisionPreset {
  message: string;
  key: number;
}

/** What stands beside the workbench. Data, not elements: each tab is drawn anew when it is shown. */
export type SideTab = { key: string; label: string } & (
  | {
      kind: 'prospect';
      agentId: number;
      member: OutreachPoolMember;
      tab?: string;
      preset?: RevisionPreset;
    }
  | { kind: 'chat'; agentId: number; mode: 'assistant' | 'acquire' }
);
