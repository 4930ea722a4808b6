import { ChevronRight } from 'lucide-react';
import { useCallback, useEffect, useState } from 'react';
import { getEnvVar } from '@/core/settings';
import { LoadFailure } from '@/design/controls/loading';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { ContentCard } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { AppVersionItem } from '@/navigation/types';
import { getLocalImageSource } from '@/platform/local-image';
import styles from './settings.module.css';

const keyOf = ({ id, version }: AppVersionItem): string => String(id ?? version);

/** The client's version and release notes. `open` lists the expanded releases. */
export function AboutTab({ open, onToggle }: { open: readonly string[]; onToggle: (key: string) => void }) {
  const releases = useNavigationContext((state) => state.versionList);
  const refreshVersions = useNavigationContext((state) => state.refreshVersions);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const read = useCallback(
    async () => setState((await refreshVersions()) ? 'loaded' : 'failed'),
    [refreshVersions],
  );
  // They are read at the start, which may have failed.
  const isMissing = releases.length === 0;
  useEffect(() => {
    if (isMissing) void read();
  }, [isMissing, read]);
  return (
    <>
      <ContentCard>
        <div className={styles.product}>
          <img
            src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri}
            width={100}
            height={100}
            alt="澜策"
          />
          <strong>澜策</strong>
          <span>V {getEnvVar('DESKTOP_APP_VERSION')}</span>
        </div>
      </ContentCard>
      <ContentCard title="版本更新日志">
        {isMissing && state === 'failed' ? <LoadFailure text="版本信息加载失败" onRetry={read} /> : null}
        {isMissing && state !== 'failed' ? (
          <p className={styles.quiet}>{state === 'loading' ? '加载中...' : '暂无版本信息'}</p>
        ) : null}
        {releases.map((release) => {
          const key = keyOf(release);
          const isOpen = open.includes(key);
          return (
            <section key={key} className={styles.release}>
              <button type="button" aria-expanded={isOpen} onClick={() => onToggle(key)}>
                <span>
                  <strong>版本 {release.version}</strong>
                  {release.created_at ? <time>{release.created_at}</time> : null}
                </span>
                <ChevronRight size={16} aria-hidden />
              </button>
              {isOpen && release.changelog ? (
                <StreamMarkdownWrapper content={release.changelog} isVerySmallScreen={false} fontSize={14} />
              ) : null}
            </section>
          );
        })}
      </ContentCard>
    </>
  );
}
