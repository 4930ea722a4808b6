/*
 * Draws the open list of the multiple select: a header with search and buttons, the option rows,
 * and an optional footer for custom entries. It holds no state; texts, selection and active row
 * come in as props, and each action goes back through a callback. The focus can stay in the search
 * input while the active row is announced through its id, and Enter there toggles that row.
 * Selecting all concerns the matching options only, while clearing concerns the entire selection.
 */
import type { RefObject } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { GeneralDropdownPanel, type useDropdownKeyboard } from '../dropdown';
import { GeneralInput } from '../input';
import { pasteCells } from '../input/paste-as';
import { GeneralPressable } from '../pressable';
import { formatCustomInputPlaceholder } from './custom-input-placeholder';
import { includesAll } from './multi-selection';
import { OptionRows } from './OptionRows';
import styles from './select.module.css';
import type { SelectOption } from './select-option';

interface MultiSelectPanelProps {
  /**
   * Must be set up for the same filtered options, as its active index is used as an index into
   * them.
   */
  keyboard: ReturnType<typeof useDropdownKeyboard>;
  /**
   * The same ref that the keyboard hook gets; it is attached to the list and also read by the
   * rows.
   */
  listRef: RefObject<HTMLDivElement | null>;
  /** The options that match the search. */
  options: readonly SelectOption[];
  /**
   * The whole selection, including custom entries and options that the search hides.
   */
  value: readonly string[];
  search: string;
  onSearch: (text: string) => void;
  /**
   * Takes an index into `options`, thus into the filtered list. It may be called with an index
   * that has no row, when Enter is pressed without a match.
   */
  onToggle: (index: number) => void;
  onToggleAll: () => void;
  onClear: () => void;
  /**
   * Has to save an unfinished custom entry itself, as the button does not take the focus from the
   * input.
   */
  onClose: () => void;
  /** Props of the input for custom entries; undefined if they are not allowed. */
  customEntry:
    | {
        draft: string;
        placeholder: string;
        onDraft: (text: string) => void;
        /**
         * Called on Enter, on blur and for each pasted cell, so it must accept blank and repeated
         * texts.
         */
        onCommit: (text: string) => void;
      }
    | undefined;
}

/**
 * Common look of both inputs. It is spread first, so the footer can override the background. Enter
 * keeps the focus, which allows several entries or toggles in a row.
 */
const FIELD = {
  backgroundColor: 'transparent',
  borderRadius: 6,
  fontSize: 14,
  lineHeight: 20,
  paddingHorizontal: 10,
  paddingVertical: 7,
  blurOnSubmit: false,
} as const;

/**
 * `text` is the short visible caption, `label` the fuller accessible name. The button is not
 * focusable, so a press leaves the focus in the input.
 */
function HeaderButton({ text, label, onPress }: { text: string; label: string; onPress: () => void }) {
  return (
    <GeneralPressable
      className={styles['headerButton']}
      focusable={false}
      accessibilityLabel={label}
      onPress={onPress}
    >
      {text}
    </GeneralPressable>
  );
}

export function MultiSelectPanel({
  keyboard,
  listRef,
  options,
  value,
  search,
  onSearch,
  onToggle,
  onToggleAll,
  onClear,
  onClose,
  customEntry,
}: MultiSelectPanelProps) {
  // A set, so that checking a row does not scan the whole selection.
  const selected = new Set(value);
  // Compares with the matching options only. If Grape is selected and the search lists Apple and
  // Grape, the button offers to select all; once both are selected, it offers to deselect them.
  const areAllSelected = includesAll(
    value,
    options.map((option) => option.value),
  );
  return (
    <GeneralDropdownPanel
      ariaLabel="选项列表"
      multiple
      listRef={listRef}
      id={keyboard.listId}
      header={
        <div className={styles['header']}>
          <GeneralInput
            {...FIELD}
            focusBorder={false}
            // Typing must start a search immediately, also with an input method.
            // oxlint-disable-next-line jsx-a11y/no-autofocus
            autoFocus={!isTouchOnly()}
            value={search}
            onChangeText={onSearch}
            placeholder="搜索选项"
            accessibilityLabel="搜索选项"
            onSubmitEditing={() => onToggle(keyboard.activeIndex)}
            webDomProps={{
              autoCorrect: 'off',
              spellCheck: false,
              'aria-controls': keyboard.listId,
              'aria-activedescendant': keyboard.activeOptionId,
            }}
          />
          {options.length > 0 ? (
            <HeaderButton
              text={areAllSelected ? '取消全选' : '全选'}
              label={areAllSelected ? '取消全选当前列表' : '全选当前列表'}
              onPress={onToggleAll}
            />
          ) : null}
          {value.length > 0 ? <HeaderButton text="清空" label="清空已选项" onPress={onClear} /> : null}
          <HeaderButton text="关闭" label="关闭选项列表" onPress={onClose} />
        </div>
      }
      footer={
        customEntry ? (
          <div
            className={styles['footer']}
            onPaste={pasteCells((cells) => cells.forEach(customEntry.onCommit))}
          >
            <GeneralInput
              {...FIELD}
              backgroundColor="bg_2"
              borderColor="var(--c-border-1)"
              value={customEntry.draft}
              onChangeText={customEntry.onDraft}
              placeholder={formatCustomInputPlaceholder(customEntry.placeholder)}
              accessibilityLabel={formatCustomInputPlaceholder(customEntry.placeholder)}
              onSubmitEditing={({ nativeEvent }) => customEntry.onCommit(nativeEvent.text)}
              onBlur={({ currentTarget }) => customEntry.onCommit(currentTarget.value)}
            />
          </div>
        ) : null
      }
    >
      <OptionRows
        options={options}
        keyboard={keyboard}
        listRef={listRef}
        multiple
        isSelected={(option) => selected.has(option.value)}
        onPress={onToggle}
        emptyLabel={search.trim() ? '无匹配选项' : undefined}
      />
    </GeneralDropdownPanel>
  );
}
