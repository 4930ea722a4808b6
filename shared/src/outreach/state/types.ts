import type { PoolTier } from '@/agents/calls/agents';
import type { FormSession } from '@/core/forms/form-sessions';
import type { FailedResult } from '@/core/http';
import type { DeepPartial } from '@/platform/deep-patch';
import type { OutreachAssistant } from '../model/assistant';
import type { OutreachForm, OutreachPromptSlots, OutreachScheduleSettings } from '../model/form';

export interface OutreachFormValues {
  form: OutreachForm;
  scheduleSettings: OutreachScheduleSettings;
  /**
   * Set if the last save stored the assistant but not its schedule. In the saved values it is always false: so the form counts as edited
   * and can be saved again.
   */
  isScheduleUnsaved: boolean;
}

/** The form of an assistant. */
export interface OutreachEditor extends FormSession<OutreachFormValues> {
  /** The assistant as last read; null for a new one. */
  editingAgent: OutreachAssistant | null;
  /** Shows field errors after the first attempt to save. */
  formSubmitAttempted: boolean;
}

/** The user's outreach assistants and the one in the form. Actions report their own failures. */
export interface OutreachState {
  agents: OutreachAssistant[];
  isLoadingAgents: boolean;
  /** The list was loaded at least once, so an empty one is reliable. */
  agentsLoaded: boolean;
  /** Error of the last failed load. */
  agentsFailure: FailedResult | null;
  /** Limit of companies per pool for the user's membership. */
  poolTier: PoolTier | null;
  editor: OutreachEditor | null;
  isLoadingDetail: boolean;
  /** Scrolls the form to an invalid field. */
  onInvalidField: ((path: string) => void) | null;
  /** Assistants whose search for companies is running or about to start. */
  poolFillAgentIds: readonly number[];

  /** Returns an empty list on failure; `agents` then stays. */
  refreshAgents(): Promise<OutreachAssistant[]>;
  /** Refreshes the list without a loading state or error notice. Returns whether it succeeded. */
  refreshAgentsInBackground(): Promise<boolean>;
  deleteAgent(id: number): Promise<void>;
  copyAgent(id: number): Promise<void>;
  /** Pauses or resumes an assistant; saved immediately. */
  setAgentScheduleEnabled(id: number, enabled: boolean): Promise<boolean>;

  /** Opens the form of a new assistant. No screen offers this yet. */
  initCreateForm(): Promise<void>;
  loadAgentForEdit(id: number): Promise<boolean>;

  // Changes to the open form. Synchronous, because a delayed change would make the cursor jump while typing.
  updateForm(change: Partial<OutreachForm>): void;
  /** Merges the change; lists are replaced. */
  updatePromptSlots(change: DeepPartial<OutreachPromptSlots>): void;
  /** Like `updatePromptSlots`, for defaults of a new assistant, which do not count as edits. */
  applyDefaultPromptSlots(change: DeepPartial<OutreachPromptSlots>): void;
  updateScheduleSettings(change: DeepPartial<OutreachScheduleSettings>): void;

  /** Discards the open form's edits, except those being saved. */
  discardEdits(): Promise<void>;
  /** Reloads the open assistant; keeps the user's edits. */
  refreshAgent(): Promise<void>;
  /**
   * Returns the assistant's id, or null if nothing was saved, also if a save is already running. The stored assistant is read
   * first; if that fails, `onRetry` runs when the user clicks "重试".
   */
  saveForm(onRetry?: () => unknown): Promise<number | null>;
  /** Called by the open form; null when it closes. */
  registerInvalidFieldHandler(handler: ((path: string) => void) | null): void;

  /** Starts a search for companies; with `saveFirst` after saving the form. */
  fillPool(id: number, options?: { saveFirst?: boolean }): Promise<void>;
  /** Follows a running search, if there is one. */
  followPoolFill(id: number): Promise<void>;
}
