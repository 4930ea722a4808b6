import type { LucideIcon } from 'lucide-react';
import { useRef, type CSSProperties, type ReactNode } from 'react';
import { GeneralDropdownItem, GeneralDropdownPanel, useDropdownKeyboard } from '../dropdown';
import { GeneralPopover, type PopoverPlacement } from '../popover';
import type { PressableProps } from '../pressable';
import { classes } from '../style';
import styles from './menu.module.css';

export interface MenuAction {
  /** Needed where two actions may have the same label. */
  key?: string;
  label: string;
  /** What it does, in a second line. */
  description?: string;
  /** A line icon, or a picture of one's own. */
  Icon?: LucideIcon;
  picture?: ReactNode;
  /** At the end of the row; a button in it has its own press. */
  note?: ReactNode;
  isDanger?: boolean;
  /** The one that most will want: in the colour of the brand. */
  isMain?: boolean;
  /** Shown, and says by its label why it cannot be had; the menu stays open. */
  disabled?: boolean;
  /** Begins another kind of command, below a line. */
  isApart?: boolean;
  /** A red dot: there is something new behind it. */
  hasNews?: boolean;
  run: () => void;
}

export interface ActionMenuProps {
  name: string;
  actions: readonly MenuAction[];
  header?: ReactNode;
  /** Larger icons and bold labels, for the few commands of a row in a list. */
  isStrong?: boolean;
  open: boolean;
  onOpenChange: (open: boolean) => void;
  placement: PopoverPlacement;
  /** Between the button and the menu, in px. */
  offset?: number;
  width: number;
  maxHeight?: number;
  triggerStyle?: CSSProperties;
  /** Draws the button that opens the menu; it takes what it is given. */
  children: (trigger: Pick<PressableProps, 'onPress' | 'webDomProps'>) => ReactNode;
}

/** A menu of commands, by mouse and keyboard. It closes before it acts, so that a dialog finds the focus free. */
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
            isApart = false,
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
            apart={isApart}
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
