import type { AcquisitionAgent } from '@/agents/model/record';

export interface AudienceNewProps {
  copyFrom: AcquisitionAgent | undefined;
  /** The audience was created and its first run has started in this chat. */
  onStarted: (agentId: number, chatId: number) => void;
}

export interface AudienceWorkspaceProps {
  agentId: number;
  agentName: string;
  /** The chat of the first run, just started on the page for new audiences; it opens automatically. */
  autoOpenChatId: number | null;
}
