import { useEffect, useRef } from 'react';
import { showGlobalToast } from '@/design/theme';
import { recordSubmittedKbTask, useSubmittedKbTask } from '../build/submitted-task';
import { NOOP_NOTICE_MESSAGE } from '../build/words';
import { useKnowledgeBaseStore } from '../store';
import { openKb } from '../view/navigate';
import type { Work } from './use-work';

/** Says once that what was submitted here has brought nothing new. */
export function useNoopNotice({ task, isRunning, setIsProgressOpen }: Work): void {
  const directory = useKnowledgeBaseStore();
  const submitted = useSubmittedKbTask();
  /** Whoever looks at the list of builds meanwhile finds it there, and it is no longer kept as submitted. */
  const awaited = useRef<string>(undefined);
  useEffect(() => {
    if (submitted) awaited.current = submitted.taskId;
  }, [submitted]);
  const endedForNothing = !isRunning && task?.noop ? task.taskId : null;
  useEffect(() => {
    if (!endedForNothing || awaited.current !== endedForNothing) return;
    awaited.current = undefined;
    recordSubmittedKbTask(directory, null);
    setIsProgressOpen(false);
    openKb({ view: 'builds' });
    showGlobalToast(NOOP_NOTICE_MESSAGE, 'warning');
  }, [endedForNothing, directory, setIsProgressOpen]);
}
