import { getLocalImageSource } from '@/platform/local-image';
import { navigation } from '@/routing/navigation';
import { CHAT_BASE_PATH } from '@/routing/paths';
import styles from './header.module.css';

/** The product's logo over shared content; leads to the reader's own chats. */
export const HomeLink = () => (
  <button
    type="button"
    className={styles.home}
    aria-label="澜策"
    onClick={() => navigation.navigate(CHAT_BASE_PATH)}
  >
    <img src={getLocalImageSource('vostrel/vostrel_220_2x.png').uri} width={32} height={32} alt="" />
    <img src={getLocalImageSource('navigation/title.png').uri} width={59} height={25} alt="" />
  </button>
);
