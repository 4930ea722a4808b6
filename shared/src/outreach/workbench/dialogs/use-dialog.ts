import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';

/** The open dialog cannot be confirmed while an action is running on the board. */
export function useDialog() {
  const { store } = useBoard();
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const isBusy = useBoardState((state) => state.busyKey !== '') || isBatchRunning;
  return { isBusy, close: () => store.setState({ dialog: null }) };
}
