import { memo, PureComponent, type ContextType, type ReactNode } from 'react';
import { BlockView } from './BlockView';
import { LookContext } from './look';
import styles from './markdown.module.css';
import type { Links } from './parse';
import type { Group } from './streaming-text';

/** Roughly how high a group is, so that the scroll bar is right before the group was ever laid out. */
function estimatedHeight({ blocks }: Group, fontSize: number): number {
  const perLine = Math.floor(700 / fontSize);
  return blocks.reduce((height, { source }) => {
    const lines = source.split('\n').map((line) => Math.max(1, Math.ceil(line.length / perLine)));
    return height + Math.round(lines.reduce((sum, rows) => sum + rows, 0) * fontSize * 1.7) + 12;
  }, 0);
}

interface GroupProps {
  group: Group;
  links: Links;
}

/** Blocks that are laid out together. If one cannot be drawn, their source shows and the rest of the page stays. */
class GroupView extends PureComponent<GroupProps, { failed: boolean }> {
  static override contextType = LookContext;
  declare context: ContextType<typeof LookContext>;
  override state = { failed: false };
  static getDerivedStateFromError = () => ({ failed: true });

  override componentDidCatch(error: unknown): void {
    console.error('Markdown could not be drawn:', error);
  }

  override render(): ReactNode {
    const { group, links } = this.props;
    if (this.state.failed) return <p>{group.blocks.map(({ source }) => source).join('\n\n')}</p>;
    const style = group.full
      ? { containIntrinsicSize: `auto ${estimatedHeight(group, this.context?.fontSize ?? 16)}px` }
      : undefined;
    return (
      <div className={styles.group} style={style}>
        {group.blocks.map((block) => (
          <BlockView key={block.at} block={block} links={links} />
        ))}
      </div>
    );
  }
}

/** Several groups: while text arrives, a long answer compares a few chapters instead of every group. */
export const Chapter = memo(({ groups, links }: { groups: readonly Group[]; links: Links }) =>
  groups.map((group, index) => <GroupView key={index} group={group} links={links} />),
);
Chapter.displayName = 'Chapter';
