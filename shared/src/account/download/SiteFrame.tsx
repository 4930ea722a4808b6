import { ExternalLink } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { useOpenExternalUrl } from '@/design/controls/external-link';
import { serviceWebAddress } from '@/core/web-address';
import { getLocalImageSource } from '@/platform/local-image';
import { isDesktopHost } from '@/platform/platform';
import { navigation } from '@/routing/navigation';
import { CHAT_BASE_PATH } from '@/routing/paths';
import {
  CONTACT_LINKS,
  DOWNLOAD_HEADER_NAV_ITEMS,
  LEGAL_LINKS,
  MOBILE_HEADER_NAV_ITEMS,
  webAppAddress,
  type SiteLink,
} from './site';
import styles from './site-frame.module.css';

const HEADER_LOGO_SIZE = 36;
const FOOTER_LOGO_SIZE = 32;

const Brand = ({ size }: { size: number }) => (
  <span className={styles.brand}>
    <img src={getLocalImageSource('vostrel/vostrel_32_3x.png').uri} width={size} height={size} alt="" />
    <span className={styles.wordmark}>
      <img src={getLocalImageSource('navigation/title.png').uri} width={54} height={23} alt="澜策" />
      <svg width={18} height={13} viewBox="0 0 18 13" role="img" aria-label="AI">
        <path d="M4.700 0H7.800L12.500 13H9.500L8.500 10H4L3 13H0ZM6.250 3.200L4.800 7.600H7.700ZM14.800 0H17.700V13H14.800Z" />
      </svg>
    </span>
  </span>
);

/** Links to the web site, which open in the browser. */
function Links({ links }: { links: readonly SiteLink[] }) {
  const open = useOpenExternalUrl();
  return links.map(({ label, path }) =>
    path ? (
      <button key={label} type="button" className={styles.link} onClick={() => open(serviceWebAddress(path))}>
        {label}
        {label === '公司介绍' ? <ExternalLink size={12} aria-hidden /> : null}
      </button>
    ) : (
      <span key={label} className={styles.link} aria-current="page">
        {label}
      </span>
    ),
  );
}

export function SiteHeader({ isPhone }: { isPhone: boolean }) {
  const open = useOpenExternalUrl();
  const openApp = () => open(webAppAddress());
  return (
    <header className={styles.header}>
      <button type="button" className={styles.home} aria-label="澜策 AI" onClick={openApp}>
        <Brand size={HEADER_LOGO_SIZE} />
      </button>
      <nav aria-label="网站" className={styles.nav}>
        <Links links={isPhone ? MOBILE_HEADER_NAV_ITEMS : DOWNLOAD_HEADER_NAV_ITEMS} />
      </nav>
      {isDesktopHost() ? (
        // The desktop client has no back button of its own.
        <Button onClick={() => navigation.navigate(CHAT_BASE_PATH)}>返回聊天</Button>
      ) : null}
      <Button tone="primary" className={styles.pill} onClick={openApp}>
        立即使用
      </Button>
    </header>
  );
}

export const SiteFooter = () => (
  <footer className={styles.footer}>
    <Brand size={FOOTER_LOGO_SIZE} />
    <p>
      <Links links={CONTACT_LINKS} />
    </p>
    <p>
      <Links links={LEGAL_LINKS} />
    </p>
  </footer>
);
