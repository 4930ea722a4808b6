import type { AgentPromptSlots } from './record';

/** A file that tells who the user is, for filling in a form. */
export interface SmartConfigFile {
  id: string;
  name: string;
  /** 0 to 100. */
  progress: number;
  status: 'uploading' | 'success' | 'failed';
  fileKey?: string;
}
/** Only what is still empty, or everything. */
export type AutofillMode = 'fill_empty' | 'replace';

/** What was found; it waits until no other agent is open. */
export interface AgentAutofillResult {
  url: string;
  preferences: AgentPromptSlots;
  applyMode: AutofillMode;
}
