import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';

/** Closes the open dialog. `cancel` does nothing while an action is running. */
export function useDialog() {
  const { store } = useBoard();
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const isBusy = useBoardState((state) => state.busyKey !== '') || isBatchRunning;
  const close = () => store.setState({ dialog: null });
  return { isBusy, close, cancel: () => (isBusy ? undefined : close()) };
}
