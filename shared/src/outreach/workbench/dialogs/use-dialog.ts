import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';

/** `isBusy`: an action or batch is running. No dialog can be confirmed then, and no batch started. */
export function useDialog() {
  const { store } = useBoard();
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const isBusy = useBoardState((state) => state.busyKey !== '') || isBatchRunning;
  return { isBusy, close: () => store.setState({ dialog: null }) };
}
