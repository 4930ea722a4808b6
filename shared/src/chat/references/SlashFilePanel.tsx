import { ArrowRight, Database, FileText, MessageSquare } from 'lucide-react';
import { useRef } from 'react';
import { GeneralDropdownItem, GeneralDropdownPanel } from '@/design/controls/dropdown';
import { GeneralSearchInput } from '@/design/controls/field';
import { GeneralPressable } from '@/design/controls/pressable';
import type { ReferenceGroup, SlashEntry, SlashSection } from './slash-entries';
import styles from './slash-panel.module.css';
import { usePickerKeyboard } from './use-picker-keyboard';

const ICONS = { report: FileText, kb: Database, attachment: MessageSquare } satisfies Record<
  ReferenceGroup,
  unknown
>;

interface Props {
  open: boolean;
  query: string;
  onQueryChange: (query: string) => void;
  sections: readonly SlashSection[];
  /** The rows of all sections in order. */
  entries: readonly SlashEntry[];
  loading: boolean;
  hasFailed: boolean;
  onRetry: () => void;
  referencedCount: number;
  maxReferences: number;
  maxHeight: number;
  onPick: (entry: SlashEntry) => void;
  onClose: () => void;
  onOpenFilePage: () => void;
}

/** File picker with search, usable by keyboard alone. */
export function SlashFilePanel(props: Props) {
  const { query, sections, entries, loading, hasFailed, referencedCount, onPick } = props;
  const { maxReferences, onOpenFilePage, onQueryChange } = props;
  const list = useRef<HTMLDivElement>(null);
  const referencedRows = sections[0]?.key === 'referenced' ? sections[0].entries.length : 0;
  const { activeIndex, getOptionId, listId, activeOptionId, registerItemLayout, pressEnter } =
    usePickerKeyboard({ ...props, referencedRows, list });
  const isFull = referencedCount >= maxReferences;
  const isEmpty = !sections.length;
  return (
    <GeneralDropdownPanel
      ariaLabel="文件选择浮层"
      multiple
      maxHeight={props.maxHeight}
      listRef={list}
      id={listId}
      header={
        <GeneralSearchInput
          value={query}
          onChangeText={onQueryChange}
          placeholder="搜索文件（名称 / 目录 / 来源对话）"
          accessibilityLabel="搜索要引用的文件"
          // The user has just opened the panel to search.
          // oxlint-disable-next-line jsx-a11y/no-autofocus
          autoFocus
          blurOnSubmit={false}
          onSubmitEditing={() => pressEnter(activeIndex)}
          loading={loading}
          webDomProps={{ 'aria-controls': listId, 'aria-activedescendant': activeOptionId }}
        />
      }
      footer={
        <div className={styles.footer}>
          <kbd>↑↓</kbd>选择
          <kbd>↵</kbd>
          {isFull ? '已达上限' : '引用 / 取消'}
          <kbd>Esc</kbd>关闭
          <span className={styles.count} data-full={isFull || undefined}>
            {referencedCount}/{maxReferences}
            {isFull ? ' 已达上限' : ''}
          </span>
        </div>
      }
    >
      {isEmpty && loading
        ? [0, 1, 2].map((line) => <div key={line} className={styles.coming} aria-hidden />)
        : null}
      {(isEmpty || hasFailed) && !loading ? (
        <div className={styles.empty}>
          <p>{hasFailed ? '加载文件失败' : query.trim() ? '没有找到匹配的文件' : '还没有可引用的文件'}</p>
          {hasFailed ? (
            <GeneralPressable className={styles.link} onPress={props.onRetry}>
              重试
            </GeneralPressable>
          ) : (
            <GeneralPressable className={styles.link} onPress={onOpenFilePage}>
              到文件页搜索
              <ArrowRight size={14} aria-hidden />
            </GeneralPressable>
          )}
        </div>
      ) : null}
      {sections.map((section) => (
        <div key={section.key} role="group" aria-label={section.label}>
          <div className={styles.section}>
            {section.label}
            {'  '}
            {section.entries.length}
          </div>
          {section.entries.map((entry) => {
            const row = entries.indexOf(entry);
            const Icon = ICONS[entry.group];
            return (
              <GeneralDropdownItem
                key={entry.uid}
                id={getOptionId(row)}
                label={entry.label}
                description={entry.meta}
                leading={
                  <span className={styles.icon} data-group={entry.group}>
                    <Icon size={16} strokeWidth={1.8} aria-hidden />
                  </span>
                }
                multiple
                selected={section.key === 'referenced'}
                active={row === activeIndex}
                onLayout={registerItemLayout(row)}
                onPress={() => onPick(entry)}
              />
            );
          })}
        </div>
      ))}
    </GeneralDropdownPanel>
  );
}
