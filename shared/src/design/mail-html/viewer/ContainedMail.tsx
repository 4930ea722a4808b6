import { useEffect, useLayoutEffect, useRef, type HTMLAttributes } from 'react';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import contentCss from './mail-content.css?inline';
import { ensureReadableColors } from './readable-colors';

interface ContainedMailProps extends HTMLAttributes<HTMLDivElement> {
  html: string;
  /** The mail is shown on a white background, independent of its own one. */
  hasWhiteBackground: boolean;
}

/**
 * Renders sanitized mail HTML in a shadow root: page styles do not affect the mail, and ids, labels and classes of the
 * mail do not affect the page. Clips content that the mail positions outside of its box.
 */
export function ContainedMail({ html, hasWhiteBackground, ...rest }: ContainedMailProps) {
  const host = useRef<HTMLDivElement>(null);
  const openExternalUrl = useOpenExternalUrl();

  useLayoutEffect(() => {
    if (!host.current) return;
    const root = host.current.shadowRoot ?? host.current.attachShadow({ mode: 'open' });
    const style = document.createElement('style');
    style.textContent = contentCss;
    const mail = document.createElement('div');
    mail.className = 'mail';
    // Overrides the Chinese of the page, whose fallback fonts have full-width quotes.
    mail.lang = '';
    mail.innerHTML = html;
    root.replaceChildren(style, mail);
    if (hasWhiteBackground) ensureReadableColors(mail);
  }, [html, hasWhiteBackground]);

  useEffect(() => {
    const root = host.current?.shadowRoot;
    if (!root) return;
    // Links must not navigate the client itself, also not with the middle button.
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

  return <div {...rest} ref={host} />;
}
