import type { StoreApi } from 'zustand';
import { onceFor } from '@/platform/once-for';
import { recordSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore, type KnowledgeBaseState } from '../store';
import { createKbUpload, type KbUploadStore } from './upload-store';

const uploadOf = onceFor((directory: StoreApi<KnowledgeBaseState>) =>
  createKbUpload((task) => task && recordSubmittedKbTask(directory, task)),
);

/** The user's one choice of files. It outlives the page: what is being sent goes on, and is there when the page opens again. */
export const useKbUpload = (): KbUploadStore => uploadOf(useKnowledgeBaseStore());
