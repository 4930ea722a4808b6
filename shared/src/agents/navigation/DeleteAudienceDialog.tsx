import { ConfirmDialog } from '@/design/controls/modal';
import { buildAgentHubUrl, navigateAgentUrl, readAgentRouteState } from '../address';
import type { AcquisitionAgent } from '../model/record';
import { duplicateNameSuffix } from '../model/duplicate-name-suffix';
import { useAgentContext } from '../store';

/** Asks before deleting an audience. If the deleted one is open, the list of audiences opens. */
export function DeleteAudienceDialog({
  agent,
  onClose,
  failedText = '删除失败',
  hidesName = false,
}: {
  agent: AcquisitionAgent | null;
  onClose: () => void;
  /** The error text when the service gives no reason. */
  failedText?: string;
  /** For screens that show a single audience. */
  hidesName?: boolean;
}) {
  const deleteAgent = useAgentContext((state) => state.deleteAgent);
  async function remove({ id }: AcquisitionAgent): Promise<void> {
    onClose();
    const isDeleted = await deleteAgent(id, { done: '客群已删除', failed: failedText });
    if (isDeleted && readAgentRouteState().agentId === id) navigateAgentUrl(buildAgentHubUrl());
  }
  const suffix = useAgentContext(({ agents }) => agent && duplicateNameSuffix(agent, agents));
  const name = hidesName ? '' : agent?.name ? `「${agent.name}」${suffix}` : '该客群';
  return (
    <ConfirmDialog
      visible={agent !== null}
      title="删除客群"
      description={`${name}删除后，这个客群的条件和历史记录将无法恢复。确认删除吗？`}
      confirmText="删除"
      isDanger
      onConfirm={() => agent && void remove(agent)}
      onClose={onClose}
    />
  );
}
