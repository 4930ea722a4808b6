import { ControlGroup } from '@/design/controls/group';
import { useIsPhone } from '@/design/theme';
import { partitionTags, sortTagsForDisplay } from '../../rules/tags';
import type { CustomerProspectTagBarProps } from './props';
import styles from './tag-bar.module.css';
import { TagBarChip } from './TagBarChip';
import { WideTagBar } from './WideTagBar';

/** The tags in one row. The prospects page uses it only on phones, so the wide layout appears only in the gallery. */
export const CustomerProspectTagBar = (props: CustomerProspectTagBarProps) =>
  useIsPhone() ? <ScrollingTagBar {...props} /> : <WideTagBar {...props} />;

function ScrollingTagBar({ tags, leadingSlot, ...choice }: CustomerProspectTagBarProps) {
  const { systemTags, customTags } = partitionTags(sortTagsForDisplay(tags));
  const divider = <i className={styles.divider} />;
  return (
    <div className={styles.bar}>
      {leadingSlot ? (
        <>
          <div>{leadingSlot}</div>
          {divider}
        </>
      ) : null}
      <ControlGroup label="标签" className={styles.strip}>
        <TagBarChip {...choice} tag="all" />
        {systemTags.map((tag) => (
          <TagBarChip key={tag.id} {...choice} tag={tag} />
        ))}
        {divider}
        {customTags.map((tag) => (
          <TagBarChip key={tag.id} {...choice} tag={tag} />
        ))}
      </ControlGroup>
    </div>
  );
}
