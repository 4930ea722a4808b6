import { useState } from 'react';
import { showGlobalToast, useScreenFlag } from '@/design/theme';
import { kbLayout, KbFilesTopbar } from '../kit';
import { formatSpacePair } from '../kit/file-formats';
import { readFileFocus } from '../library/file-focus';
import type { FilesViewProps } from '../library/FilesView';
import { KbFilesPage } from '../shared-parts';
import styles from './product.module.css';

type Usage = Parameters<FilesViewProps['onUsageChange']>[0];
const usageStorageLabel = (usage: Usage): string =>
  `网盘空间 ${usage ? formatSpacePair(usage.totalBytes, usage.limitBytes) : '—'}`;
const showToast = (text: string) => showGlobalToast(text, 'info');

interface FilesFrameProps {
  /** The search text when the view was last left. */
  lastQuery: string;
  onQueryChange: (query: string) => void;
}
/** The file library, which is available without a knowledge base too. */
export function FilesFrame({ lastQuery, onQueryChange }: FilesFrameProps) {
  const isCompact = useScreenFlag(({ width }) => width < kbLayout.twoPane);
  // A link to a file sets the search text to its name.
  const [query, setQuery] = useState(() => {
    const focus = readFileFocus();
    return focus ? (focus.name ?? '') : lastQuery;
  });
  const search = (text: string) => {
    setQuery(text);
    onQueryChange(text);
  };
  const [token, setToken] = useState(0);
  const [usage, setUsage] = useState<Usage>(null);
  return (
    <section className={styles.frame} aria-label="文件管理">
      <header className={styles.topBar} data-compact={isCompact || undefined} data-files>
        <KbFilesTopbar
          query={query}
          onQueryChange={search}
          onSubmit={() => setToken((current) => current + 1)}
          storageLabel={usageStorageLabel(usage)}
          compact={isCompact}
        />
      </header>
      <div className={styles.files}>
        <KbFilesPage
          onToast={showToast}
          query={query}
          onQueryChange={search}
          searchToken={token}
          onUsageChange={setUsage}
        />
      </div>
    </section>
  );
}
