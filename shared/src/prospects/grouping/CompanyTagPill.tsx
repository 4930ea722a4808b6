import type { ProspectTag } from '../data/tag';
import { getTagPillAppearance } from '../rules/tags';
import styles from './tag-pill.module.css';

const THEME = { BG_3: 'var(--c-bg-3)', TEXT_1: 'var(--c-text-1)' };

/** One tag of a company. */
export const CompanyTagPill = ({ tag }: { tag: Pick<ProspectTag, 'name' | 'color'> }) => (
  <span className={styles.pill} style={getTagPillAppearance(tag, THEME)} title={tag.name}>
    {tag.name}
  </span>
);
