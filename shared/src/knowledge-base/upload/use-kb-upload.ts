import type { StoreApi } from 'zustand';
import { recordSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore, type KnowledgeBaseState } from '../store';
import { createKbUpload, type KbUploadStore } from './upload-store';

const uploads = new WeakMap<StoreApi<KnowledgeBaseState>, KbUploadStore>();

/** The user's one choice of files. It outlives the page: what is being sent goes on, and is there when the page opens again. */
export function useKbUpload(): KbUploadStore {
  const directory = useKnowledgeBaseStore();
  let upload = uploads.get(directory);
  if (!upload) {
    upload = createKbUpload((task) => task && recordSubmittedKbTask(directory, task));
    uploads.set(directory, upload);
  }
  return upload;
}
