import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './create.module.css';

export const openKnowledgeBase = () => navigation.navigate(NAVIGATION_ROUTES.KNOWLEDGE_BASE);

/** Opens the knowledge base, on which the presets are based. */
export const EditProfileButton = () => (
  <button type="button" className={styles.link} aria-label="修改画像" onClick={openKnowledgeBase}>
    修改画像 ›
  </button>
);
