import { useEffect } from 'react';
import { showGlobalToast } from '@/design/theme';
import { getSubmittedKbTask, recordSubmittedKbTask } from '../build/submitted-task';
import { NOOP_NOTICE_MESSAGE } from '../build/words';
import { useKnowledgeBaseStore } from '../store';
import { openKb } from '../view/navigate';
import type { Work } from './use-work';

/** Says once that what was submitted here has brought nothing new. */
export function useNoopNotice({ task, isRunning, setIsProgressOpen }: Work): void {
  const directory = useKnowledgeBaseStore();
  const endedForNothing = !isRunning && task?.noop ? task.taskId : null;
  useEffect(() => {
    if (!endedForNothing || getSubmittedKbTask(directory)?.taskId !== endedForNothing) return;
    recordSubmittedKbTask(directory, null);
    setIsProgressOpen(false);
    openKb({ view: 'builds' });
    showGlobalToast(NOOP_NOTICE_MESSAGE, 'warning');
  }, [endedForNothing, directory, setIsProgressOpen]);
}
