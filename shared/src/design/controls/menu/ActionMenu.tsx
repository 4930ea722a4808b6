import type { LucideIcon } from 'lucide-react';
import { useRef, type ComponentProps, type CSSProperties, type ReactNode } from 'react';
import { GeneralDropdownItem, GeneralDropdownPanel, useDropdownKeyboard } from '../dropdown';
import { GeneralPopover, type PopoverPlacement } from '../popover';
import type { PressableProps } from '../pressable';
import { classes } from '../style';
import styles from './menu.module.css';

export interface MenuAction {
  /** Required if labels are not unique. */
  key?: string;
  label: string;
  /** A second line below the label. */
  description?: string;
  Icon?: LucideIcon;
  /** Replaces `Icon`. */
  picture?: ReactNode;
  /** Shown at the end of the row; may contain a button. */
  note?: ReactNode;
  isDanger?: boolean;
  /** Shows the most common action in the brand colour. */
  isMain?: boolean;
  /** A press does nothing and leaves the menu open; the label should give the reason. */
  disabled?: boolean;
  /** Shows a separator above the action. */
  hasSeparator?: boolean;
  /** Shows a red dot for unread content. */
  hasNews?: boolean;
  run: () => void;
}

type MenuTrigger = Pick<PressableProps, 'onPress' | 'webDomProps'>;
/** Converts the props of a menu's trigger for a `<button>`. */
export const buttonTrigger = ({ onPress, webDomProps }: MenuTrigger): ComponentProps<'button'> => ({
  ...(webDomProps as ComponentProps<'button'>),
  onClick: onPress as () => void,
});

interface ActionMenuProps {
  name: string;
  actions: readonly MenuAction[];
  header?: ReactNode;
  /** Larger icons and bold labels, for short menus. */
  isStrong?: boolean;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  placement: PopoverPlacement;
  /** Distance between button and menu, in px. */
  offset?: number;
  width: number;
  maxHeight?: number;
  triggerStyle?: CSSProperties;
  /** Renders the button that opens the menu, with the given props. */
  children: (trigger: MenuTrigger) => ReactNode;
}

/** A menu of actions. It closes before it runs one, so that a dialog opened by the action can take the focus. */
export function ActionMenu({
  name,
  actions,
  header,
  isStrong = false,
  open,
  onOpenChange,
  placement,
  offset,
  width,
  maxHeight = 480,
  triggerStyle,
  children,
}: ActionMenuProps) {
  const list = useRef<HTMLDivElement>(null);
  const commit = (index: number) => {
    if (actions[index]?.disabled) return;
    onOpenChange(false);
    actions[index]?.run();
  };
  const keyboard = useDropdownKeyboard({
    open,
    optionCount: actions.length,
    onOpenChange,
    onCommit: commit,
    takesFocus: true,
    listRef: list,
  });
  const hasIcons = actions.some(({ Icon }) => Icon);
  const content = (
    <GeneralDropdownPanel
      role="menu"
      ariaLabel={name}
      listRef={list}
      id={keyboard.listId}
      activeId={keyboard.activeOptionId}
      header={header}
      maxHeight={maxHeight}
    >
      {actions.map(
        (
          {
            key,
            label,
            description,
            Icon,
            picture,
            note,
            isDanger,
            isMain,
            hasSeparator = false,
            disabled = false,
            hasNews,
          },
          index,
        ) => (
          <GeneralDropdownItem
            key={key ?? label}
            id={keyboard.getOptionId(index)}
            active={index === keyboard.activeIndex}
            onLayout={keyboard.registerItemLayout(index)}
            leading={
              Icon ? (
                <Icon
                  size={isStrong ? 20 : 18}
                  className={isDanger ? styles['danger'] : styles['icon']}
                  aria-hidden
                />
              ) : (
                (picture ?? (hasIcons && <i className={styles['noIcon']} />))
              )
            }
            description={description}
            note={note}
            disabled={disabled}
            hasSeparator={hasSeparator}
            label={
              <span
                className={classes(
                  isStrong && styles['strong'],
                  isDanger && styles['danger'],
                  isMain && styles['main'],
                  hasNews && styles['news'],
                )}
              >
                {label}
              </span>
            }
            onPress={() => commit(index)}
          />
        ),
      )}
    </GeneralDropdownPanel>
  );
  return (
    <GeneralPopover
      visible={open}
      onOpenChange={onOpenChange}
      placement={placement}
      {...(offset === undefined ? {} : { offset })}
      contentStyle={{ width }}
      {...(triggerStyle ? { triggerStyle } : {})}
      content={content}
    >
      {children({
        onPress: keyboard.handleTriggerPress,
        webDomProps: {
          'aria-haspopup': 'menu',
          'aria-expanded': open,
          onKeyDown: keyboard.handleTriggerKeyDown,
        },
      })}
    </GeneralPopover>
  );
}
