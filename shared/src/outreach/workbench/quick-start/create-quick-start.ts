import { createStore } from 'zustand';
import { deepPatch } from '@/agents/model/deep-patch';
import { poll } from '@/core/http/poll';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getOutreachQuickStartStatus, submitOutreachQuickStart } from '../../calls/quick-start';
import { isSignatureWhole } from '../../pick-agent-image';
import { tellElsewhere } from '../../tell-elsewhere';
import { createdNotice } from './created-notice';
import {
  applyGeneratedDraft,
  buildInitialDraft,
  fillGaps,
  usualSettings,
  type OutreachQuickStartDraft,
  type QuickStartKnown,
  type QuickStartSource,
} from './draft';
import { generateDraft, POLL_INTERVAL_MS, serviceWords } from './generate-draft';
import { selectorCollapsesForManual } from './layout';
import { buildQuickStartPayload, findDraftProblem } from './request';
import { saveNotification } from './save-notification';
import type { BegunQuickStart, Job, QuickStartHost, QuickStartState } from './state';

const MAX_SUBMIT_POLLS = 90;
/** A creation that was begun before a restart is over by then, and its assistant may have been changed since. */
const CREATION_ENDS_MS = 5 * 60 * 1000;

const newKey = () => `qs-${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
/** Prepares an assistant, has it drafted, and creates it. Both jobs are followed on their own, so neither ends the other. */
export function createQuickStart(first: QuickStartHost) {
  let host = first;
  const store = createStore<QuickStartState>(() => ({
    phase: 'choose',
    option: null,
    isFormOpen: false,
    isSelectorCollapsed: false,
    isMoreOpen: false,
    draft: buildInitialDraft(host.known),
    isUnsent: false,
    key: newKey(),
    job: null,
    isCapacityTouched: false,
    isAutoConfirmed: false,
    isAskingAuto: false,
    isAttempted: false,
    generating: { source: 'kb', step: 'reading', error: null },
    creating: { step: 'creating_agent', error: null },
  }));
  const { getState: get, setState: set } = store;
  let generation = new AbortController();
  let isCreating = false;
  /** The user has asked again meanwhile: if the first one fails, the next begins. */
  let isWaiting = false;
  /** The user has no mailbox to send from. */
  let lacksMailbox = false;

  const update = (fields: Partial<OutreachQuickStartDraft>) =>
    set(({ draft, isAutoConfirmed }) => ({
      draft: { ...draft, ...fields },
      isUnsent: true,
      isAutoConfirmed: isAutoConfirmed || fields.executionMode !== undefined,
    }));

  async function generate(source: 'kb' | 'prospects'): Promise<void> {
    generation.abort();
    generation = new AbortController();
    const { signal } = generation;
    const from = get().phase === 'preview' ? 'preview' : 'choose';
    const tell = (job: Partial<Job>) => set(({ generating }) => ({ generating: { ...generating, ...job } }));
    set({ phase: 'generating', generating: { source, step: 'reading', error: null } });
    const made = await generateDraft(source, get().draft, { signal, onStep: (step) => tell({ step }) });
    if (!made || host.hasLeft()) return;
    if (made.error !== undefined) {
      tell({ error: made.error });
      if (!host.isShown) tellElsewhere(made.error, 'error', NAVIGATION_ROUTES.OUTREACH_NEW);
      return;
    }
    // An assistant that is being created meanwhile keeps its key: asked for again, it is still the same one.
    if (!isCreating) set({ key: newKey() });
    const { draft: before, isCapacityTouched } = get();
    set({
      phase: 'preview',
      draft: applyGeneratedDraft(made.draft, host.known),
      isUnsent: true,
      isCapacityTouched: false,
      isAutoConfirmed: false,
      isMoreOpen: false,
      isAttempted: false,
    });
    const done = '配置草案已生成，确认或微调后即可开启';
    const undo = () => {
      const { phase } = get();
      if (phase !== 'preview' && phase !== 'choose') return;
      set({ phase: from, draft: before, isCapacityTouched });
      if (from === 'choose') openForm();
    };
    // The user's own words have given way to it.
    const hasWords = before.targetProfileDescription.trim() || before.signature.trim();
    const action = hasWords ? { label: '撤销', onPress: undo } : undefined;
    if (host.isShown) showGlobalToast(done, 'success', undefined, action);
    else tellElsewhere(done, 'success', NAVIGATION_ROUTES.OUTREACH_NEW);
  }

  /** Creates the assistant and follows that to its end; gives why it failed. */
  async function create(): Promise<string | null> {
    const { draft, key } = get();
    const started = await submitOutreachQuickStart(buildQuickStartPayload(draft, key, host.known.tier));
    if (started.error !== undefined) return serviceWords(started, '一键启动失败，请检查配置后重试');
    const job = { id: started.data.job_id, since: Date.now() };
    set({ isUnsent: false, job });
    return finish(job.id, draft);
  }

  async function finish(jobId: string, draft: OutreachQuickStartDraft): Promise<string | null> {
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
    if (job.status === 'failed') {
      set({ isUnsent: true });
      return job.error_message || '创建或匹配潜客失败，可重试或调整条件';
    }
    set({ isUnsent: false, key: newKey() });
    host.forget();
    // With the first assistant the page shows the workbench in place of this screen as soon as the list has it.
    const { isShown } = host;
    const agentId = job.agent_id ?? null;
    const isWhole = agentId === null || (await saveNotification(agentId, draft, host.known.tier));
    const agents = await host.refreshAgents();
    // Missing in the list, it would be made once more: the form is empty again.
    if (!agents.length) await host.refreshAgents();
    // Its first companies are in its pool by now: their own lists must not offer them for another one.
    emitCrossPlatformEvent('customer:refreshCompanies');
    const { text, type } = createdNotice(draft.agentName.trim(), job);
    // One notice for both: a second one would take the place of the first.
    if (isWhole) showGlobalToast(text, type);
    else showGlobalToast(`${text}。通知与执行策略保存失败，请重新编辑保存`, 'warning');
    if (isShown) host.onCompleted(agentId, job);
    return null;
  }

  async function submit(): Promise<void> {
    const { draft, isAutoConfirmed } = get();
    set({ isAttempted: true });
    const problem = findDraftProblem(draft, host.known.tier);
    if (problem) {
      if (problem.field === 'schedule.pool_capacity') set({ isMoreOpen: true });
      host.showField(problem.field);
      return showGlobalToast(problem.text, 'error');
    }
    if (!isSignatureWhole()) return;
    if (draft.executionMode === 'full_auto' && !isAutoConfirmed) return set({ isAskingAuto: true });
    await follow(create);
  }

  async function follow(creation: () => Promise<string | null>): Promise<void> {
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
      // oxlint-disable-next-line no-await-in-loop -- the next begins only when this one has failed
      error = await create();
    }
    isCreating = false;
    isWaiting = false;
    if (!error) return;
    set(({ creating }) => ({ creating: { ...creating, error } }));
    // Whoever has left waits for the assistant elsewhere.
    if (get().phase !== 'submitting' || !host.isShown) showGlobalToast(`助手没有创建成功：${error}`, 'error');
  }

  const openForm = () =>
    set({
      option: 'manual',
      isAttempted: false,
      isFormOpen: true,
      isSelectorCollapsed: selectorCollapsesForManual(host.layout),
    });
  const closeForm = () => set({ isFormOpen: false, isSelectorCollapsed: false, isMoreOpen: false });

  return {
    store,
    /** The screen has been drawn anew. */
    follow: (change: Partial<QuickStartHost>) => void (host = { ...host, ...change }),
    update,
    generate,
    submit,
    openForm,
    setCapacity: (poolCapacity: number | null) => {
      set({ isCapacityTouched: true });
      update({ poolCapacity });
    },
    /** Left when the client was closed. Whatever has been begun since is newer. */
    takeUp({ draft, isFormOpen, isCapacityTouched, key, job = null }: BegunQuickStart): void {
      const { phase, isUnsent, draft: now, key: ownKey } = get();
      if (phase !== 'choose' || isUnsent) return;
      if (job && Date.now() - job.since > CREATION_ENDS_MS) return;
      set({
        phase: draft.source === 'manual' ? 'choose' : 'preview',
        draft: deepPatch(now, draft),
        isUnsent: !job,
        isCapacityTouched,
        key: key ?? ownKey,
        job,
      });
      if (isFormOpen) openForm();
      if (job) void follow(() => finish(job.id, get().draft));
    },
    /** Something has become known: what the user has, or may do. */
    learn(): void {
      const { known } = host;
      const { readiness } = known;
      const mailbox = buildInitialDraft(known).emailAccountId;
      // Whoever binds a first mailbox while an assistant is being prepared means it for this one.
      const isFirst = lacksMailbox && mailbox !== null;
      lacksMailbox = readiness !== undefined && mailbox === null;
      set(({ draft, option, isCapacityTouched }) => ({
        draft: fillGaps(
          isFirst ? { ...draft, emailAccountId: draft.emailAccountId ?? mailbox } : draft,
          known,
          isCapacityTouched,
        ),
        option: option ?? (readiness ? firstOption(readiness) : null),
      }));
    },
    choose(option: QuickStartSource): void {
      if (option === 'manual') return openForm();
      set({ option });
      closeForm();
    },
    backToOptions(): void {
      closeForm();
      const { readiness } = host.known;
      const usual = readiness && firstOption(readiness);
      if (usual && usual !== 'manual') set({ option: usual });
    },
    toggleMore: () =>
      set(({ isMoreOpen, isFormOpen, isSelectorCollapsed }) => ({
        isMoreOpen: !isMoreOpen,
        isSelectorCollapsed: isSelectorCollapsed || (!isMoreOpen && isFormOpen),
      })),
    toggleSelector: () => set(({ isSelectorCollapsed }) => ({ isSelectorCollapsed: !isSelectorCollapsed })),
    restoreDefaults(): void {
      const { draft, isCapacityTouched } = get();
      const usual = usualSettings(host.known.tier);
      const replaced: Partial<OutreachQuickStartDraft> = Object.fromEntries(
        Object.entries(draft).filter(([name]) => name in usual),
      );
      set({ isCapacityTouched: false });
      update(usual);
      showGlobalToast('已恢复默认值', 'success', undefined, {
        label: '撤销',
        onPress() {
          // Mails written since, or another draft, are newer than what was there before.
          if (get().draft.emailSteps !== usual.emailSteps) return;
          set({ isCapacityTouched });
          update(replaced);
        },
      });
    },
    confirmAuto(isWanted: boolean): void {
      set({ isAskingAuto: false });
      if (!isWanted) return;
      set({ isAutoConfirmed: true });
      void submit();
    },
    backToChoosing: () => set({ phase: 'choose', isMoreOpen: false }),
    /** What the user has written stays; only what was drafted for them goes. */
    fillInInstead(): void {
      generation.abort();
      const { draft } = get();
      const { agentName, emailAccountId } = draft;
      if (draft.source !== 'manual') {
        const usual = buildInitialDraft(host.known, 'manual');
        set({
          isCapacityTouched: false,
          draft: {
            ...usual,
            agentName: agentName || usual.agentName,
            emailAccountId: emailAccountId ?? usual.emailAccountId,
          },
        });
      }
      set({ phase: 'choose' });
      openForm();
    },
    leaveCreation(): void {
      if (isCreating) showGlobalToast('创建仍在后台进行，完成后会打开新助手', 'info');
      set(({ draft }) => ({ phase: draft.source === 'manual' ? 'choose' : 'preview' }));
    },
  };
}
export type QuickStart = ReturnType<typeof createQuickStart>;

function firstOption({
  kb_ready,
  eligible_prospect_count,
}: NonNullable<QuickStartKnown['readiness']>): QuickStartSource {
  if (kb_ready) return 'kb';
  return eligible_prospect_count > 0 ? 'prospects' : 'manual';
}
