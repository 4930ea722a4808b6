import { CirclePause, CirclePlay, Copy, EllipsisVertical, Eye, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { duplicateNameSuffix } from '@/agents/model/duplicate-name-suffix';
import { useAuthContext } from '@/core/auth';
import { ActionMenu, type MenuAction } from '@/design/controls/menu';
import { ConfirmDialog } from '@/design/controls/modal';
import { GeneralPressable } from '@/design/controls/pressable';
import { usePendingAction } from '@/platform/pending-action';
import { navigation } from '@/routing/navigation';
import { buildOutreachDetailUrl } from '../detail-url';
import { outreachResumeBlockMessage } from '../model/resume-block';
import { useOutreachContext } from '../store';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import styles from './nav.module.css';
import type { OutreachAgentCardMenuProps } from './props';
import { useWorkSwitch } from '../parts/use-work-switch';

const openConfig = (id: number) => navigation.navigate(buildOutreachDetailUrl(id));

/** The "⋮" menu of an assistant. Offers only its owner to edit, copy, pause and delete it; others can view its settings. */
export function OutreachAgentCardMenu({
  agent,
  onEdit = openConfig,
  showEdit = true,
  extraMenuItems = [],
  open,
  onOpenChange,
}: OutreachAgentCardMenuProps) {
  const { id, name, user_id, prompt_slots } = agent;
  const currentUserId = useAuthContext(({ authData }) => authData?.userId);
  const copyAgent = useOutreachContext((state) => state.copyAgent);
  // Several menus show the same assistant.
  const copying = usePendingAction(`copy assistant ${id}`);
  const setEnabled = useOutreachContext((state) => state.setAgentScheduleEnabled);
  const [ownOpen, setOwnOpen] = useState(false);
  const [isDeleting, setDeleting] = useState(false);
  const isOwner = !currentUserId || user_id === currentUserId;
  const enabled = resolveOutreachScheduleEnabled(agent);
  const { openDialog, dialog } = useWorkSwitch({
    enabled,
    toggle: (nextEnabled) => setEnabled(id, nextEnabled),
    resumeHint: outreachResumeBlockMessage(prompt_slots),
  });
  const ownerActions: MenuAction[] = [
    {
      label: copying.pending ? '正在复制…' : '复制配置并新建',
      Icon: Copy,
      disabled: copying.pending,
      run: () => void copying.run(true, () => copyAgent(id)),
    },
    {
      label: enabled ? '暂停工作' : '恢复工作',
      Icon: enabled ? CirclePause : CirclePlay,
      run: openDialog,
    },
    { label: '删除', Icon: Trash2, isDanger: true, run: () => setDeleting(true) },
  ];
  const editLabel = isOwner ? { label: '编辑', Icon: Pencil } : { label: '查看配置', Icon: Eye };
  const agentActions: MenuAction[] = [
    ...(showEdit ? [{ ...editLabel, run: () => onEdit(id) }] : []),
    ...(isOwner ? ownerActions : []),
  ];
  const actions: MenuAction[] = [
    ...extraMenuItems.map(({ icon, onPress, ...item }) => ({ ...item, picture: icon, run: onPress })),
    ...agentActions.map((action, index) => ({
      ...action,
      hasSeparator: index === 0 && extraMenuItems.length > 0,
    })),
  ];
  if (!actions.length) return null;
  return (
    <>
      <ActionMenu
        name={`${name}的操作`}
        actions={actions}
        open={open ?? ownOpen}
        onOpenChange={onOpenChange ?? setOwnOpen}
        placement="bottom-end"
        offset={4}
        width={176}
      >
        {(trigger) => (
          <GeneralPressable {...trigger} accessibilityLabel={`${name}的更多操作`} className={styles.menu}>
            <EllipsisVertical size={16} aria-hidden />
          </GeneralPressable>
        )}
      </ActionMenu>
      {dialog}
      {isDeleting ? <DeleteDialog agent={agent} onClose={() => setDeleting(false)} /> : null}
    </>
  );
}

function DeleteDialog({
  agent,
  onClose,
}: Pick<OutreachAgentCardMenuProps, 'agent'> & { onClose: () => void }) {
  const { id, name } = agent;
  const deleteAgent = useOutreachContext((state) => state.deleteAgent);
  const nameSuffix = useOutreachContext(({ agents }) => duplicateNameSuffix(agent, agents));
  return (
    <ConfirmDialog
      title="删除触达助手"
      description={`确定删除「${name.trim() || '未命名助手'}」${nameSuffix}吗？删除后相关触达计划与待审批任务将一并清理，无法恢复。`}
      confirmText="确认删除"
      busyText="删除中..."
      isDanger
      // The store shows the result.
      onConfirm={() => deleteAgent(id).finally(onClose)}
      onClose={onClose}
    />
  );
}
