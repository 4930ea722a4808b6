import {
  CirclePause,
  EllipsisVertical,
  FileText,
  MessageSquareText,
  RotateCw,
  Trash2,
  UserSearch,
  type LucideIcon,
} from 'lucide-react';
import { ActionMenu } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import { ACTION_LABELS, type RecordAction } from './actions';
import styles from './records.module.css';

const ICONS: Partial<Record<RecordAction, LucideIcon>> = {
  report: FileText,
  retry: RotateCw,
  cancel: CirclePause,
  cancel_task: CirclePause,
  prospect: UserSearch,
  chat: MessageSquareText,
  delete: Trash2,
};

interface CompanyRecordMenuProps {
  actions: readonly RecordAction[];
  disabled: boolean;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onAction: (action: RecordAction) => unknown;
}

export function CompanyRecordMenu(props: CompanyRecordMenuProps) {
  const { actions, disabled, open, onOpenChange, onAction } = props;
  if (!actions.length) return null;
  return (
    <ActionMenu
      name="更多操作"
      open={open && !disabled}
      onOpenChange={onOpenChange}
      placement="bottom-end"
      offset={4}
      width={156}
      actions={actions.map((action) => ({
        label: ACTION_LABELS[action],
        ...(ICONS[action] && { Icon: ICONS[action] }),
        isDanger: action === 'delete',
        run: () => onAction(action),
      }))}
    >
      {(trigger) => (
        <GeneralPressable
          {...trigger}
          accessibilityLabel="更多操作"
          disabled={disabled}
          disabledOpecity={0.5}
          className={styles.more}
        >
          <EllipsisVertical size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
