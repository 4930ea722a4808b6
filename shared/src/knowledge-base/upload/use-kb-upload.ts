import type { StoreApi } from 'zustand';
import { onceFor } from '@/platform/once-for';
import { recordSubmittedKbTask } from '../build/submitted-task';
import { useKnowledgeBaseStore, type KnowledgeBaseState } from '../store';
import { createKbUpload, type KbUploadStore } from './upload-store';

const uploadOf = onceFor((store: StoreApi<KnowledgeBaseState>) =>
  createKbUpload((task) => task && recordSubmittedKbTask(store, task)),
);

/**
 * The user's file selection. It outlives the page, so that an upload goes on and is visible when the page opens again.
 */
export const useKbUpload = (): KbUploadStore => uploadOf(useKnowledgeBaseStore());
