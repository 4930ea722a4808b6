import { useState, type ReactNode } from 'react';
import { HomeLink } from '@/chat/window/header/HomeLink';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { useScreenFlag } from '@/design/theme';
import { getSharingFileKeyFromWindow } from '@/routing/web-path';
import { getSharingFileByKey, type SharedFile } from '@/team/sharing/api';
import { TendataViewer } from '../cards/customs/report/TendataViewer';
import styles from './sharing-file.module.css';

/** Public page for a report or a customs record from a shared chat. */
export default function SharingFilePage() {
  const [key] = useState(getSharingFileKeyFromWindow);
  const reading = useReading(key ? ['shared file', key] : null, () => getSharingFileByKey(key), {
    forGuests: true,
  });
  const { failure, retry } = reading;
  const data = loadedData(reading);
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <HomeLink />
      </header>
      {data ? (
        <FileView file={data} />
      ) : key && !failure ? (
        <LoadingComponent isModal={false} displayText="正在加载文件..." />
      ) : failure ? (
        <Failure
          text={toUserMessage(failure, { fallback: '加载文件失败' }).message}
          // Retrying cannot help if the file is not shared.
          onRetry={failure.status === 404 ? undefined : retry}
        />
      ) : (
        <Failure text="无效的分享链接" />
      )}
    </div>
  );
}

const Failure = ({ text, onRetry }: { text: string; onRetry?: (() => unknown) | undefined }) => (
  <LoadFailure fills className={styles.failure} text={`加载失败: ${text}`} onRetry={onRetry} />
);

const extensionOf = (name = ''): string => name.split('.').at(-1)?.toLowerCase() || 'unknown';

function FileView({ file: { meta, content, tendata } }: { file: SharedFile }) {
  const isVerySmallScreen = useScreenFlag((screen) => screen.isMobileWeb);
  if (meta.type === 'tendata')
    return tendata ? (
      <Text>
        <TendataViewer data={tendata} />
      </Text>
    ) : (
      <Failure text="无效的 Tendata 文件" />
    );

  const extension = extensionOf(meta.file_name);
  if (extension !== 'md' && extension !== 'markdown')
    return (
      <div className={styles.middle}>
        <span className={styles.icon} aria-hidden>
          📄
        </span>
        <strong>暂不支持 {extension.toUpperCase()} 后缀的文件</strong>
        <p>目前仅支持 Markdown 文件（.md, .markdown）和 Tendata 数据</p>
      </div>
    );
  if (!content) return <div className={styles.middle}>文件内容为空</div>;
  return (
    <Text>
      <StreamMarkdownWrapper content={content} isVerySmallScreen={isVerySmallScreen} mode="sharing" />
    </Text>
  );
}

const Text = ({ children }: { children: ReactNode }) => (
  // Focusable, so that it can be scrolled by keyboard.
  // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
  <div className={styles.text} tabIndex={0} role="region" aria-label="文件内容" data-sw-ring="inset">
    {children}
  </div>
);
