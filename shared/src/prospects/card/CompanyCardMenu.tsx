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
import { classes } from '@/design/controls/style';
import styles from './menu.module.css';
import type { CompanyBasicCardProps } from './props';

interface CompanyCardMenuProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  showOwnerActions?: boolean;
  inSeaGroup?: boolean;
  inOutreachPool?: boolean;
  showOutreachMembershipActions?: boolean;
  /** Why the company cannot join a pool. */
  outreachBlockReason?: string | undefined;
  lifecycleAction?: CompanyBasicCardProps['lifecycleAction'];
  onPressQuote?: (() => void) | undefined;
  onPressExport?: (() => unknown) | undefined;
  onPressTag?: () => void;
  onPressAddToSea?: () => void;
  onPressAddToOutreach?: () => void;
  onPressExitSea?: () => unknown;
  /** The first entry; left out if `run` is missing. */
  primaryAction?: { label: string; run: (() => void) | undefined };
  compactTrigger?: boolean;
}

const poolEntry = ({ inOutreachPool, outreachBlockReason }: CompanyCardMenuProps): string =>
  !inOutreachPool && outreachBlockReason ? `添加到触达池（${outreachBlockReason}）` : '添加到触达池';

function entriesOf(props: CompanyCardMenuProps): MenuAction[] {
  const { showOwnerActions, showOutreachMembershipActions: showsGroups = true, lifecycleAction } = props;
  const { label = '', run } = props.primaryAction ?? {};
  const owner: (MenuAction | false | undefined)[] = [
    run && { label, run, isMain: true },
    props.onPressQuote && { label: '追问', Icon: Quote, run: props.onPressQuote },
    { label: '添加标签', Icon: TagsIcon, run: () => props.onPressTag?.() },
    props.onPressExport && { label: '导出', Icon: Download, run: () => void props.onPressExport?.() },
    showsGroups &&
      (props.inSeaGroup
        ? { label: '退出公海', Icon: FolderMinus, run: () => void props.onPressExitSea?.() }
        : { label: '添加到公海', Icon: FolderPlus, run: () => props.onPressAddToSea?.() }),
    showsGroups && {
      label: poolEntry(props),
      Icon: UsersRound,
      disabled: props.inOutreachPool === true || !!props.outreachBlockReason,
      run: () => props.onPressAddToOutreach?.(),
    },
  ];
  const last: MenuAction | undefined = lifecycleAction && {
    ...(lifecycleAction.kind === 'restore'
      ? { label: '恢复', Icon: Undo2 }
      : { label: '移进回收站', Icon: Trash2, isDanger: true }),
    run: lifecycleAction.onPress,
  };
  return [...(showOwnerActions ? owner : []), last].filter((entry) => !!entry);
}

/** The menu "更多操作" of a company; hidden if it has no entries. */
export function CompanyCardMenu(props: CompanyCardMenuProps) {
  if (!props.showOwnerActions && !props.lifecycleAction) return null;
  const actions = entriesOf(props);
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
        <GeneralPressable
          {...trigger}
          accessibilityLabel="更多操作"
          className={classes(styles.menu, props.compactTrigger && styles.compact)}
        >
          <EllipsisVertical size={props.compactTrigger ? 16 : 20} aria-hidden />
        </GeneralPressable>
      )}
    </ActionMenu>
  );
}
