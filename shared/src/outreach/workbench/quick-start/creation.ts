import type { StoreApi } from 'zustand';
import { isAgentFormDirty } from '@/agents/model/unsaved';
import { readWithRetries } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { randomBase36 } from '@/core/random-id';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getOutreachQuickStartStatus, submitOutreachQuickStart } from '../../calls/quick-start';
import { isSignatureWhole } from '../../pick-agent-image';
import { createdNotice } from './created-notice';
import type { OutreachQuickStartDraft } from './draft';
import { POLL_INTERVAL_MS, serviceWords } from './generate-draft';
import { isMadeOf } from './is-made-of';
import { buildQuickStartPayload, findDraftProblem } from './request';
import { saveNotification } from './save-notification';
import type { QuickStartHost, QuickStartState } from './state';

const MAX_SUBMIT_POLLS = 90;
const FAILED = '创建或匹配潜客失败，可重试或调整条件';

/** By it the service knows an assistant that is asked for again. */
export const newKey = () => `qs-${Date.now()}-${randomBase36(6).padEnd(6, '0')}`;

/** Has the service make an assistant of the draft, one at a time, and follows that to its end. */
export function createCreation(
  { getState: get, setState: set }: StoreApi<QuickStartState>,
  host: Readonly<QuickStartHost>,
) {
  let isCreating = false;
  /** The user has asked again meanwhile: if the first one fails, the next begins. */
  let isWaiting = false;

  /** Whether something was written since this draft was sent. What the client itself has filled in does not count. */
  const isRewritten = (sent: OutreachQuickStartDraft): boolean => {
    const { isUnsent, draft } = get();
    return isUnsent && isAgentFormDirty(draft, sent);
  };

  /** Creates the assistant and follows that to its end; gives why it failed. */
  async function create(): Promise<string | null> {
    const { draft, key, sent: before } = get();
    const earlier = before?.key === key ? before : { key, draft, isAccepted: false };
    // From here on: the client may be closed before the answer arrives.
    set({ sent: earlier });
    const payload = buildQuickStartPayload(draft, key, host.known.tier);
    // Whoever hears of a failure may write other mails: by the same key the assistant that was begun would keep the old ones.
    const started = await readWithRetries(() => submitOutreachQuickStart(payload));
    if (started.error !== undefined) return serviceWords(started, '一键启动失败，请检查配置后重试');
    const job = { id: started.data.job_id, since: Date.now() };
    const sent = earlier.isAccepted ? earlier.draft : draft;
    // Its answer was lost: the assistant itself tells whether it was made of that draft.
    const unheard = earlier.isAccepted || earlier.draft === draft ? null : earlier.draft;
    set({
      isUnsent: isRewritten(sent),
      job,
      sent: unheard ? earlier : { key, draft: sent, isAccepted: true },
    });
    return finish(job.id, sent, unheard);
  }

  async function finish(
    jobId: string,
    draft: OutreachQuickStartDraft,
    unheard: OutreachQuickStartDraft | null = null,
  ): Promise<string | null> {
    const ended = await poll({
      ask: () => getOutreachQuickStartStatus(jobId),
      ended: ({ status }) => status === 'succeeded' || status === 'failed',
      every: POLL_INTERVAL_MS,
      atMost: MAX_SUBMIT_POLLS,
      failuresAllowed: Infinity,
      onAnswer: ({ step }) => {
        if (step) set(({ creating }) => ({ creating: { ...creating, step } }));
      },
    });
    if (host.hasLeft()) return null;
    set({ job: null });
    if (ended.end !== 'done') return '后台处理耗时较长，可稍后到工作台查看或重新提交';
    const job = ended.answer;
    set({ sent: null });
    if (job.status === 'failed') {
      set({ isUnsent: true });
      return job.error_message || FAILED;
    }
    const agentId = job.agent_id ?? null;
    const isOfUnheard = unheard !== null && agentId !== null && (await isMadeOf(agentId, unheard, draft));
    const keepsDraft = isOfUnheard || isRewritten(draft);
    set({ isUnsent: keepsDraft, key: newKey() });
    if (keepsDraft) leave();
    else host.forget();
    // With the first assistant the page shows the workbench in place of this screen as soon as the list has it.
    const { isShown } = host;
    const made = isOfUnheard ? unheard : draft;
    const isWhole = agentId === null || (await saveNotification(agentId, made, host.known.tier));
    const agents = await host.refreshAgents();
    // Missing in the list, it would be made once more: the form is empty again.
    if (!agents.length) await host.refreshAgents();
    // Its first companies are in its pool by now: their own lists must not offer them for another one.
    emitCrossPlatformEvent('customer:refreshCompanies');
    const { text, type } = createdNotice(made.agentName.trim(), job);
    // All in one notice: a second one would take the place of the first.
    const said = [
      text,
      !isWhole && '通知与执行策略保存失败，请重新编辑保存',
      keepsDraft && '它用的是提交时的内容；之后写的内容没有用上，仍留在新建页面',
    ].filter(Boolean);
    const open = () => host.onCompleted(agentId, job);
    const action = keepsDraft ? { label: '查看助手', onPress: open } : undefined;
    showGlobalToast(said.join('。'), isWhole && !keepsDraft ? type : 'warning', undefined, action);
    if (isShown && !keepsDraft) open();
    return null;
  }

  /** Back to the form, or to the draft in it. */
  const leave = () =>
    set(({ phase, draft }) =>
      phase === 'submitting' ? { phase: draft.source === 'manual' ? 'choose' : 'preview' } : {},
    );

  async function submit(): Promise<void> {
    const { draft, auto } = get();
    set({ isAttempted: true });
    const problem = findDraftProblem(draft, host.known.tier);
    if (problem) {
      if (problem.field === 'schedule.pool_capacity') set({ isMoreOpen: true });
      host.showField(problem.field);
      return showGlobalToast(problem.text, 'error');
    }
    if (!isSignatureWhole()) return;
    if (draft.executionMode === 'full_auto' && auto !== 'decided') return set({ auto: 'asking' });
    await run(create);
  }

  async function run(creation: () => Promise<string | null>): Promise<void> {
    set(({ creating }) => ({
      phase: 'submitting',
      creating: { step: isCreating ? creating.step : 'creating_agent', error: null },
    }));
    isWaiting = isCreating;
    if (isCreating) return showGlobalToast('上一次创建仍在进行，完成后会打开新助手', 'info');
    isCreating = true;
    let error = await creation();
    while (error && isWaiting) {
      isWaiting = false;
      error = await create();
    }
    isCreating = false;
    isWaiting = false;
    if (!error) return;
    set(({ creating }) => ({ creating: { ...creating, error } }));
    // Whoever has left waits for the assistant elsewhere.
    if (get().phase !== 'submitting' || !host.isShown) showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }

  return {
    isRunning: () => isCreating,
    leave,
    submit,
    /** Of a creation that is long over; null when it did not fail. */
    async whyFailed(jobId: string): Promise<string | null> {
      const answer = await readWithRetries(() => getOutreachQuickStartStatus(jobId));
      if (answer.error !== undefined || answer.data.status !== 'failed') return null;
      return answer.data.error_message || FAILED;
    },
    /** Begun before the client was closed. */
    takeUp(jobId: string) {
      const { draft, sent } = get();
      return run(() => finish(jobId, draft, sent && !sent.isAccepted ? sent.draft : null));
    },
  };
}
