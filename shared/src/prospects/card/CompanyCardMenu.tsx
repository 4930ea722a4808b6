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
import type { CardActions } from './use-card-actions';

function ownerActions(card: CardActions): MenuAction[] {
  const { primary, followUp, exportCompany, isInSeaGroup, isInPool } = card;
  const { poolBlockReason } = card.values;
  const actions: (MenuAction | false | undefined)[] = [
    primary.run && { label: primary.label, run: primary.run, isMain: true },
    followUp && { label: '追问', Icon: Quote, run: followUp },
    { label: '添加标签', Icon: TagsIcon, run: card.openTags },
    exportCompany && { label: '导出', Icon: Download, run: () => void exportCompany() },
    isInSeaGroup
      ? { label: '退出公海', Icon: FolderMinus, run: () => void card.leaveSeaGroup() }
      : { label: '添加到公海', Icon: FolderPlus, run: () => card.openGroup('sea') },
    {
      label: !isInPool && poolBlockReason ? `添加到触达池（${poolBlockReason}）` : '添加到触达池',
      Icon: UsersRound,
      disabled: isInPool || poolBlockReason !== undefined,
      run: card.joinPool,
    },
  ];
  return actions.filter((action) => !!action);
}

const lifecycleEntry = ({ kind, onPress }: NonNullable<CardActions['lifecycle']>): MenuAction => ({
  ...(kind === 'restore'
    ? { label: '恢复', Icon: Undo2 }
    : { label: '移进回收站', Icon: Trash2, isDanger: true }),
  run: onPress,
});

/** The menu "更多操作" of a company; hidden if it has no entries. */
export function CompanyCardMenu({ card }: { card: CardActions }) {
  const { hasOwnerActions, lifecycle } = card;
  const actions = [
    ...(hasOwnerActions ? ownerActions(card) : []),
    ...(lifecycle ? [lifecycleEntry(lifecycle)] : []),
  ];
  if (!actions.length) return null;
  return (
    <ActionMenu
      name="更多操作"
      actions={actions}
      open={card.isMenuOpen}
      onOpenChange={card.setIsMenuOpen}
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
