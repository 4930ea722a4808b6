import { useEffect } from 'react';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './app.module.css';

const LEGACY_FILE_ID_PARAM = 'file';

/** Redirects from the address of the former file page to the file library. */
export default function LegacyFileRedirect() {
  useEffect(() => {
    const file = new URLSearchParams(window.location.search).get(LEGACY_FILE_ID_PARAM);
    const target = NAVIGATION_ROUTES.KNOWLEDGE_BASE_FILES;
    navigation.navigate(file === null ? target : `${target}?file=${encodeURIComponent(file)}`, {
      replace: true,
    });
  }, []);
  return <div className={styles.centre}>正在打开新的文件页…</div>;
}
