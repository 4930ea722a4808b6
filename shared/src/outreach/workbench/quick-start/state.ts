import type { OutreachQuickStartJob } from '../../model/quick-start';
import type { OutreachQuickStartDraft, QuickStartKnown, QuickStartSource } from './draft';
import type { QuickStartLayout } from './layout';
import type { DraftProblem } from './request';

export interface Job {
  step: string;
  error: string | null;
}
export interface QuickStartState {
  phase: 'choose' | 'generating' | 'preview' | 'submitting';
  /** The way of starting that is chosen; null until it is known which are possible. */
  option: QuickStartSource | null;
  isFormOpen: boolean;
  isSelectorCollapsed: boolean;
  isMoreOpen: boolean;
  draft: OutreachQuickStartDraft;
  /** Something in it was written for this user, and the service makes no assistant of it yet. */
  isUnsent: boolean;
  /** One for each assistant that is to be created, however often it is asked for. */
  key: string;
  /** The service is creating the assistant, since this time of the device. */
  job: { id: string; since: number } | null;
  /** The first draft sent by a key: the service ignores later ones by the same key, unless the first has failed. */
  sent: { key: string; draft: OutreachQuickStartDraft; isAccepted: boolean } | null;
  isCapacityTouched: boolean;
  /** Mails go out by themselves only where the user has decided that, whoever has suggested it. */
  auto: 'unasked' | 'asking' | 'decided';
  isAttempted: boolean;
  generating: Job & { source: 'kb' | 'prospects' };
  creating: Job;
}

export type BegunQuickStart = Pick<QuickStartState, 'draft' | 'isFormOpen' | 'isCapacityTouched'> &
  // An older version kept none.
  Partial<Pick<QuickStartState, 'key' | 'job' | 'sent'>>;

/** What the screen knows and does. */
export interface QuickStartHost {
  known: QuickStartKnown;
  layout: QuickStartLayout;
  /** False once the user has gone elsewhere. */
  isShown: boolean;
  /** The user has signed out: nobody here waits for an end any more. */
  hasLeft: () => boolean;
  /** Something in it has to be filled in first. */
  showField: (field: DraftProblem['field']) => void;
  /** Gives none when they could not be read. */
  refreshAgents: () => Promise<readonly unknown[]>;
  /** The assistant stands: the next one begins anew. */
  forget: () => void;
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
}
