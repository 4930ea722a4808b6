import { FilterTabs } from '@/design/screen';
import { formatCount } from '../../kit/file-formats';
import { kbKindTabItems, sourceTabItems } from '../filters';
import type { FileLibrary } from '../use-file-library';
import styles from './toolbar.module.css';

const TAB_MIN_WIDTH: Record<string, number> = { kb: 132, attachment: 120, upload: 120 };
const tabProps = <Key extends string>(
  tabs: readonly { key: Key; label: string; count: number }[],
  prefix: string,
  { counts }: FileLibrary,
) =>
  tabs.map((tab) => ({
    ...tab,
    // Unknown until the first answer.
    count: counts ? formatCount(tab.count) : '—',
    accessibilityLabel: `${prefix} ${tab.label}`,
    minWidth: TAB_MIN_WIDTH[tab.key] ?? 92,
  }));

export const SourceTabs = ({ library }: { library: FileLibrary }) => (
  <div className={styles['tabs']}>
    <FilterTabs
      label="文件来源"
      tabs={tabProps(sourceTabItems(library.counts), '筛选', library)}
      chosen={library.filters.source}
      onChoose={library.setSource}
    />
  </div>
);
export const KbKindTabs = ({ library }: { library: FileLibrary }) => (
  <div className={styles['tabs']}>
    <FilterTabs
      label="企业档案类型"
      tabs={tabProps(kbKindTabItems(library.counts), '按企业档案类型筛选', library)}
      chosen={library.filters.kbKind}
      onChoose={(kbKind) => library.changeFilters({ kbKind })}
    />
  </div>
);
