import { Fragment, useMemo, type Key, type KeyboardEvent, type MouseEvent, type ReactNode } from 'react';
import { internalHrefOf, isSite, resolveInternalFilePathFromHref } from './internal-file-link';
import { useLook } from './look';
import styles from './markdown.module.css';
import { openStoredFile } from './open-stored-file';
import { isOpenable, useOpenExternalUrl } from '@/design/controls/external-link';

const MAIL = /^[^\s@/:]+@[^\s@/:]+\.[a-z]{2,}$/i;

/** Where a link leads; assistants leave out what people do not say, as in "acme.com". Nothing for what cannot be opened. */
export function openableHref(href: string): string | null {
  if (isOpenable(href)) return href;
  if (MAIL.test(href)) return `mailto:${href}`;
  return isSite(href) ? `https://${href}` : null;
}

function FileLink({ path, children }: { path: string; children: ReactNode }) {
  const { mode } = useLook();
  const open = () => void openStoredFile(path, mode);
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    open();
  };
  return (
    <span
      role="button"
      tabIndex={0}
      className={styles.link}
      aria-label={`打开文件 ${path}`}
      onClick={open}
      onKeyDown={onKeyDown}
    >
      {children}
    </span>
  );
}

/** Longer ones would crowd out the other columns of a table. */
const LONGEST_WHOLE = 24;

/** A long mail address may break after its "@". */
function breakable(text: ReactNode): ReactNode {
  if (typeof text !== 'string' || text.length <= LONGEST_WHOLE) return text;
  const at = text.indexOf('@') + 1;
  if (!at) return text;
  return (
    <>
      {text.slice(0, at)}
      <wbr />
      {text.slice(at)}
    </>
  );
}

/** A link of the text. Whatever is neither a stored file nor a web, mail or telephone address stays plain text. */
export function drawLink(href: string, children: ReactNode, key?: Key, title?: string | null): ReactNode {
  const path = resolveInternalFilePathFromHref(internalHrefOf(href));
  if (path !== null)
    return (
      <FileLink key={key} path={path}>
        {children}
      </FileLink>
    );
  const address = openableHref(href.trim());
  if (address === null) return <Fragment key={key}>{children}</Fragment>;
  return (
    <a key={key} className={styles.link} href={address} title={title ?? undefined}>
      {breakable(children)}
    </a>
  );
}

/** Opens the outside links of a text: one handler for all, as a long table may hold hundreds of addresses. */
export function useOutsideLinks() {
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
