import { useEffect, useRef, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { showGlobalToast } from '@/design/theme';
import { getKnowledgeBaseOverview } from '@/knowledge-base/api/client';
import { isKbOverviewReady } from '@/knowledge-base/api/task-state';
import { deepPatch } from '@/platform/deep-patch';
import { isSame } from '@/platform/rebase';
import { draftOutreachConfigFromKb, readKbDraftFailureReason } from '../../calls/drafts';
import type { KbDraftFailureReason, OutreachKbDraft } from '../../model/config-draft';
import type { OutreachForm } from '../../model/form';
import { useOutreachContext, useOutreachStore } from '../../store';
import { useReplacedSteps } from '../content/replaced-steps';
import type { KbApplyPayload } from '../kb-draft/props';

const KB_OPTIMIZE_TIMEOUT_MS = 120_000;
const KB_OPTIMIZE_CANCELLED_MESSAGE = '已取消，本次没有修改配置';
const KB_OPTIMIZE_TIMEOUT_MESSAGE = '生成超时，本次没有修改配置，请稍后重试';
const FAILED_MESSAGE = '生成失败，请重试';
const KB_OPTIMIZE_ERROR_MESSAGES: Record<KbDraftFailureReason, string> = {
  building: '企业档案更新中，稍后再试',
  no_binding: '还没有企业档案，请先完成建立企业档案',
  read_failed: '企业档案读取失败，请稍后重试',
  session_failed: FAILED_MESSAGE,
  empty_draft: '企业档案暂时没取到可用内容，请稍后重试',
};

type Generated = { draft: OutreachKbDraft; failure?: undefined } | { draft?: undefined; failure: string };

async function generateDraft({ prompt_slots, name }: OutreachForm, signal: AbortSignal): Promise<Generated> {
  const overview = await getKnowledgeBaseOverview();
  if (overview.error !== undefined)
    return { failure: toUserMessage(overview, { fallback: FAILED_MESSAGE }).message };
  if (!isKbOverviewReady(overview.data)) return { failure: '企业档案还没准备好，请先建立企业档案后再试' };
  const response = await draftOutreachConfigFromKb({ prompt_slots, name, signal });
  if (response.error === undefined) return { draft: response.data };
  const reason = readKbDraftFailureReason(response.data);
  return {
    failure: reason
      ? KB_OPTIMIZE_ERROR_MESSAGES[reason]
      : toUserMessage(response, { fallback: FAILED_MESSAGE }).message,
  };
}

/** Drafts the open form's settings from the knowledge base. They are applied only after the user's review. */
export function useKbFill() {
  const store = useOutreachStore();
  const update = useOutreachContext((state) => state.updatePromptSlots);
  const updateForm = useOutreachContext((state) => state.updateForm);
  const { replaceAndRemember } = useReplacedSteps();
  const [isRunning, setRunning] = useState(false);
  const [draft, setDraft] = useState<OutreachKbDraft | null>(null);
  /** Incremented to ask the user for feedback on the result. */
  const [feedbackSignal, setFeedbackSignal] = useState(0);
  const activeFill = useRef<AbortController | null>(null);
  useEffect(() => () => activeFill.current?.abort(), []);

  /** Ends a running fill. The first of response, timeout and cancellation wins; later calls have no effect. */
  const finish = (fill: AbortController | null, message?: string) => {
    if (!fill || fill.signal.aborted) return;
    fill.abort();
    activeFill.current = null;
    setRunning(false);
    if (message) showGlobalToast(message, 'warning');
  };
  const start = async () => {
    const form = store.getState().editor?.values.form;
    if (activeFill.current || !form) return;
    const fill = new AbortController();
    activeFill.current = fill;
    setRunning(true);
    const timer = setTimeout(() => finish(fill, KB_OPTIMIZE_TIMEOUT_MESSAGE), KB_OPTIMIZE_TIMEOUT_MS);
    const result = await generateDraft(form, fill.signal);
    clearTimeout(timer);
    if (fill.signal.aborted) return;
    finish(fill, result.failure);
    if (!result.draft) return;
    setDraft(result.draft);
    setFeedbackSignal((signal) => signal + 1);
  };
  const apply = ({ name, patch }: KbApplyPayload) => {
    setDraft(null);
    const slots = store.getState().editor?.values.form.prompt_slots;
    // The user may have undone all changes of the draft.
    if (!slots || (!name && isSame(deepPatch(slots, patch), slots)))
      return showGlobalToast('这次没有生成可用内容', 'warning');
    update(patch);
    const { authoring_mode, steps: currentSteps } = slots.email.email_designer;
    const draftSteps = patch.email?.email_designer?.steps;
    // Drafts contain points. The user's templates return with their mode.
    if (draftSteps && authoring_mode === 'template') {
      const steps = replaceAndRemember(currentSteps, draftSteps);
      update({ email: { email_designer: { authoring_mode: 'points', steps } } });
    }
    if (name) updateForm({ name });
    setFeedbackSignal((signal) => signal + 1);
    showGlobalToast('已写入表单，请检查后点击「保存配置」', 'success');
  };

  return {
    isRunning,
    draft,
    feedbackSignal,
    start,
    cancel: () => finish(activeFill.current, KB_OPTIMIZE_CANCELLED_MESSAGE),
    apply,
    close: () => setDraft(null),
    retry: () => {
      setDraft(null);
      void start();
    },
  };
}
