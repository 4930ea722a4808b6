import type { RefObject } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { GeneralDropdownPanel, type useDropdownKeyboard } from '../dropdown';
import { GeneralInput } from '../input';
import { pasteCells } from '../input/paste-as';
import { GeneralPressable } from '../pressable';
import { formatCustomInputPlaceholder } from './custom-input-placeholder';
import { areAllChosen } from './multi-selection';
import { OptionRows } from './OptionRows';
import styles from './select.module.css';
import type { SelectOption } from './select-option';

interface MultiSelectPanelProps {
  keyboard: ReturnType<typeof useDropdownKeyboard>;
  listRef: RefObject<HTMLDivElement | null>;
  /** What the search leaves. */
  options: readonly SelectOption[];
  value: readonly string[];
  search: string;
  onSearch: (text: string) => void;
  onToggle: (index: number) => void;
  onToggleAll: () => void;
  onClear: () => void;
  onClose: () => void;
  free:
    | {
        draft: string;
        placeholder: string;
        onDraft: (text: string) => void;
        onCommit: (text: string) => void;
      }
    | undefined;
}

const FIELD = {
  backgroundColor: 'transparent',
  borderRadius: 6,
  fontSize: 14,
  lineHeight: 20,
  paddingHorizontal: 10,
  paddingVertical: 7,
  blurOnSubmit: false,
} as const;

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
  free,
}: MultiSelectPanelProps) {
  const chosen = new Set(value);
  const all = areAllChosen(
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
            // The list was opened to find something in it: typing, pinyin too, must land here at once.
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
              text={all ? '取消全选' : '全选'}
              label={all ? '取消全选当前列表' : '全选当前列表'}
              onPress={onToggleAll}
            />
          ) : null}
          {value.length > 0 ? <HeaderButton text="清空" label="清空已选项" onPress={onClear} /> : null}
          <HeaderButton text="关闭" label="关闭选项列表" onPress={onClose} />
        </div>
      }
      footer={
        free ? (
          <div className={styles['footer']} onPaste={pasteCells((cells) => cells.forEach(free.onCommit))}>
            <GeneralInput
              {...FIELD}
              backgroundColor="bg_2"
              borderColor="var(--c-border-1)"
              value={free.draft}
              onChangeText={free.onDraft}
              placeholder={formatCustomInputPlaceholder(free.placeholder)}
              accessibilityLabel={formatCustomInputPlaceholder(free.placeholder)}
              onSubmitEditing={({ nativeEvent }) => free.onCommit(nativeEvent.text)}
              onBlur={({ currentTarget }) => free.onCommit(currentTarget.value)}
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
        isSelected={(option) => chosen.has(option.value)}
        onPress={onToggle}
        emptyLabel={search.trim() ? '无匹配选项' : undefined}
      />
    </GeneralDropdownPanel>
  );
}
