import type { StoreApi } from 'zustand';
import { validateFileSize } from '@/core/http';
import { randomUuid } from '@/core/random-id';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { autofillAgentPreferences } from '../calls/smart-fill';
import { uploadAgentResource } from '../calls/resources';
import {
  applyAutofillPreferences,
  isUploading,
  MAX_SMART_CONFIG_FILE_MB,
  MAX_SMART_CONFIG_FILES,
  type SmartConfigFile,
  type SmartFillMode,
  type AgentAutofillResult,
} from '../model/smart-fill';
import { normalizeSlots } from '../model/agent-form';
import type { AgentForms } from './forms';
import type { AgentFormSession, AgentFormValues, AgentState } from './types';

const FILLED = '智能填写完成';
const NOTHING_FOUND = '企业档案暂无可用于填写的内容，请先建立企业档案，或输入官网/上传资料';

const isSizeAllowed = (file: File) => validateFileSize(file, MAX_SMART_CONFIG_FILE_MB);

/** Fills a form from a web site, files or the knowledge base. The result belongs to the form in which it was started. */
export function createSmartFill(store: StoreApi<AgentState>, forms: AgentForms) {
  const changeFile = (key: number, id: string, fields: Partial<SmartConfigFile>) => {
    const files = forms.find(key)?.smartConfigFiles;
    if (files)
      forms.change(key, {
        smartConfigFiles: files.map((file) => (file.id === id ? { ...file, ...fields } : file)),
      });
  };

  async function upload({ key, userId }: AgentFormSession, id: string, file: File): Promise<void> {
    const response = await uploadAgentResource(userId, file, (progress) => changeFile(key, id, { progress }));
    if (response.error === undefined)
      return changeFile(key, id, { status: 'success', progress: 100, fileKey: response.data });
    changeFile(key, id, { status: 'failed', progress: 0 });
    showGlobalErrorNotice(response, { fallback: '文件上传失败' });
  }

  /** Writes the result into the form. Sections missing in the result stay as they are. */
  function applyResult(
    { key, values }: AgentFormSession,
    { preferences, applyMode }: AgentAutofillResult,
  ): void {
    const { prompt_slots } = values.form;
    const filled = applyAutofillPreferences(prompt_slots, preferences, applyMode);
    const form = { ...values.form, prompt_slots: normalizeSlots({ ...prompt_slots, ...filled }) };
    forms.change(key, { smartFill: null, values: { ...values, form } });
    showGlobalToast(FILLED, 'success');
  }

  return {
    addFiles(editor: AgentFormSession | null, files: readonly File[]): void {
      if (!editor?.userId) return showGlobalToast('请先登录', 'error');
      const remaining = MAX_SMART_CONFIG_FILES - editor.smartConfigFiles.length;
      if (remaining <= 0) return showGlobalToast(`最多上传 ${MAX_SMART_CONFIG_FILES} 个文件`, 'warning');
      const withinLimit = files.slice(0, remaining);
      const accepted = withinLimit.filter(isSizeAllowed);
      const tooLarge = withinLimit.filter((file) => !isSizeAllowed(file)).map(({ name }) => `「${name}」`);
      const warnings = [
        files.length > remaining && `最多上传 ${MAX_SMART_CONFIG_FILES} 个文件，已忽略多余文件`,
        tooLarge.length > 0 && `${tooLarge.join('')}超过 ${MAX_SMART_CONFIG_FILE_MB}MB，已跳过`,
      ].filter(Boolean);
      // One notice, since a second one would replace the first.
      if (warnings.length) showGlobalToast(warnings.join('；'), 'warning');
      const entries = accepted.map((file) => ({ id: randomUuid(), file }));
      forms.change(editor.key, {
        smartConfigFiles: [
          ...editor.smartConfigFiles,
          ...entries.map(({ id, file }) => ({
            id,
            name: file.name,
            progress: 0,
            status: 'uploading' as const,
          })),
        ],
      });
      for (const { id, file } of entries) void upload(editor, id, file);
    },

    async start(
      editor: AgentFormSession | null,
      request: { url: string; fileKeys: readonly string[]; applyMode?: SmartFillMode },
    ): Promise<void> {
      if (!editor || editor.smartFill === 'running') return;
      if (isUploading(editor.smartConfigFiles)) return showGlobalToast('请等待文件上传完成', 'warning');
      const { key, values } = editor;
      const { fileKeys, applyMode = 'replace' } = request;
      const url = request.url.trim();
      forms.change(key, {
        smartFill: 'running',
        values: deepPatch<AgentFormValues>(values, {
          form: { prompt_slots: { autofill_meta: { source_url: url } } },
        }),
      });
      const response = await autofillAgentPreferences({
        agent_type: values.form.agent_type,
        url,
        file_keys: fileKeys,
      });
      if (response.error !== undefined) {
        forms.change(key, { smartFill: null });
        return showGlobalErrorNotice(response, { fallback: '智能填写失败' });
      }
      const { preferences, fieldSources } = response.data;
      const usesKnowledgeBase = !url && !fileKeys.length;
      if (usesKnowledgeBase && !Object.keys(fieldSources).length) {
        forms.change(key, { smartFill: null });
        return showGlobalToast(NOTHING_FOUND, 'warning');
      }
      const result = { url, preferences, applyMode };
      const { editor: openForm, isFormVisible } = store.getState();
      if (openForm?.key === key && isFormVisible) return applyResult(openForm, result);
      // The user has left the form. As soon as no other is open, it opens again and asks whether to apply the result.
      forms.change(key, { smartFill: result });
      forms.offerFillResult();
    },

    /** Called when the user agrees to apply the result. */
    applyPending(editor: AgentFormSession | null): void {
      if (editor?.smartFill && editor.smartFill !== 'running') applyResult(editor, editor.smartFill);
    },
  };
}
