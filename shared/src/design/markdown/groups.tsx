import { createRef, memo, PureComponent, type ContextType, type ReactNode } from 'react';
import { BlockView } from './BlockView';
import { holdSelection } from './hold-selection';
import { LookContext } from './look';
import styles from './markdown.module.css';
import type { Links } from './parse';
import type { Block } from './split-blocks';
import type { Group } from './streaming-text';

const GROWING = `${styles.group} ${styles.growing}`;
const DIAGRAM_HEIGHT = 410;

function estimatedBlockHeight({ kind, source }: Block, fontSize: number): number {
  const lines = source.split('\n');
  if (kind === 'table') return lines.length * (fontSize * 1.43 + 17);
  if (kind === 'code')
    return /^\W*mermaid/i.test(source) ? DIAGRAM_HEIGHT : lines.length * fontSize * 1.27 + 30;
  const perLine = 700 / fontSize;
  const rows = lines.reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / perLine)), 0);
  return rows * fontSize * 1.7 + (kind === 'list' ? lines.length * 4 : 0) + (source.startsWith('#') ? 24 : 8);
}

/** Roughly how high a group is, so that the scroll bar is right before the group was ever laid out. */
const estimatedHeight = ({ blocks }: Group, fontSize: number): number =>
  Math.round(blocks.reduce((height, block) => height + estimatedBlockHeight(block, fontSize), 0));

interface GroupProps {
  group: Group;
  links: Links;
  /** The text ends here, and more of it is coming. */
  arriving: boolean;
}

/** Blocks that are laid out together. If one cannot be drawn, their source shows and the rest of the page stays. */
class GroupView extends PureComponent<GroupProps, { failed: boolean }> {
  static override contextType = LookContext;
  declare context: ContextType<typeof LookContext>;
  override state = { failed: false };
  readonly #box = createRef<HTMLDivElement>();
  static getDerivedStateFromError = () => ({ failed: true });

  override componentDidCatch(error: unknown): void {
    console.error('Markdown could not be drawn:', error);
  }

  override getSnapshotBeforeUpdate(): (() => void) | null {
    return holdSelection(this.#box.current);
  }
  override componentDidUpdate(_: GroupProps, __: unknown, putBackSelection: (() => void) | null): void {
    putBackSelection?.();
  }

  override render(): ReactNode {
    const { group, links, arriving } = this.props;
    if (this.state.failed) return <p>{group.blocks.map(({ source }) => source).join('\n\n')}</p>;
    const height = arriving ? 0 : estimatedHeight(group, this.context?.fontSize ?? 16);
    return (
      <div
        ref={this.#box}
        className={arriving ? GROWING : styles.group}
        style={height ? { containIntrinsicSize: `auto ${height}px` } : undefined}
      >
        {group.blocks.map((block) => (
          <BlockView key={block.at} block={block} links={links} arriving={arriving && block.open} />
        ))}
      </div>
    );
  }
}

interface ChapterProps extends Omit<GroupProps, 'group'> {
  groups: readonly Group[];
}

/** Several groups: while text arrives, a long answer compares a few chapters instead of every group. */
export const Chapter = memo(({ groups, links, arriving }: ChapterProps) =>
  groups.map((group, index) => (
    <GroupView key={index} group={group} links={links} arriving={arriving && !group.full} />
  )),
);
Chapter.displayName = 'Chapter';
