import { useEffect, useRef } from 'react';
import { showGlobalToast } from '@/design/theme';
import { recordSubmittedKbTask, useSubmittedKbTask } from '../build/submitted-task';
import { NOOP_NOTICE_MESSAGE } from '../build/labels';
import { useKnowledgeBaseStore } from '../store';
import { openKb } from '../view/navigate';
import type { TaskRunner } from './use-task-runner';

/** Notifies the user once if a task submitted here contained nothing new. */
export function useNoopNotice({ task, isRunning, setIsProgressOpen }: TaskRunner): void {
  const store = useKnowledgeBaseStore();
  const submitted = useSubmittedKbTask();
  /** Remembered here, because the list of builds clears the submitted task once the service lists it. */
  const submittedId = useRef<string>(undefined);
  useEffect(() => {
    if (submitted) submittedId.current = submitted.taskId;
  }, [submitted]);
  const noopTaskId = !isRunning && task?.noop ? task.taskId : null;
  useEffect(() => {
    if (!noopTaskId || submittedId.current !== noopTaskId) return;
    submittedId.current = undefined;
    recordSubmittedKbTask(store, null);
    setIsProgressOpen(false);
    openKb({ view: 'builds' });
    showGlobalToast(NOOP_NOTICE_MESSAGE, 'warning');
  }, [noopTaskId, store, setIsProgressOpen]);
}
