import {
  ArrowDownWideNarrow,
  ChevronDown,
  ChevronLeft,
  Download,
  Ellipsis,
  Funnel,
  ListChecks,
  Search,
  Trash2,
  Upload,
  type LucideIcon,
} from 'lucide-react';
import { useRef, useState, type ComponentProps, type ReactNode } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { useOnLayout } from '@/design/controls/layout-event';
import { ActionMenu, buttonTrigger } from '@/design/controls/menu';
import { Tooltip } from '@/design/controls/tooltip';
import { COMPANY_LIST_SORT_OPTIONS, type CompanyListSortMode } from '../../rules/sort';
import { useCustomerContext } from '../../store/store';
import { ChoiceMenu } from './ChoiceMenu';
import type { ListLayout } from '../layout';
import styles from './toolbar.module.css';
import { foldsEntries, type ToolbarEntries } from './toolbar';

const PLACEHOLDER = '搜索公司名、域名、行业、地址、电话、关键词、联系人、国家、标签等...';

interface ListToolbarProps {
  entries: ToolbarEntries;
  layout: ListLayout;
  inChatCard: boolean;
  /** Width of the list in px. */
  width: number;
  searchQuery: string;
  onSearchQueryChange: ((text: string) => void) | undefined;
  isFilterActive: boolean;
  /** The number of companies that match the filter; only called on phones. */
  countFiltered: () => number;
  onOpenFilter: () => void;
  onSelect: () => void;
  onExport: () => void;
  onOpenImport: (() => void) | undefined;
  onOpenTrash: (() => void) | undefined;
  onCloseTrash: (() => void) | undefined;
}

/** Below this width in px the search box gets its own line. */
const NARROW_LIST = 300;

/** A toolbar button; shows only its icon if there is little room. */
function Tool({
  label,
  isIconOnly,
  ...rest
}: { label: string; isIconOnly: boolean; Icon: LucideIcon } & ComponentProps<'button'>) {
  return isIconOnly ? (
    <IconButton label={label} {...rest} />
  ) : (
    <Button tone="quiet" className={styles.tool} {...rest}>
      {label}
    </Button>
  );
}

function useWidth() {
  const box = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useOnLayout(box, ({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width)));
  return { box, width };
}

/** The toolbar: list actions, search, sorting, export and filter. */
export function ListToolbar(props: ListToolbarProps) {
  const { entries, layout, inChatCard, searchQuery, onSearchQueryChange } = props;
  const { isPhone } = layout;
  const [isSearchOpen, setIsSearchOpen] = useState(false);
  const isOneLine = !inChatCard && !isPhone;
  const search = entries.search ? (
    <GeneralSearchInput
      value={searchQuery}
      onChangeText={(text) => onSearchQueryChange?.(text)}
      placeholder={PLACEHOLDER}
      accessibilityLabel="搜索公司"
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- the box was opened to type in it
      autoFocus={isSearchOpen && !searchQuery}
      style={{ flex: 1 }}
    />
  ) : null;
  const tools = (
    <ListTools
      {...props}
      // In one line, the recycle bin is on the left, where it can be folded.
      hasTrash={entries.trash && !isOneLine}
      isSearchOpen={isSearchOpen}
      onSearchOpen={setIsSearchOpen}
    />
  );
  if (isOneLine) return <WideLine {...props} search={search} tools={tools} />;

  const showsSearch = inChatCard || isSearchOpen || searchQuery.trim() !== '';
  const close = () => {
    onSearchQueryChange?.('');
    setIsSearchOpen(false);
  };
  return (
    <>
      <div className={styles.line} data-wraps>
        <LeftTools {...props} hasTrash={false} isFolded={false} />
        <div className={styles.end}>{tools}</div>
      </div>
      {search && showsSearch ? (
        <div className={styles.line}>
          {search}
          {isPhone ? (
            <Button tone="quiet" aria-label="取消搜索" onClick={close}>
              取消
            </Button>
          ) : null}
        </div>
      ) : null}
    </>
  );
}

function WideLine({ search, tools, ...props }: ListToolbarProps & { search: ReactNode; tools: ReactNode }) {
  const { entries, width } = props;
  const left = useRef<HTMLDivElement>(null);
  const [leftWidth, setLeftWidth] = useState(0);
  const right = useWidth();
  const canFold = entries.import || entries.trash;
  const isFolded = canFold && foldsEntries(width, leftWidth, right.width);
  const isNarrow = Boolean(search) && width > 0 && width < NARROW_LIST;
  // Keeps the width from before folding, to detect when there is room again.
  useOnLayout(left, ({ nativeEvent }) => {
    if (!isFolded) setLeftWidth(Math.round(nativeEvent.layout.width));
  });
  return (
    <div className={styles.line} data-narrow={isNarrow || undefined}>
      <div ref={left} className={styles.group}>
        <LeftTools {...props} hasTrash={entries.trash} isFolded={isFolded} isNarrow={isNarrow} />
      </div>
      {search ? <div className={styles.search}>{search}</div> : <span className={styles.gap} />}
      <div ref={right.box} className={styles.group}>
        {tools}
      </div>
    </div>
  );
}

interface LeftToolsProps extends ListToolbarProps {
  hasTrash: boolean;
  /** Import and recycle bin are in a menu. */
  isFolded: boolean;
  isNarrow?: boolean;
}
function LeftTools({ entries, layout, hasTrash, isFolded, isNarrow = false, ...props }: LeftToolsProps) {
  const [isOpen, setIsOpen] = useState(false);
  const menuEntries = [
    ...(entries.import ? [{ label: '导入潜客', Icon: Upload, run: () => props.onOpenImport?.() }] : []),
    ...(hasTrash ? [{ label: '回收站', Icon: Trash2, run: () => props.onOpenTrash?.() }] : []),
  ];
  return (
    <>
      {entries.back ? (
        <Tool Icon={ChevronLeft} label="返回" isIconOnly={false} onClick={props.onCloseTrash} />
      ) : null}
      {entries.batch ? (
        <Tool Icon={ListChecks} label="批量操作" isIconOnly={isNarrow} onClick={props.onSelect} />
      ) : null}
      {isFolded ? (
        <ActionMenu
          name="更多列表操作"
          actions={menuEntries}
          open={isOpen}
          onOpenChange={setIsOpen}
          placement="bottom-start"
          width={168}
        >
          {(trigger) => <IconButton Icon={Ellipsis} label="更多列表操作" {...buttonTrigger(trigger)} />}
        </ActionMenu>
      ) : (
        menuEntries.map(({ label, Icon, run }) => (
          <Tool key={label} Icon={Icon} label={label} isIconOnly={layout.isPhone} onClick={run} />
        ))
      )}
    </>
  );
}

interface ListToolsProps extends ListToolbarProps {
  hasTrash: boolean;
  isSearchOpen: boolean;
  onSearchOpen: (open: boolean) => void;
}
function ListTools(props: ListToolsProps) {
  const { entries, layout, inChatCard, searchQuery, onSearchQueryChange } = props;
  const { isPhone, isDense } = layout;
  const isIconOnly = isPhone || isDense;
  const toggleSearch = () => {
    const wasOpen = props.isSearchOpen || searchQuery.trim() !== '';
    if (wasOpen) onSearchQueryChange?.('');
    props.onSearchOpen(!wasOpen);
  };
  return (
    <>
      {isPhone && !inChatCard && entries.search ? (
        <IconButton Icon={Search} label="搜索" onClick={toggleSearch} />
      ) : null}
      {/* On phones the user first selects the companies to export. */}
      {entries.phoneExport ? <IconButton Icon={Download} label="导出" onClick={props.onSelect} /> : null}
      {entries.sort ? <SortMenu isIconOnly={isIconOnly} /> : null}
      {entries.export ? <ExportButton isIconOnly={isIconOnly} onExport={props.onExport} /> : null}
      {entries.filter ? (
        <Button
          tone="quiet"
          className={styles.tool}
          aria-label="筛选"
          data-active={props.isFilterActive || undefined}
          onClick={props.onOpenFilter}
        >
          <Funnel size={16} fill={props.isFilterActive ? 'currentColor' : 'none'} aria-hidden />
          {props.isFilterActive ? props.countFiltered() : null}
        </Button>
      ) : null}
      {props.hasTrash ? (
        <Tool Icon={Trash2} label="回收站" isIconOnly={isPhone} onClick={props.onOpenTrash} />
      ) : null}
    </>
  );
}

function SortMenu({ isIconOnly }: { isIconOnly: boolean }) {
  const order = useCustomerContext((state) => state.companyListSortMode);
  const setOrder = useCustomerContext((state) => state.setCompanyListSortMode);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <ChoiceMenu
      name="排序"
      options={COMPANY_LIST_SORT_OPTIONS}
      chosen={[order]}
      onChoose={(value) => setOrder(value as CompanyListSortMode)}
      minWidth={180}
      open={isOpen}
      onOpenChange={setIsOpen}
    >
      {(trigger) =>
        isIconOnly ? (
          <IconButton Icon={ArrowDownWideNarrow} label="排序" {...trigger} />
        ) : (
          <Button tone="quiet" Icon={ArrowDownWideNarrow} className={styles.tool} {...trigger}>
            排序
            <ChevronDown size={14} aria-hidden />
          </Button>
        )
      }
    </ChoiceMenu>
  );
}

function ExportButton({ isIconOnly, onExport }: { isIconOnly: boolean; onExport: () => void }) {
  const isOff = useCustomerContext((state) => state.selectedCompanyIds.length === 0);
  return (
    <Tooltip content={isOff ? '请先选择公司后再导出' : ''} delay={200}>
      <Tool Icon={Download} label="导出" isIconOnly={isIconOnly} disabled={isOff} onClick={onExport} />
    </Tooltip>
  );
}
