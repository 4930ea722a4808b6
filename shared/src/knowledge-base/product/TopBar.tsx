import { useState, type Ref } from 'react';
import { GeneralSearchInput } from '@/design/controls/field';
import { IconButton } from '@/design/controls/button';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import { CircleQuestionMark, Search } from 'lucide-react';
import type { KbTask } from '../api/records';
import { buildStageLabel } from '../build/labels';
import { kbLayout, KbButton } from '../kit';
import type { KbView } from '../view/address';
import { KNOWLEDGE_BASE_ENTRY_META } from '../view/entries';
import styles from './product.module.css';

interface TopBarProps {
  view: KbView;
  /** Title of the open page. */
  pageTitle: string;
  /** The running build. */
  task: KbTask | null;
  onNavigate: (view: KbView) => void;
  onSearch: (text: string) => void;
  onToggleProgress: () => void;
  /** Undefined if the open view cannot be edited. */
  onEdit: (() => void) | undefined;
  editButtonRef: Ref<HTMLButtonElement>;
}

/** Breadcrumb, edit button, progress of the running build, and search. */
export function TopBar({
  view,
  pageTitle,
  task,
  onNavigate,
  onSearch,
  onToggleProgress,
  onEdit,
  editButtonRef,
}: TopBarProps) {
  const isCompact = useScreenFlag(({ width }) => width < kbLayout.twoPane);
  const isNarrow = useScreenFlag(({ width }) => width < 900);
  const [text, setText] = useState('');
  const search = () => {
    const query = text.trim();
    if (!query) return;
    setText('');
    onSearch(query);
  };
  const label = view === 'search' ? '搜索' : KNOWLEDGE_BASE_ENTRY_META[view].label;
  const isPage = view === 'wiki' && pageTitle !== '';
  return (
    <header className={styles.topBar} data-compact={isCompact || undefined}>
      <nav aria-label="所在位置">
        <button type="button" className="sw-word" onClick={() => onNavigate('overview')}>
          企业档案
        </button>
        <i aria-hidden>/</i>
        {isPage ? (
          <>
            <button type="button" className="sw-word" onClick={() => onNavigate('wiki')}>
              {label}
            </button>
            <i aria-hidden>/</i>
          </>
        ) : null}
        <span className="sw-one-line" aria-current="page">
          {isPage ? pageTitle : label}
        </span>
      </nav>
      {onEdit ? (
        <KbButton
          ref={editButtonRef}
          icon="sparkles"
          accessibilityLabel="和澜策一起改"
          {...(isCompact ? {} : { label: '和澜策一起改' })}
          onPress={onEdit}
        />
      ) : null}
      {task ? (
        <button type="button" className={styles.pill} onClick={onToggleProgress}>
          <i aria-hidden />
          <span className="sw-one-line">正在整理 · {buildStageLabel(task.stage, task.mode)}</span>
        </button>
      ) : null}
      {isNarrow ? (
        <IconButton
          Icon={Search}
          label="搜索档案"
          style={{ width: 34, height: 34 }}
          onClick={() => onNavigate('search')}
        />
      ) : (
        <GeneralSearchInput
          value={text}
          onChangeText={setText}
          onSubmitEditing={search}
          onSearchPress={search}
          placeholder="搜索档案"
          style={{ flex: 'none', width: 280 }}
        />
      )}
      <IconButton
        Icon={CircleQuestionMark}
        label="帮助"
        onClick={() =>
          showGlobalToast('企业档案由澜策根据官网与资料整理；可以按来源在文件页筛选查看。', 'info')
        }
      />
    </header>
  );
}
