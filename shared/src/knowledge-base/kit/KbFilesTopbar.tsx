/*
 * Builds the title, search field and storage chip for the top of the files view. The query belongs
 * to the caller: typing reports through `onQueryChange`, and the new text appears once it comes
 * back as `query`. The fragment has no layout of its own, so the parent must arrange the two
 * blocks.
 */
import { GeneralSearchInput } from '@/design/controls/field';
import { KbIcon } from './KbIcon';
import styles from './kit.module.css';

export const KB_STORAGE_CHIP_HEIGHT = 38;
export const FILES_SEARCH_PLACEHOLDER = '搜索文件名、目录或来源对话';

/** Shows the used storage. */
export const KbStorageChip = ({ label }: { label: string }) => (
  <span role="img" aria-label="网盘空间" title={label} className={styles['storage']}>
    <KbIcon name="cloud" color="var(--c-text-3)" />
    <span className="sw-one-line">{label}</span>
  </span>
);

interface KbFilesTopbarProps {
  query: string;
  onQueryChange: (query: string) => void;
  onSubmit: () => void;
  storageLabel: string;
  /**
   * Narrows the preferred width of the search field from 560px to 200px and drops the storage
   * chip, so `storageLabel` is then not shown.
   */
  compact?: boolean;
}
/** Title and search of the files view, as two items of the surrounding bar. */
export const KbFilesTopbar = ({
  query,
  onQueryChange,
  onSubmit,
  storageLabel,
  compact,
}: KbFilesTopbarProps) => (
  <>
    <div className={styles['filesTitle']}>
      <span>
        <KbIcon name="database" />
      </span>
      <div>
        <h1>文件</h1>
        <p>企业档案 · 文件中心</p>
      </div>
    </div>
    <div className={styles['filesSearch']}>
      <GeneralSearchInput
        value={query}
        onChangeText={onQueryChange}
        onSubmitEditing={onSubmit}
        placeholder={FILES_SEARCH_PLACEHOLDER}
        style={{ flex: `0 1 ${compact ? 200 : 560}px`, height: 40 }}
      />
      {compact ? null : <KbStorageChip label={storageLabel} />}
    </div>
  </>
);
