import { createRef, memo, PureComponent, type ContextType, type ReactNode } from 'react';
import { BlockView } from './BlockView';
import { preserveSelection } from './preserve-selection';
import { MarkdownStyleContext } from './markdown-style';
import styles from './markdown.module.css';
import type { Links } from './parse';
import type { Block } from './split-blocks';
import type { Group } from './streaming-text';

const GROWING = `${styles.group} ${styles.growing}`;
const DIAGRAM_HEIGHT = 410;

/** A rough estimate for the text sizes and margins of `markdown.module.css`. */
function estimateBlockHeight({ kind, source }: Block, fontSize: number): number {
  const lines = source.split('\n');
  if (kind === 'table') return lines.length * (fontSize * 1.43 + 17);
  if (kind === 'code')
    return /^\W*mermaid/i.test(source) ? DIAGRAM_HEIGHT : lines.length * fontSize * 1.27 + 30;
  const charactersPerLine = 700 / fontSize;
  const rows = lines.reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / charactersPerLine)), 0);
  return rows * fontSize * 1.7 + (kind === 'list' ? lines.length * 4 : 0) + (source.startsWith('#') ? 24 : 8);
}

/** The approximate height of a group, used for the scroll bar until the group was laid out. */
const estimateHeight = ({ blocks }: Group, fontSize: number): number =>
  Math.round(blocks.reduce((height, block) => height + estimateBlockHeight(block, fontSize), 0));

interface GroupProps {
  group: Group;
  links: Links;
  /** The text is still streaming and ends here. */
  isStreaming: boolean;
}

/** A group: blocks that are laid out together. If one fails to render, the source of the group is shown instead. */
class GroupView extends PureComponent<GroupProps, { failed: boolean }> {
  static override contextType = MarkdownStyleContext;
  declare context: ContextType<typeof MarkdownStyleContext>;
  override state = { failed: false };
  readonly #box = createRef<HTMLDivElement>();
  static getDerivedStateFromError = () => ({ failed: true });

  override componentDidCatch(error: unknown): void {
    console.error('Markdown could not be drawn:', error);
  }

  override getSnapshotBeforeUpdate(): (() => void) | null {
    return preserveSelection(this.#box.current);
  }
  override componentDidUpdate(_: GroupProps, __: unknown, restoreSelection: (() => void) | null): void {
    restoreSelection?.();
  }

  override render(): ReactNode {
    const { group, links, isStreaming } = this.props;
    if (this.state.failed) return <p>{group.blocks.map(({ source }) => source).join('\n\n')}</p>;
    const height = isStreaming ? 0 : estimateHeight(group, this.context?.fontSize ?? 16);
    return (
      <div
        ref={this.#box}
        className={isStreaming ? GROWING : styles.group}
        style={height ? { containIntrinsicSize: `auto ${height}px` } : undefined}
      >
        {group.blocks.map((block) => (
          <BlockView
            key={block.start}
            block={block}
            links={links}
            isStreaming={isStreaming && block.isOpen}
          />
        ))}
      </div>
    );
  }
}

interface ChapterProps extends Omit<GroupProps, 'group'> {
  groups: readonly Group[];
}

/** A chapter: several groups. While a long answer streams, React compares a few chapters instead of all groups. */
export const Chapter = memo(({ groups, links, isStreaming }: ChapterProps) =>
  groups.map((group, index) => (
    <GroupView key={index} group={group} links={links} isStreaming={isStreaming && !group.isFull} />
  )),
);
Chapter.displayName = 'Chapter';
