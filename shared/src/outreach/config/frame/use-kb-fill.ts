import { useEffect, useRef, useState } from 'react';
import { toUserMessage } from '@/core/errors';
import { showGlobalToast } from '@/design/theme';
import { getKnowledgeBaseOverview } from '@/knowledge-base/api/client';
import { isKbOverviewReady } from '@/knowledge-base/api/task-state';
import { draftOutreachConfigFromKb, readKbDraftFailureReason } from '../../calls/drafts';
import type { KbDraftFailureReason } from '../../model/config-draft';
import { useOutreachContext, useOutreachStore } from '../../store';
import type { KbApplyPayload, OutreachKbDraft } from '../kb-draft/props';
import { buildReviewedPatch } from '../reviewed-patch';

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
const warn = (text: string) => showGlobalToast(text, 'warning');

/** Drafts the open form's settings from the knowledge base. They are applied only after the user's review. */
export function useKbFill() {
  const store = useOutreachStore();
  const update = useOutreachContext((state) => state.updatePromptSlots);
  const updateForm = useOutreachContext((state) => state.updateForm);
  const [isRunning, setRunning] = useState(false);
  const [draft, setDraft] = useState<OutreachKbDraft | null>(null);
  /** Incremented to ask the user for feedback on the result. */
  const [feedbackSignal, setFeedbackSignal] = useState(0);
  const activeFill = useRef<AbortController | null>(null);
  useEffect(() => () => activeFill.current?.abort(), []);

  /** Ends a running fill. The first of response, timeout and cancellation wins; later calls have no effect. */
  const finish = (fill: AbortController | null, message: string) => {
    if (!fill || activeFill.current !== fill) return;
    activeFill.current = null;
    fill.abort();
    setRunning(false);
    if (message) warn(message);
  };
  const fetchDraft = async ({ signal }: AbortController): Promise<OutreachKbDraft | string> => {
    const overview = await getKnowledgeBaseOverview();
    if (signal.aborted) return '';
    if (overview.error !== undefined) return toUserMessage(overview, { fallback: FAILED_MESSAGE }).message;
    if (!isKbOverviewReady(overview.data)) return '企业档案还没准备好，请先建立企业档案后再试';
    const form = store.getState().editor?.values.form;
    if (!form) return '';
    const response = await draftOutreachConfigFromKb({
      prompt_slots: form.prompt_slots,
      name: form.name,
      signal,
    });
    if (response.error === undefined) return { ...response.data, patch: response.data.patch ?? {} };
    const reason = readKbDraftFailureReason(response.data);
    return reason
      ? KB_OPTIMIZE_ERROR_MESSAGES[reason]
      : toUserMessage(response, { fallback: FAILED_MESSAGE }).message;
  };
  const start = async () => {
    if (activeFill.current) return;
    const fill = new AbortController();
    activeFill.current = fill;
    setRunning(true);
    const timer = setTimeout(() => finish(fill, KB_OPTIMIZE_TIMEOUT_MESSAGE), KB_OPTIMIZE_TIMEOUT_MS);
    const result = await fetchDraft(fill);
    clearTimeout(timer);
    if (activeFill.current !== fill) return;
    finish(fill, typeof result === 'string' ? result : '');
    if (typeof result === 'string') return;
    setDraft(result);
    setFeedbackSignal((signal) => signal + 1);
  };
  const apply = ({ patch, name }: KbApplyPayload) => {
    setDraft(null);
    const { editor } = store.getState();
    const change = editor && buildReviewedPatch(patch, editor.values.form.prompt_slots);
    if (!change || !(Object.keys(change).length || name)) return warn('这次没有生成可用内容');
    update(change);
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
