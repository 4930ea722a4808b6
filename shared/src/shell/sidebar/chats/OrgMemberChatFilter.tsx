import { ChevronDown, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralPopover } from '@/design/controls/popover';
import { GeneralPressable } from '@/design/controls/pressable';
import { useOptionList } from '@/design/controls/select';
import { useOnReturn } from '@/platform/use-on-return';
import { getMemberDisplayName, getMemberInitial, getUniqueMemberName } from '@/team/member-name';
import { useOrgContext } from '@/team/store';
import type { OrganizationUser } from '@/team/types';
import styles from './member-filter.module.css';

const POPOVER_MAX_HEIGHT = 460;
const MIN_HEIGHT = 200;
/** The space between the list and the field or the window's edge, plus the list's border. */
const LIST_SPACING = 28;

/** Limits the list's height in low windows, where it would cover its field. */
function maxHeightBelow(field: HTMLElement | null): number {
  const room = window.innerHeight - (field?.getBoundingClientRect().bottom ?? 0) - LIST_SPACING;
  return Math.min(POPOVER_MAX_HEIGHT, Math.max(MIN_HEIGHT, room));
}

interface OrgMemberChatFilterProps {
  members: readonly OrganizationUser[];
  selectedUserId: string | null;
  /** Null selects the user's own data. */
  onSelectUserId: (userId: string | null) => void;
  getAvatarBackgroundColor: (text: string) => string;
  placeholder: string;
}

/** Chooses the member of the organisation whose data is shown. */
export function OrgMemberChatFilter({
  members,
  selectedUserId,
  onSelectUserId,
  getAvatarBackgroundColor,
  placeholder,
}: OrgMemberChatFilterProps) {
  const [open, setOpen] = useState(false);
  const [maxHeight, setMaxHeight] = useState(POPOVER_MAX_HEIGHT);
  const field = useRef<HTMLDivElement>(null);
  const change = (opens: boolean) => {
    if (opens) setMaxHeight(maxHeightBelow(field.current));
    setOpen(opens);
  };
  // Members may have joined or left since the last load.
  const refreshMembers = useOrgContext((state) => state.refreshMembers);
  const isLoaded = useOrgContext((state) => state.membersOf !== null);
  const hasFailed = useOrgContext((state) => state.membersFailed);
  useEffect(() => {
    if (open) void refreshMembers();
  }, [open, refreshMembers]);
  useOnReturn(refreshMembers);
  const chosen = members.find((member) => member.user_id === selectedUserId);
  const letter = (member: OrganizationUser, size: 20 | 36) => (
    <span
      className={styles.letter}
      data-size={size}
      style={{ backgroundColor: getAvatarBackgroundColor(getMemberDisplayName(member)) }}
      aria-hidden
    >
      {getMemberInitial(member)}
    </span>
  );
  const { trigger, content } = useOptionList({
    name: placeholder,
    options: members.map((member) => ({
      value: member.user_id,
      label: getUniqueMemberName(member, members),
      leading: letter(member, 36),
    })),
    chosen: chosen ? [chosen.user_id] : [],
    onChoose: onSelectUserId,
    open,
    onOpenChange: change,
    maxHeight,
    notice: members.length ? null : hasFailed && !isLoaded ? (
      <LoadFailure text="团队成员加载失败" onRetry={() => refreshMembers()} />
    ) : (
      <p className={styles.empty}>{isLoaded ? '暂无其他成员' : '加载中...'}</p>
    ),
  });
  return (
    <div ref={field} className={styles.filter}>
      <GeneralPopover
        visible={open}
        onOpenChange={setOpen}
        placement="bottom-start"
        offset={4}
        contentStyle={{ width: 280 }}
        triggerStyle={{ flex: 1, minWidth: 0 }}
        content={content}
      >
        <GeneralPressable
          className={styles.field}
          focusRing="inset"
          accessibilityRole="combobox"
          accessibilityLabel={
            chosen ? `${placeholder}：${getUniqueMemberName(chosen, members)}` : placeholder
          }
          {...trigger}
        >
          {chosen ? letter(chosen, 20) : null}
          <span className={chosen ? styles.name : styles.hint}>
            {chosen ? getUniqueMemberName(chosen, members) : placeholder}
          </span>
          {chosen ? null : <ChevronDown size={16} aria-hidden />}
        </GeneralPressable>
      </GeneralPopover>
      {chosen ? (
        <GeneralPressable
          className={styles.exit}
          onPress={() => {
            onSelectUserId(null);
            setOpen(false);
          }}
        >
          <span>
            <X size={10} strokeWidth={3} aria-hidden />
          </span>
          退出
        </GeneralPressable>
      ) : null}
    </div>
  );
}
