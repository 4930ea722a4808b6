import type { AcquisitionAgent } from '@/agents/model/record';

export interface AudienceNewProps {
  copyFrom: AcquisitionAgent | undefined;
  /** The audience exists, and its first run has begun in this chat. */
  onStarted: (agentId: number, chatId: number | null) => void;
}

export interface AudienceWorkspaceProps {
  agentId: number;
  agentName: string;
  /** The chat of a run that has just been started on the page of a new audience. */
  autoOpenChatId: number | null;
}
