import type { PoolTier } from '@/agents/calls/agents';
import type { DeepPartial } from '@/agents/model/record';
import type { FailedResult } from '@/core/http';
import type { OutreachAssistant } from '../model/assistant';
import type { OutreachForm, OutreachPromptSlots, OutreachScheduleSettings } from '../model/form';

/** One assistant in the form: created, edited, or a colleague's looked at. */
export interface OutreachEditor {
  /** Another number for each opening: an answer that comes late belongs to its own, or to nobody. */
  key: number;
  modalMode: 'create' | 'edit' | 'view';
  editingAgentId: number | null;
  editingAgent: OutreachAssistant | null;
  form: OutreachForm;
  /** As last read or saved. */
  formSnapshot: OutreachForm;
  scheduleSettings: OutreachScheduleSettings;
  settingsSnapshot: OutreachScheduleSettings;
  /** The last save wrote the assistant but not its timetable: the next one has to. */
  isScheduleUnsaved: boolean;
  /** A save was tried: from now on fields show what they lack. */
  formSubmitAttempted: boolean;
}

/** The user's outreach assistants, and the one that is being set up. Operations tell their failures themselves. */
export interface OutreachState {
  agents: OutreachAssistant[];
  isLoadingAgents: boolean;
  /** The list has come at least once: no assistants means that there are none. */
  agentsLoaded: boolean;
  /** Why the list could not be read the last time. */
  agentsFailure: FailedResult | null;
  /** How many customers the user's tier lets an assistant follow. */
  poolTier: PoolTier | null;
  editor: OutreachEditor | null;
  isLoadingDetail: boolean;
  isSaving: boolean;
  /** Brings the open form to the field that a refused save names. */
  onInvalidField: ((path: string) => void) | null;
  /** Assistants for whose pools companies are being looked for. */
  poolFillAgentIds: readonly number[];

  refreshAgents(): Promise<OutreachAssistant[]>;
  /** Reads them again without a sign of it, for whoever comes back to the window. */
  renewAgents(): Promise<void>;
  deleteAgent(id: number): Promise<void>;
  copyAgent(id: number): Promise<void>;
  /** Pauses an assistant or lets it go on, at once. */
  setAgentScheduleEnabled(id: number, enabled: boolean): Promise<boolean>;

  initCreateForm(): Promise<void>;
  loadAgentForEdit(id: number): Promise<boolean>;
  /** These four change at once, so that the cursor stays where somebody types. */
  updateForm(change: Partial<OutreachForm>): void;
  /** Fields that are not named stay, lists are replaced whole. */
  updatePromptSlots(change: DeepPartial<OutreachPromptSlots>): void;
  /** The same for a value that the form itself chose: it does not count as an edit. */
  applyDefaultPromptSlots(change: DeepPartial<OutreachPromptSlots>): void;
  updateScheduleSettings(change: DeepPartial<OutreachScheduleSettings>): void;
  resetFormToSnapshot(): void;
  /** Reads the open assistant again; what was typed stays. */
  renewAgent(): Promise<void>;
  /**
   * Gives the assistant's id, or null when nothing was saved.
   * @param onRetry offered as "重试" when the newest state could not be read
   */
  saveForm(onRetry?: () => unknown): Promise<number | null>;
  /** The open form registers itself; null when it closes. */
  registerInvalidFieldHandler(handler: ((path: string) => void) | null): void;

  /** Has the service look for companies; with `saveFirst` as the form now says. */
  submitPoolFillGenerate(id: number, options?: { saveFirst?: boolean }): Promise<void>;
  /** Follows a search that is under way at the service, if there is one. */
  syncPoolFillGenerateStatus(id: number): Promise<void>;
}
