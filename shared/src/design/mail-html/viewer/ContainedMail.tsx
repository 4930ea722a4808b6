import { useEffect, useLayoutEffect, useRef, type HTMLAttributes } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import contentCss from './mail-content.css?inline';
import { keepReadable } from './readable-colors';

interface ContainedMailProps extends HTMLAttributes<HTMLDivElement> {
  html: string;
  /** It is drawn on white, whatever its own ground was. */
  isOnPaper: boolean;
}

/**
 * Sanitized mail HTML in a shadow root: neither do the page's styles change the mail, nor can its ids, labels and
 * classes reach into the page. The box around it clips whatever the mail positions outside.
 */
export function ContainedMail({ html, isOnPaper, ...box }: ContainedMailProps) {
  const host = useRef<HTMLDivElement>(null);
  const openExternalUrl = useOpenExternalUrl();

  useLayoutEffect(() => {
    if (!host.current) return;
    const root = host.current.shadowRoot ?? host.current.attachShadow({ mode: 'open' });
    const style = document.createElement('style');
    style.textContent = contentCss;
    const mail = document.createElement('div');
    mail.className = 'mail';
    // The page is Chinese: in place of a missing font it would use a Chinese one, whose ’ is as wide as a letter.
    mail.lang = '';
    mail.innerHTML = html;
    root.replaceChildren(style, mail);
    if (isOnPaper) keepReadable(mail);
  }, [html, isOnPaper]);

  useEffect(() => {
    const root = host.current?.shadowRoot;
    if (!root) return;
    // The middle button opens links as well. Nothing in a mail may navigate the client itself.
    const open = (event: Event) => {
      const link = (event.target as Element).closest?.('a[href], area[href]');
      if (!link) return;
      event.preventDefault();
      const href = link.getAttribute('href')?.trim();
      if (href && (event as MouseEvent).button < 2) openExternalUrl(href);
    };
    root.addEventListener('click', open);
    root.addEventListener('auxclick', open);
    return () => {
      root.removeEventListener('click', open);
      root.removeEventListener('auxclick', open);
    };
  }, [openExternalUrl]);

  return <div {...box} ref={host} />;
}
