import type { OutreachQuickStartJob } from '../../model/quick-start';
import type { OutreachQuickStartDraft, QuickStartUserData, QuickStartSource } from './draft';
import type { QuickStartLayout } from './layout';
import type { DraftProblem } from './request';

export interface Progress {
  step: string;
  error: string | null;
}
/** The drafts sent with a key. The service uses the first one that arrives, and ignores the others unless the creation fails. */
export interface SentDrafts {
  key: string;
  newest: OutreachQuickStartDraft;
  earlier: readonly OutreachQuickStartDraft[];
}
export interface QuickStartState {
  phase: 'choose' | 'generating' | 'preview' | 'submitting';
  /** The selected source; null until the available ones are known. */
  option: QuickStartSource | null;
  isFormOpen: boolean;
  /** The sources are hidden, so that the form has the full width. */
  isSelectorCollapsed: boolean;
  /** The form's less important settings are expanded. */
  isMoreOpen: boolean;
  draft: OutreachQuickStartDraft;
  /** The draft has user input or generated content, and the service is not creating an assistant from it. */
  hasUnsubmittedDraft: boolean;
  /** The user's own draft, replaced by a generated one, until a notice has offered to undo that. */
  replaced: Pick<QuickStartState, 'phase' | 'draft' | 'isCapacityTouched'> | null;
  /** Idempotency key, one per assistant, kept for repeated requests. */
  key: string;
  /** The running creation and its start time on the device. */
  job: { id: string; since: number } | null;
  sent: SentDrafts | null;
  /**
   * Drafts by their creation's job, which was started long before the last restart. They are kept until the assistant is known to
   * exist, or until they are shown again because it does not.
   */
  unsettled: Readonly<Record<string, SavedQuickStart>>;
  /** The user has entered the pool's capacity. It is then no longer adapted to the user's limit. */
  isCapacityTouched: boolean;
  /** Whether the user has decided about fully automatic sending, which a generated draft may suggest. */
  fullAutoConsent: 'unasked' | 'asking' | 'decided';
  hasTriedToSubmit: boolean;
  generating: Progress & { source: 'kb' | 'prospects' };
  creating: Progress;
}

export type SavedQuickStart = Pick<QuickStartState, 'draft' | 'isFormOpen' | 'isCapacityTouched'> &
  // May be missing, for example in drafts of older versions.
  Partial<Pick<QuickStartState, 'key' | 'job' | 'sent' | 'replaced'>>;

/** Props and callbacks of the screen; updated with each rendering. */
export interface QuickStartProps {
  userData: QuickStartUserData;
  layout: QuickStartLayout;
  /** Whether the screen is mounted. */
  isMounted: boolean;
  /** Whether the user has signed out, so that results no longer matter. */
  isSignedOut: () => boolean;
  /** Scrolls to a field with an error. */
  showField: (field: DraftProblem['field']) => void;
  /** Resolves to an empty list on failure. */
  refreshAgents: () => Promise<readonly unknown[]>;
  /** Discards this state after the creation; the next assistant starts from scratch. */
  discard: () => void;
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
}
