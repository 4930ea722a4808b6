import type { StoreApi } from 'zustand';
import { isPermanentRefusal, readWithRetries } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { randomBase36 } from '@/core/random-id';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { isSame } from '@/platform/rebase';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getOutreachQuickStartStatus, submitOutreachQuickStart } from '../../calls/quick-start';
import type { OutreachQuickStartJob } from '../../model/quick-start';
import { mustWaitForSignatureUpload } from '../../pick-agent-image';
import { CREATION_FAILED, createdNotice } from './created-notice';
import type { OutreachQuickStartDraft } from './draft';
import { POLL_INTERVAL_MS, serviceErrorText } from './generate-draft';
import { findUsedDraft } from './find-used-draft';
import { buildQuickStartPayload, findDraftProblem } from './request';
import { saveNotification } from './save-notification';
import type { QuickStartProps, QuickStartState, SentDrafts } from './state';

const MAX_SUBMIT_POLLS = 90;

/** Idempotency key: the service recognizes a repeated request by it. */
export const newKey = () => `qs-${Date.now()}-${randomBase36(6).padEnd(6, '0')}`;

/** Creates the assistant from the draft, one at a time, and follows the job until it ends. */
export function createCreation(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  props: Readonly<QuickStartProps>,
) {
  let isCreating = false;
  /** The user has submitted again and is waiting: this draft is sent if the current creation fails. */
  let resubmitted: OutreachQuickStartDraft | null = null;

  /** Whether the user has edited the draft since it was sent. Values filled in by the client do not count. */
  const isEditedSince = (sent: OutreachQuickStartDraft): boolean => {
    const { hasUnsubmittedDraft, draft } = get();
    return hasUnsubmittedDraft && !isSame(draft, sent);
  };

  /** Returns the error text, or null on success. */
  async function create(draft = get().draft): Promise<string | null> {
    const { key, sent: previous } = get();
    const earlier = previous?.key === key ? [...previous.earlier, previous.newest] : [];
    const sent = { key, newest: draft, earlier };
    // Stored before the request, since the client may be closed before the response arrives.
    set({ sent });
    const payload = buildQuickStartPayload(draft, key, props.userData.tier);
    // Repeats the request before reporting a failure: the user might then edit the mails, but the service would keep those
    // that it has already received with this key.
    const started = await readWithRetries(() => submitOutreachQuickStart(payload));
    if (started.error !== undefined) {
      // No assistant is created from a refused draft.
      if (isPermanentRefusal(started.status)) set({ sent: previous });
      return serviceErrorText(started, '一键启动失败，请检查配置后重试');
    }
    const job = { id: started.data.job_id, since: Date.now() };
    set({ hasUnsubmittedDraft: isEditedSince(draft), job });
    return followJob(job.id, sent);
  }

  /** Follows the job until it ends. Returns the error text, or null on success. */
  async function followJob(jobId: string, sent: SentDrafts): Promise<string | null> {
    const ended = await poll({
      request: () => getOutreachQuickStartStatus(jobId),
      hasEnded: ({ status }) => status === 'succeeded' || status === 'failed',
      intervalMs: POLL_INTERVAL_MS,
      maxRequests: MAX_SUBMIT_POLLS,
      maxFailures: Infinity,
      onResponse: ({ step }) => {
        if (step) set(({ creating }) => ({ creating: { ...creating, step } }));
      },
    });
    // The job stays stored, and is followed again when the user signs in again.
    if (ended.end === 'aborted' || props.isSignedOut()) return null;
    if (ended.end !== 'done') {
      // The assistant may still be created, so `sent` stays: another submission needs the same key.
      set({ job: null, hasUnsubmittedDraft: true });
      return '后台处理耗时较长，可稍后到工作台查看或重新提交';
    }
    const job = ended.result;
    set({ job: null, sent: null });
    if (job.status === 'failed') {
      set({ hasUnsubmittedDraft: true });
      return job.error_message || CREATION_FAILED;
    }
    await handleCreated(job, sent);
    return null;
  }

  /**
   * Opens the new assistant. Unless it was surely created from the draft that the user sees, that draft stays, and the notice
   * offers to open the assistant.
   */
  async function handleCreated(job: OutreachQuickStartJob, sent: SentDrafts): Promise<void> {
    const agentId = job.agent_id ?? null;
    const foundDraft = await findUsedDraft(agentId, sent);
    const usedDraft = foundDraft ?? sent.newest;
    const keepsDraft = foundDraft !== sent.newest || isEditedSince(sent.newest);
    set({ hasUnsubmittedDraft: keepsDraft, key: newKey() });
    if (keepsDraft) backToDraft();
    else props.discard();
    // The page replaces this screen as soon as the reloaded list contains the first assistant.
    const wasMounted = props.isMounted;
    const isNotificationSaved = agentId === null || (await saveNotification(agentId, usedDraft));
    await refreshLists();
    const open = () => props.onCompleted(agentId, job);
    const notice = createdNotice(usedDraft.agentName.trim(), job, {
      keepsDraft,
      isUsedDraftKnown: foundDraft !== undefined,
      isNotificationSaved,
    });
    const openFromNotice = () => {
      // On other pages, `onCompleted` does nothing.
      navigation.navigate(NAVIGATION_ROUTES.OUTREACH);
      open();
    };
    const action = keepsDraft ? { label: '查看助手', onPress: openFromNotice } : undefined;
    showGlobalToast(notice.text, notice.type, undefined, action);
    if (wasMounted && !keepsDraft) open();
  }

  async function refreshLists(): Promise<void> {
    const agents = await props.refreshAgents();
    // Retries, since the form is empty again and the user might create a missing assistant twice.
    if (!agents.length) await props.refreshAgents();
    // The assistant's pool has its first companies, which the prospects' lists must no longer offer.
    emitCrossPlatformEvent('customer:refreshCompanies');
  }

  /** Returns to the form or the preview. */
  const backToDraft = () => {
    // The user may edit the draft now, so it must not be sent by itself.
    resubmitted = null;
    set(({ phase, draft }) =>
      phase === 'submitting' ? { phase: draft.source === 'manual' ? 'choose' : 'preview' } : {},
    );
  };

  async function submit(): Promise<void> {
    const { draft, fullAutoConsent } = get();
    set({ hasTriedToSubmit: true });
    const problem = findDraftProblem(draft, props.userData.tier);
    if (problem) {
      if (problem.field === 'schedule.pool_capacity') set({ isMoreOpen: true });
      props.showField(problem.field);
      return showGlobalToast(problem.text, 'error');
    }
    if (mustWaitForSignatureUpload()) return;
    if (draft.executionMode === 'full_auto' && fullAutoConsent !== 'decided')
      return set({ fullAutoConsent: 'asking' });
    await run(create);
  }

  async function run(creation: () => Promise<string | null>): Promise<void> {
    set(({ creating }) => ({
      phase: 'submitting',
      creating: { step: isCreating ? creating.step : 'creating_agent', error: null },
    }));
    if (isCreating) {
      resubmitted = get().draft;
      return showGlobalToast('上一次创建仍在进行，完成后会打开新助手', 'info');
    }
    isCreating = true;
    let error = await creation();
    while (error && resubmitted) {
      const draft = resubmitted;
      resubmitted = null;
      error = await create(draft);
    }
    isCreating = false;
    // A newer draft that was submitted after the assistant was created has not been sent.
    if (resubmitted) backToDraft();
    if (!error) return;
    set(({ creating }) => ({ creating: { ...creating, error } }));
    // The user is elsewhere and does not see the error in the form.
    if (get().phase !== 'submitting' || !props.isMounted)
      showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }

  return {
    isRunning: () => isCreating,
    backToDraft,
    submit,
    /** Continues a creation that was started before a restart. */
    resume(jobId: string) {
      const { key, draft, sent } = get();
      return run(() => followJob(jobId, sent ?? { key, newest: draft, earlier: [] }));
    },
  };
}
