/*
 * Filters the store's files by search text and selected member on each render and lists the first
 * matches. Mounting starts a reload, while files already in the store show at once. A pressed file
 * opens its chat if that is listed, otherwise the file library.
 */
import { useEffect } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { GeneralPressable } from '@/design/controls/pressable';
import { getLocalImageSource } from '@/platform/local-image';
import { buildChatRoute } from '@/routing/chat-link';
import { saveFileFocus } from '@/routing/file-focus';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { useNavigationContext } from '@/navigation/navigation-context';
import { useSelectedMember } from '@/navigation/use-selected-member';
import type { UserFile } from '@/navigation/types';
import styles from './entries.module.css';
import { findFiles } from './find-files';

/**
 * Limits the rows drawn, not the search: with 27 matches, 20 are shown and the last line says that
 * 7 more exist.
 */
const MAX_RESULTS = 20;

/** The results of the file search. Reloads the files first, as the store does not follow new answers and chat names. */
export function FoundFiles({ search }: { search: string }) {
  const files = useNavigationContext((state) => state.files);
  const chats = useNavigationContext((state) => state.conversations);
  const isLoading = useNavigationContext((state) => state.fileLoading);
  const hasFailed = useNavigationContext((state) => state.fileListFailed);
  const refresh = useNavigationContext((state) => state.refreshFiles);
  // `void` discards the promise, because React accepts only a cleanup function or nothing from an
  // effect.
  useEffect(() => void refresh(), [refresh]);
  const select = useNavigationContext((state) => state.onFileSelect);
  const iconOf = useNavigationContext((state) => state.getFileIcon);
  const memberId = useSelectedMember();
  const matchingFiles = findFiles(files, search, memberId);
  const visibleFiles = matchingFiles.slice(0, MAX_RESULTS);
  // A failure shows only when there is nothing to list, so older matches stay usable after a
  // failed reload. During a retry the loading text takes its place.
  if (visibleFiles.length === 0 && hasFailed && !isLoading)
    return <LoadFailure text="对话文件加载失败" onRetry={() => void refresh()} />;
  // Covers both waiting and no match; files still loading must not be reported as not found.
  if (visibleFiles.length === 0)
    return <p className={styles.nothing}>{isLoading ? '加载中...' : '没有找到相关的对话文件'}</p>;
  const open = (file: UserFile, name: string) => {
    // The selection is stored before navigating, whichever page opens.
    select(file);
    if (chats.some(({ id }) => id === file.chat_id)) return navigation.navigate(buildChatRoute(file.chat_id));
    // Its chat has been deleted or is not listed, so the library shows the file.
    saveFileFocus({ fileId: file.id, name });
    // The focus is saved before this, so that it is there when the library opens.
    navigation.navigate(ROUTES.FILE);
  };
  return (
    <div className={styles.files}>
      {visibleFiles.map((file) => {
        // A file without a name is called by its id, such as "文件42". The icon is chosen by what
        // follows the last dot: "a.b.pdf" gives "pdf", and a name without a dot is passed whole.
        const name = file.meta?.file_name ?? `文件${file.id}`;
        return (
          <GeneralPressable
            key={file.id}
            className={styles.file}
            focusRing="inset"
            onPress={() => open(file, name)}
          >
            <img
              src={getLocalImageSource(iconOf(name.split('.').at(-1) ?? '')).uri}
              width={24}
              height={24}
              alt=""
            />
            <span>
              <b>{name}</b>
              {file.chat_name ? <i>{file.chat_name}</i> : null}
            </span>
          </GeneralPressable>
        );
      })}
      {matchingFiles.length > visibleFiles.length ? (
        <p className={styles.nothing}>
          还有 {matchingFiles.length - visibleFiles.length} 个文件，多输入几个字可缩小范围
        </p>
      ) : null}
    </div>
  );
}
