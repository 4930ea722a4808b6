import { Fragment, useMemo, type Key, type KeyboardEvent, type MouseEvent, type ReactNode } from 'react';
import {
  toInternalHref,
  isAddressWithoutScheme,
  resolveInternalFilePathFromHref,
} from './internal-file-link';
import { useMarkdownStyle } from './markdown-style';
import styles from './markdown.module.css';
import { openStoredFile } from './open-stored-file';
import { isOpenable, useOpenExternalUrl } from '@/design/controls/external-link';

const MAIL = /^[^\s@/:]+@[^\s@/:]+\.[a-z]{2,}$/i;

/** Adds the missing scheme to an external link ("acme.com", "ann@acme.com"); null if it cannot be opened. */
export function resolveExternalHref(href: string): string | null {
  if (isOpenable(href)) return href;
  if (MAIL.test(href)) return `mailto:${href}`;
  return isAddressWithoutScheme(href) ? `https://${href}` : null;
}

function FileLink({ path, children }: { path: string; children: ReactNode }) {
  const { mode } = useMarkdownStyle();
  const openExternalUrl = useOpenExternalUrl();
  const open = async () => {
    // "acme.com/products/led" looks like the key of a stored file.
    if (!(await openStoredFile(path, mode)) && isAddressWithoutScheme(path))
      openExternalUrl(`https://${path}`);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    void open();
  };
  return (
    <span
      role="button"
      tabIndex={0}
      className={styles.link}
      aria-label={`打开文件 ${path}`}
      onClick={() => void open()}
      onKeyDown={onKeyDown}
    >
      {children}
    </span>
  );
}

/** Longer addresses may wrap, as they would take the space of other table columns. */
const MAX_UNBROKEN_LENGTH = 24;

/** Allows a line break after the "@" of a long mail address. */
function allowBreak(text: ReactNode): ReactNode {
  if (typeof text !== 'string' || text.length <= MAX_UNBROKEN_LENGTH) return text;
  const position = text.indexOf('@') + 1;
  if (!position) return text;
  return (
    <>
      {text.slice(0, position)}
      <wbr />
      {text.slice(position)}
    </>
  );
}

/** Renders links to stored files and to web, mail and telephone addresses; other links become plain text. */
export function renderLink(href: string, children: ReactNode, key?: Key, title?: string | null): ReactNode {
  const path = resolveInternalFilePathFromHref(toInternalHref(href));
  if (path !== null)
    return (
      <FileLink key={key} path={path}>
        {children}
      </FileLink>
    );
  const address = resolveExternalHref(href.trim());
  if (address === null) return <Fragment key={key}>{children}</Fragment>;
  return (
    <a key={key} className={styles.link} href={address} title={title ?? undefined}>
      {allowBreak(children)}
    </a>
  );
}

/** Returns shared handlers for all external links of a text, as a long table may contain hundreds. */
export function useExternalLinks() {
  const openExternalUrl = useOpenExternalUrl();
  return useMemo(() => {
    const open = (event: MouseEvent) => {
      const link = (event.target as Element).closest(`a.${styles.link}`);
      if (!link || event.button > 1) return;
      event.preventDefault();
      openExternalUrl(link.getAttribute('href'));
    };
    return { onClick: open, onAuxClick: open };
  }, [openExternalUrl]);
}
