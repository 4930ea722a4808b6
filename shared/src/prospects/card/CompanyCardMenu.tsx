import {
  Download,
  EllipsisVertical,
  FolderMinus,
  FolderPlus,
  Quote,
  TagsIcon,
  Trash2,
  Undo2,
  UsersRound,
} from 'lucide-react';
import { ActionMenu, type MenuAction } from '@/design/controls/menu';
import { GeneralPressable } from '@/design/controls/pressable';
import styles from './card.module.css';
import type { CompanyBasicCardProps } from './props';

interface CompanyCardMenuProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  showOwnerActions: boolean;
  /** Shows the actions for groups and pools. */
  showOutreachMembershipActions?: boolean;
  inSeaGroup: boolean;
  inOutreachPool: boolean;
  /** Why the company cannot join a pool. */
  outreachBlockReason: string | undefined;
  lifecycleAction: CompanyBasicCardProps['lifecycleAction'];
  /** The first action; left out if `run` is missing. */
  primaryAction: { label: string; run: (() => void) | undefined };
  /** Without it, the menu has no such action. */
  onPressQuote: (() => void) | undefined;
  onPressExport: (() => unknown) | undefined;
  onPressTag: () => void;
  onPressAddToSea: () => void;
  onPressExitSea: () => unknown;
  onPressAddToOutreach: () => void;
}

function membershipActions(props: CompanyCardMenuProps): MenuAction[] {
  const { inSeaGroup, inOutreachPool, outreachBlockReason } = props;
  return [
    inSeaGroup
      ? { label: '退出公海', Icon: FolderMinus, run: () => void props.onPressExitSea() }
      : { label: '添加到公海', Icon: FolderPlus, run: props.onPressAddToSea },
    {
      label:
        !inOutreachPool && outreachBlockReason ? `添加到触达池（${outreachBlockReason}）` : '添加到触达池',
      Icon: UsersRound,
      disabled: inOutreachPool || outreachBlockReason !== undefined,
      run: props.onPressAddToOutreach,
    },
  ];
}

function ownerActions(props: CompanyCardMenuProps): MenuAction[] {
  const { primaryAction, onPressQuote, onPressExport, showOutreachMembershipActions = true } = props;
  const { label, run } = primaryAction;
  const actions: (MenuAction | false | undefined)[] = [
    run && { label, run, isMain: true },
    onPressQuote && { label: '追问', Icon: Quote, run: onPressQuote },
    { label: '添加标签', Icon: TagsIcon, run: props.onPressTag },
    onPressExport && { label: '导出', Icon: Download, run: () => void onPressExport() },
    ...(showOutreachMembershipActions ? membershipActions(props) : []),
  ];
  return actions.filter((action) => !!action);
}

const lifecycleEntry = ({
  kind,
  onPress,
}: NonNullable<CompanyCardMenuProps['lifecycleAction']>): MenuAction => ({
  ...(kind === 'restore'
    ? { label: '恢复', Icon: Undo2 }
    : { label: '移进回收站', Icon: Trash2, isDanger: true }),
  run: onPress,
});

/** The menu "更多操作" of a company; hidden if it has no entries. */
export function CompanyCardMenu(props: CompanyCardMenuProps) {
  const { showOwnerActions, lifecycleAction } = props;
  const actions = [
    ...(showOwnerActions ? ownerActions(props) : []),
    ...(lifecycleAction ? [lifecycleEntry(lifecycleAction)] : []),
  ];
  if (!actions.length) return null;
  return (
    <ActionMenu
      name="更多操作"
      actions={actions}
      open={props.open}
      onOpenChange={props.onOpenChange}
      placement="bottom-end"
      offset={4}
      width={actions.some(({ disabled, label }) => disabled && label.length > 8) ? 290 : 168}
    >
      {(trigger) => (
        <GeneralPressable {...trigger} accessibilityLabel="更多操作" className={styles.menu}>
          <EllipsisVertical size={16} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
