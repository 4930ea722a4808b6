import { createStore } from 'zustand';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { showGlobalToast } from '@/design/theme';
import { changedFileText, pickFiles } from '@/platform/files';
import { holdPage } from '@/platform/hold-page';
import { enrichKnowledgeBase, type KbRebuildAnswer } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbTask } from '../api/records';
import type { KbApiResult } from '../api/result';
import {
  rebuildKnowledgeBaseFromFilesWithProgress,
  uploadKnowledgeBaseFilesWithProgress,
  type KbUploadProgress,
} from '../api/uploads';
import {
  collectSelectedFiles,
  createUploadSelection,
  emptySelectionState,
  type UploadInput,
} from './selection';
import type { KbUploadSelection } from './types';
import { fileEntriesOf, type DroppedFiles } from './walk-drop';

interface KbUploadState {
  selection: KbUploadSelection;
  /** What goes on at the moment. */
  step: 'sending' | 'reading' | null;
  /** Files that the service has, but does not read yet: sending again only asks for that. */
  uploadId: string | null;
  progress: KbUploadProgress | null;
  status: string | null;
  error: string | null;
  /** How often the service has taken files. */
  taken: number;
}

const NOT_READY = '先选文件或文件夹；有冲突项时先删掉重复/不可用的文件';
const EXPIRED = '上传的文件已过期，请重新上传';
const BUSY = '澜策正在整理别的内容，等这一轮结束再补充';

const currentUser = () => getGlobalAuthTokenStorage().getUserId();

/** The reason why files never went out, told by the error itself. */
export const FILES_CHANGED = 'files_changed';
/** The user has called it off while they were going out. */
export const CALLED_OFF = 'called_off';

const unsent = (error: string) =>
  ({ success: false, status: 0, error, conflict: false, networkError: false }) as const;

/** The service's own words, where it has any for this case. */
const messageOf = (answer: KbApiResult, fallback: string): string =>
  (answer.success ? '' : failureText(answer, fallback)) || fallback;

export function ctaLabelOf({ step, uploadId }: Pick<KbUploadState, 'step' | 'uploadId'>): string {
  if (step) return step === 'sending' ? '正在上传…' : '正在建立知识库…';
  return uploadId ? '重试建立知识库' : '用这些文件建库';
}

export function describeUpload(names: readonly string[]): string {
  const shown =
    names.length > 3 ? `${names.slice(0, 3).join('、')} 等 ${names.length} 个文件` : names.join('、');
  return `已保存 ${shown}，澜策正在读取并写进知识库`;
}

/**
 * A choice of files, and what happens to it.
 * @param onTaken the service has taken the files; with the task that reads them, if it has begun one
 */
export function createKbUpload(onTaken: (task: KbTask | null) => void) {
  const chosen = createUploadSelection();
  const store = createStore<KbUploadState>(() => ({
    selection: emptySelectionState,
    step: null,
    uploadId: null,
    progress: null,
    status: null,
    error: null,
    taken: 0,
  }));
  const { getState, setState } = store;
  const isBusy = () => getState().step !== null;
  let rebuilding = new AbortController();
  /** Other files need another upload. */
  const show = (more: Partial<KbUploadState> = {}) =>
    setState({ selection: chosen.getState(), uploadId: null, ...more });
  const clear = () => {
    if (isBusy()) return;
    chosen.clear();
    show({ error: null, status: null, progress: null });
  };
  const add = (entries: readonly UploadInput[], rest?: Omit<DroppedFiles, 'entries'>) => {
    if (isBusy()) return;
    chosen.add(entries, rest);
    show({ error: null, status: null });
  };

  async function prepareKnowledgeBaseUpload(): Promise<string | null> {
    const { uploadId, selection } = getState();
    if (uploadId) return uploadId;
    const { files, paths } = collectSelectedFiles(chosen);
    const changed = await changedFileText(files);
    if (changed) throw new Error(changed);
    setState({ step: 'sending', progress: { loaded: 0, total: selection.totalBytes } });
    const answer = await uploadKnowledgeBaseFilesWithProgress(files, paths, (progress) =>
      setState({ progress }),
    );
    const id = (answer.success && answer.data.uploadId) || null;
    const error = id ? null : messageOf(answer, '上传失败，请稍后重试');
    setState({ progress: null, uploadId: id, error });
    return id;
  }

  async function completeKnowledgeBaseUpload(uploadId: string): Promise<boolean> {
    setState({ step: 'reading', status: '文件已上传，正在建立知识库…' });
    const answer = await enrichKnowledgeBase(uploadId);
    if (!answer.success) {
      // The service keeps the files for a while only.
      const isExpired = answer.status === 404;
      const error = isExpired ? EXPIRED : messageOf(answer, answer.conflict ? BUSY : '解析失败，请稍后重试');
      setState({ status: null, error, uploadId: isExpired ? null : uploadId });
      return false;
    }
    const names = chosen.getState().accepted.map(({ path }) => path.split('/').at(-1) ?? path);
    chosen.clear();
    // Whoever chooses files next begins anew.
    show({ status: null, taken: getState().taken + 1 });
    const { taskId } = answer.data;
    showGlobalToast(
      taskId ? describeUpload(names) : '文件已上传；整理服务暂时没启动，稍后可在概览重试',
      'info',
    );
    onTaken(taskId ? { ...answer.data, taskId } : null);
    return true;
  }

  return Object.assign(store, {
    add,
    clear,
    remove(key: string) {
      if (!isBusy() && chosen.remove(key)) show();
    },
    /** @param replaces the files take the place of those chosen before */
    async pick({ folder = false, replaces = false } = {}) {
      if (isBusy()) return;
      const picked = await pickFiles({ multiple: true, folder });
      if (picked.canceled) return;
      if (replaces) clear();
      add(fileEntriesOf(picked.files));
    },
    tell: (error: string) => setState({ error }),

    /** Sends the files and has them read. */
    async submit(): Promise<boolean> {
      if (isBusy()) return false;
      if (!chosen.getState().ready) {
        setState({ error: NOT_READY });
        return false;
      }
      setState({ error: null, step: getState().uploadId ? 'reading' : 'sending' });
      // Sent files are lost as well, until the service has been asked to read them.
      const letGo = holdPage();
      try {
        const user = await currentUser();
        const id = await prepareKnowledgeBaseUpload();
        // To whoever has signed in meanwhile these files mean nothing.
        return id && (await currentUser()) === user ? await completeKnowledgeBaseUpload(id) : false;
      } catch (thrown) {
        setState({
          status: null,
          progress: null,
          error: (thrown as Error).message || '上传失败，请稍后重试',
        });
        return false;
      } finally {
        letGo();
        setState({ step: null });
      }
    },

    /** Sends them to build everything anew from them. */
    async rebuild(): Promise<KbApiResult<KbRebuildAnswer>> {
      const { files, paths } = collectSelectedFiles(chosen);
      if (isBusy() || !chosen.getState().ready || !files.length) return unsent(NOT_READY);
      setState({ error: null, step: 'sending' });
      rebuilding = new AbortController();
      const { signal } = rebuilding;
      try {
        const changed = await changedFileText(files);
        if (changed) return { ...unsent(changed), reason: FILES_CHANGED };
        const answer = await rebuildKnowledgeBaseFromFilesWithProgress(
          files,
          paths,
          (progress) => setState({ progress }),
          signal,
        );
        if (answer.success) {
          chosen.clear();
          show();
        } else if (signal.aborted) return { ...answer, reason: CALLED_OFF };
        return answer;
      } finally {
        setState({ step: null, progress: null });
      }
    },
    /** Nothing is rebuilt from files that have not all gone out. */
    callOffRebuild: () => rebuilding.abort(),
  });
}
export type KbUploadStore = ReturnType<typeof createKbUpload>;
