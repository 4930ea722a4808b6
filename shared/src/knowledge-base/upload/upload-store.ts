import { createStore } from 'zustand';
import { getGlobalAuthTokenStorage } from '@/core/session';
import { showGlobalToast } from '@/design/theme';
import { getChangedFileError, pickFiles } from '@/platform/files';
import { preventPageClose } from '@/platform/prevent-page-close';
import { enrichKnowledgeBase, type KbRebuildResponse } from '../api/client';
import { failureText } from '../api/failure-text';
import type { KbTask } from '../api/records';
import { notSent, type KbApiResult } from '../api/result';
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
  /** The running step: the upload, or the request that starts the build. */
  step: 'uploading' | 'building' | null;
  /** Uploaded files whose build has not started. `submit` then only starts the build. */
  uploadId: string | null;
  progress: KbUploadProgress | null;
  status: string | null;
  error: string | null;
  /** Number of accepted submissions. */
  acceptedCount: number;
}

const NOT_READY = '先选文件或文件夹；有冲突项时先删掉重复/不可用的文件';
const EXPIRED = '上传的文件已过期，请重新上传';
const BUSY = '澜策正在整理别的内容，等这一轮结束再补充';

const currentUser = () => getGlobalAuthTokenStorage().getUserId();

/** Failure reason: a file was changed after its selection; the error text names it. */
export const FILES_CHANGED = 'files_changed';
/** Failure reason: the user cancelled the upload. */
export const CANCELLED = 'upload_cancelled';

const messageOf = (response: KbApiResult, fallback: string): string =>
  (response.success ? '' : failureText(response, fallback)) || fallback;

export function ctaLabelOf({ step, uploadId }: Pick<KbUploadState, 'step' | 'uploadId'>): string {
  if (step) return step === 'uploading' ? '正在上传…' : '正在建立知识库…';
  return uploadId ? '重试建立知识库' : '用这些文件建库';
}

export function describeUpload(names: readonly string[]): string {
  const list =
    names.length > 3 ? `${names.slice(0, 3).join('、')} 等 ${names.length} 个文件` : names.join('、');
  return `已保存 ${list}，澜策正在读取并写进知识库`;
}

/**
 * Holds a selection of files and uploads it.
 * @param onAccepted called when the service has accepted the files, with the build's task if one has started
 */
export function createKbUpload(onAccepted: (task: KbTask | null) => void) {
  const selected = createUploadSelection();
  const store = createStore<KbUploadState>(() => ({
    selection: emptySelectionState,
    step: null,
    uploadId: null,
    progress: null,
    status: null,
    error: null,
    acceptedCount: 0,
  }));
  const { getState, setState } = store;
  const isBusy = () => getState().step !== null;
  let rebuildAbort = new AbortController();
  /** Publishes a changed selection, which needs a new upload. */
  const updateSelection = (more: Partial<KbUploadState> = {}) =>
    setState({ selection: selected.getState(), uploadId: null, ...more });
  const clear = () => {
    if (isBusy()) return;
    selected.clear();
    updateSelection({ error: null, status: null, progress: null });
  };
  const add = (entries: readonly UploadInput[], rest?: Omit<DroppedFiles, 'entries'>) => {
    if (isBusy()) return;
    selected.add(entries, rest);
    updateSelection({ error: null, status: null });
  };

  async function prepareKnowledgeBaseUpload(): Promise<string | null> {
    const { uploadId, selection } = getState();
    if (uploadId) return uploadId;
    const { files, paths } = collectSelectedFiles(selected);
    const changed = await getChangedFileError(files);
    if (changed) throw new Error(changed);
    setState({ step: 'uploading', progress: { loaded: 0, total: selection.totalBytes } });
    const response = await uploadKnowledgeBaseFilesWithProgress(files, paths, (progress) =>
      setState({ progress }),
    );
    const id = (response.success && response.data.uploadId) || null;
    const error = id ? null : messageOf(response, '上传失败，请稍后重试');
    setState({ progress: null, uploadId: id, error });
    return id;
  }

  async function completeKnowledgeBaseUpload(uploadId: string): Promise<boolean> {
    setState({ step: 'building', status: '文件已上传，正在建立知识库…' });
    const response = await enrichKnowledgeBase(uploadId);
    if (!response.success) {
      // The service deletes uploaded files after a while.
      const isExpired = response.status === 404;
      const error = isExpired
        ? EXPIRED
        : messageOf(response, response.conflict ? BUSY : '解析失败，请稍后重试');
      setState({ status: null, error, uploadId: isExpired ? null : uploadId });
      return false;
    }
    const names = selected.getState().accepted.map(({ path }) => path.split('/').at(-1) ?? path);
    selected.clear();
    updateSelection({ status: null, acceptedCount: getState().acceptedCount + 1 });
    const { taskId } = response.data;
    showGlobalToast(
      taskId ? describeUpload(names) : '文件已上传；整理服务暂时没启动，稍后可在概览重试',
      'info',
    );
    onAccepted(taskId ? { ...response.data, taskId } : null);
    return true;
  }

  return Object.assign(store, {
    add,
    clear,
    remove(key: string) {
      if (!isBusy() && selected.remove(key)) updateSelection();
    },
    /** @param replaces whether the files replace the current selection */
    async pick({ folder = false, replaces = false } = {}) {
      if (isBusy()) return;
      const picked = await pickFiles({ multiple: true, folder });
      if (picked.canceled) return;
      if (replaces) clear();
      add(fileEntriesOf(picked.files));
    },
    setError: (error: string) => setState({ error }),

    /** Uploads the files and starts the build. */
    async submit(): Promise<boolean> {
      if (isBusy()) return false;
      if (!selected.getState().ready) {
        setState({ error: NOT_READY });
        return false;
      }
      setState({ error: null, step: getState().uploadId ? 'building' : 'uploading' });
      // Uploaded files are also lost with the page until their build has started.
      const releasePage = preventPageClose();
      try {
        const user = await currentUser();
        const id = await prepareKnowledgeBaseUpload();
        // Another user may have signed in during the upload.
        return id && (await currentUser()) === user ? await completeKnowledgeBaseUpload(id) : false;
      } catch (error) {
        setState({
          status: null,
          progress: null,
          error: (error as Error).message || '上传失败，请稍后重试',
        });
        return false;
      } finally {
        releasePage();
        setState({ step: null });
      }
    },

    /** Uploads the files and rebuilds the knowledge base from them. */
    async rebuild(): Promise<KbApiResult<KbRebuildResponse>> {
      const { files, paths } = collectSelectedFiles(selected);
      if (isBusy() || !selected.getState().ready || !files.length)
        return notSent({ error: NOT_READY, status: 0 });
      setState({ error: null, step: 'uploading' });
      rebuildAbort = new AbortController();
      const { signal } = rebuildAbort;
      try {
        const changed = await getChangedFileError(files);
        if (changed) return { ...notSent({ error: changed, status: 0 }), reason: FILES_CHANGED };
        const response = await rebuildKnowledgeBaseFromFilesWithProgress(
          files,
          paths,
          (progress) => setState({ progress }),
          signal,
        );
        if (response.success) {
          selected.clear();
          updateSelection();
        } else if (signal.aborted) return { ...response, reason: CANCELLED };
        return response;
      } finally {
        setState({ step: null, progress: null });
      }
    },
    /** Cancels a rebuild during its upload, before anything has been rebuilt. */
    cancelRebuild: () => rebuildAbort.abort(),
  });
}
export type KbUploadStore = ReturnType<typeof createKbUpload>;
