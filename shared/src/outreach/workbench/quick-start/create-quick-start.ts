import { createStore } from 'zustand';
import { updateAgentSchedule } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { formatOpsApiError } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { poll } from '@/core/http/poll';
import { showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { getOutreachConfigGenerateStatus, startOutreachConfigGenerate } from '../../calls/drafts';
import { getOutreachQuickStartStatus, submitOutreachQuickStart } from '../../calls/quick-start';
import { buildDefaultOutreachScheduleSettings, mergeOutreachPromptSlots } from '../../model/default-form';
import type { OutreachQuickStartJob } from '../../model/quick-start';
import { buildOutreachScheduleUpdate } from '../../model/schedule-settings';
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
import { selectorCollapsesForManual, type QuickStartLayout } from './layout';
import { buildQuickStartPayload, findDraftProblem, type DraftProblem } from './request';

const POLL_INTERVAL_MS = 1100;
const MAX_GENERATE_POLLS = 45;
const MAX_SUBMIT_POLLS = 90;

interface Job {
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
  isCapacityTouched: boolean;
  /** The user wants mails to go out by themselves, whoever has suggested it. */
  isAutoConfirmed: boolean;
  isAskingAuto: boolean;
  isAttempted: boolean;
  generating: Job & { source: 'kb' | 'prospects' };
  creating: Job;
}

export type BegunQuickStart = Pick<QuickStartState, 'draft' | 'isFormOpen' | 'isCapacityTouched'>;

/** What the screen knows and does. */
export interface QuickStartHost {
  known: QuickStartKnown;
  layout: QuickStartLayout;
  /** False once the user has gone elsewhere. */
  isShown: boolean;
  /** Something in it has to be filled in first. */
  showField: (field: DraftProblem['field']) => void;
  /** Gives none when they could not be read. */
  refreshAgents: () => Promise<readonly unknown[]>;
  /** The assistant stands: the next one begins anew. */
  forget: () => void;
  onCompleted: (agentId: number | null, job: OutreachQuickStartJob) => void;
}

const newKey = () => `qs-${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
/** The service's own words tell what is missing. */
const textOf = (failure: FailedResult, fallback: string): string =>
  formatOpsApiError(failure.data ?? failure, fallback) || fallback;
const generateStep = (asked: number): string =>
  asked < 2 ? 'reading' : asked < 6 ? 'profiling' : 'drafting';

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
    isCapacityTouched: false,
    isAutoConfirmed: false,
    isAskingAuto: false,
    isAttempted: false,
    generating: { source: 'kb', step: 'reading', error: null },
    creating: { step: 'creating_agent', error: null },
  }));
  const { getState: get, setState: set } = store;
  let generation = new AbortController();
  /** One for each assistant that is to be created, however often it is asked for. */
  let key: string | null = null;
  let isCreating = false;
  /** The user has asked again meanwhile: if the first one fails, the next begins. */
  let isWaiting = false;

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
    const tell = (job: Partial<Job>) => {
      set(({ generating }) => ({ generating: { ...generating, ...job } }));
      if (job.error && !host.isShown) tellElsewhere(job.error, 'error', NAVIGATION_ROUTES.OUTREACH_NEW);
    };
    set({ phase: 'generating', generating: { source, step: 'reading', error: null } });
    const { seaGroupIds, companyBasicIds, emailAccountId, agentName } = get().draft;
    const started = await startOutreachConfigGenerate({
      source,
      seaGroupIds,
      companyBasicIds,
      emailAccountId,
      agentName,
    });
    if (signal.aborted) return;
    if (started.error !== undefined)
      return tell({ error: textOf(started, '未能启动配置生成，请重试或改用手动填写') });

    let asked = 0;
    const ended = await poll({
      ask: () => {
        asked += 1;
        tell({ step: generateStep(asked) });
        return getOutreachConfigGenerateStatus(started.data.job_id);
      },
      ended: ({ status, draft }) => status === 'failed' || (status === 'done' && Boolean(draft)),
      every: POLL_INTERVAL_MS,
      atMost: MAX_GENERATE_POLLS,
      failuresAllowed: Infinity,
      signal,
    });
    if (ended.end === 'aborted') return;
    if (ended.end !== 'done') return tell({ error: '生成超时，建议重试或先改用手动填写' });
    const { draft, error } = ended.answer;
    if (ended.answer.status === 'failed' || !draft)
      return tell({ error: error || '未能提取有效客户画像，请重试或改用手动填写' });
    // An assistant that is being created meanwhile keeps its key: asked for again, it is still the same one.
    if (!isCreating) key = null;
    set({
      phase: 'preview',
      draft: applyGeneratedDraft(draft, host.known),
      isUnsent: true,
      isCapacityTouched: false,
      isAutoConfirmed: false,
      isMoreOpen: false,
      isAttempted: false,
    });
    const done = '配置草案已生成，确认或微调后即可开启';
    if (host.isShown) showGlobalToast(done, 'success');
    else tellElsewhere(done, 'success', NAVIGATION_ROUTES.OUTREACH_NEW);
  }

  /** Where the results are sent is no part of the request: it is saved once the assistant is there. False: it was not. */
  async function saveNotification(agentId: number, sent: OutreachQuickStartDraft): Promise<boolean> {
    const usual = buildDefaultOutreachScheduleSettings();
    if (JSON.stringify(sent.scheduleSettings) === JSON.stringify(usual)) return true;
    const { prompt_slots } = buildQuickStartPayload(sent, '', host.known.tier);
    const saved = await updateAgentSchedule(
      agentId,
      buildOutreachScheduleUpdate(
        { prompt_slots: mergeOutreachPromptSlots(prompt_slots) },
        sent.scheduleSettings,
      ),
    );
    return saved.error === undefined;
  }

  /** Creates the assistant and follows that to its end; gives why it failed. */
  async function create(): Promise<string | null> {
    const { draft } = get();
    key ??= newKey();
    const started = await submitOutreachQuickStart(buildQuickStartPayload(draft, key, host.known.tier));
    if (started.error !== undefined) return textOf(started, '一键启动失败，请检查配置后重试');
    set({ isUnsent: false });
    const ended = await poll({
      ask: () => getOutreachQuickStartStatus(started.data.job_id),
      ended: ({ status }) => status === 'succeeded' || status === 'failed',
      every: POLL_INTERVAL_MS,
      atMost: MAX_SUBMIT_POLLS,
      failuresAllowed: Infinity,
      onAnswer: ({ step }) => {
        if (step) set(({ creating }) => ({ creating: { ...creating, step } }));
      },
    });
    if (ended.end !== 'done') return '后台处理耗时较长，可稍后到工作台查看或重新提交';
    const job = ended.answer;
    if (job.status === 'failed') {
      set({ isUnsent: true });
      return job.error_message || '创建或匹配潜客失败，可重试或调整条件';
    }
    key = null;
    set({ isUnsent: false });
    host.forget();
    // With the first assistant the page shows the workbench in place of this screen as soon as the list has it.
    const { isShown } = host;
    const agentId = job.agent_id ?? null;
    const isWhole = agentId === null || (await saveNotification(agentId, draft));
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
    if (draft.executionMode === 'full_auto' && !isAutoConfirmed) return set({ isAskingAuto: true });
    set(({ creating }) => ({
      phase: 'submitting',
      creating: { step: isCreating ? creating.step : 'creating_agent', error: null },
    }));
    isWaiting = isCreating;
    if (isCreating) return showGlobalToast('上一次创建仍在进行，完成后会打开新助手', 'info');
    isCreating = true;
    let error = await create();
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
    takeUp({ draft, isFormOpen, isCapacityTouched }: BegunQuickStart): void {
      const { phase, isUnsent, draft: now } = get();
      if (phase !== 'choose' || isUnsent) return;
      set({
        phase: draft.source === 'manual' ? 'choose' : 'preview',
        draft: deepPatch(now, draft),
        isUnsent: true,
        isCapacityTouched,
      });
      if (isFormOpen) openForm();
    },
    /** Something has become known: what the user has, or may do. */
    learn(): void {
      const { known } = host;
      const { readiness } = known;
      set(({ draft, option, isCapacityTouched }) => ({
        draft: fillGaps(draft, known, isCapacityTouched),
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
