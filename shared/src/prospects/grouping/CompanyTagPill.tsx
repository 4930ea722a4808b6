import type { ProspectTag } from '../data/tag';
import { getTagPillAppearance } from '../rules/tags';
import styles from './tag-pill.module.css';

export const CompanyTagPill = ({ tag }: { tag: Pick<ProspectTag, 'name' | 'color'> }) => (
  <span className={styles.pill} style={getTagPillAppearance(tag)} title={tag.name}>
    {tag.name}
  </span>
);
