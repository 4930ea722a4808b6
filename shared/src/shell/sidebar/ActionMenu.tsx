/*
 * Draws a popover menu whose trigger comes from the caller. The caller owns the open state; the
 * keyboard hook and the popover both ask for changes through onOpenChange. Focus can stay on the
 * trigger while arrow keys move the active item, because the trigger names that item by its id. A
 * click and a keyboard choice end in the same commit.
 */
import type { LucideIcon } from 'lucide-react';
import { useRef, type CSSProperties, type ReactNode } from 'react';
import { GeneralDropdownItem, GeneralDropdownPanel, useDropdownKeyboard } from '@/design/controls/dropdown';
import { GeneralPopover, type PopoverPlacement } from '@/design/controls/popover';
import type { PressableProps } from '@/design/controls/pressable';
import styles from './sidebar.module.css';

/**
 * One command of the menu. Its label is also the React key, so two actions in one menu must not
 * share a label.
 */
export interface MenuAction {
  label: string;
  Icon: LucideIcon;
  isDanger?: boolean;
  /** A red dot: there is something new behind it. */
  hasNews?: boolean;
  run: () => void;
}

/**
 * Open is controlled from outside: unless the parent applies what onOpenChange reports, the menu
 * neither opens nor closes.
 */
interface ActionMenuProps {
  name: string;
  actions: readonly MenuAction[];
  header?: ReactNode;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  placement: PopoverPlacement;
  width: number;
  triggerStyle?: CSSProperties;
  /** Draws the button that opens the menu; it takes what it is given. */
  children: (trigger: Pick<PressableProps, 'onPress' | 'webDomProps'>) => ReactNode;
}

/** A menu of commands, by mouse and keyboard. It closes before it acts, so that a dialog finds the focus free. */
export function ActionMenu({
  name,
  actions,
  header,
  open,
  onOpenChange,
  placement,
  width,
  triggerStyle,
  children,
}: ActionMenuProps) {
  // Shared by the panel, which attaches it to the list, and the keyboard hook, which works on that
  // element.
  const list = useRef<HTMLDivElement>(null);
  const commit = (index: number) => {
    onOpenChange(false);
    // An index without an action only closes the menu.
    actions[index]?.run();
  };
  // Knows the options by index alone, so the count, the item ids and commit must all follow the
  // order of actions. With three actions the valid indexes are 0 to 2.
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: actions.length,
    onOpenChange,
    onCommit: commit,
    listRef: list,
  });
  const content = (
    <GeneralDropdownPanel
      role="menu"
      ariaLabel={name}
      listRef={list}
      id={keyboard.listId}
      header={header}
      maxHeight={480}
    >
      {actions.map(({ label, Icon, isDanger, hasNews }, index) => (
        <GeneralDropdownItem
          key={label}
          id={keyboard.getOptionId(index)}
          active={index === keyboard.activeIndex}
          onLayout={keyboard.registerItemLayout(index)}
          leading={<Icon size={18} className={isDanger ? styles.danger : styles.actionIcon} aria-hidden />}
          label={
            <span className={isDanger ? styles.danger : undefined} data-news={hasNews || undefined}>
              {label}
            </span>
          }
          onPress={() => commit(index)}
        />
      ))}
    </GeneralDropdownPanel>
  );
  // The style is passed on only if there is one, so the popover never receives an explicit
  // undefined.
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement={placement}
      contentStyle={{ width }}
      {...(triggerStyle ? { triggerStyle } : {})}
      content={content}
    >
      {children({
        onPress: keyboard.handleTriggerPress,
        webDomProps: {
          'aria-haspopup': 'menu',
          'aria-expanded': open,
          'aria-activedescendant': keyboard.activeOptionId,
          onKeyDown: keyboard.handleTriggerKeyDown,
        },
      })}
    </GeneralPopover>
  );
}
