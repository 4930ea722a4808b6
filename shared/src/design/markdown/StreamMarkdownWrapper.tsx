import { Component, memo, useMemo, useState, type ReactNode } from 'react';
import { useThemeColorsSafe } from '@/design/theme/theme-context';
import { BlockView } from './BlockView';
import { LookContext, type Look } from './look';
import styles from './markdown.module.css';
import type { Links } from './parse';
import { buildCodeBlockTokens, getCodeBlockMetrics, resolveFontSize } from './settings';
import { StreamingText, type Group } from './streaming-text';

export interface StreamMarkdownProps {
  /** Markdown, perhaps still arriving. */
  content: string;
  isVerySmallScreen: boolean;
  textColor?: string | undefined;
  fontSize?: number | string | undefined;
  linkColorInput?: string | undefined;
  mode?: 'normal' | 'sharing' | undefined;
  /** The text is still arriving: diagrams wait for its end. */
  deferMermaidRender?: boolean | undefined;
}

/** A block that cannot be drawn shows its source; the rest of the page stays. */
class SourceOnFailure extends Component<{ source: string; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };
  static getDerivedStateFromError = () => ({ failed: true });
  override componentDidCatch(error: unknown): void {
    console.error('Markdown could not be drawn:', error);
  }
  override render(): ReactNode {
    return this.state.failed ? <p className={styles.lines}>{this.props.source}</p> : this.props.children;
  }
}

/** Roughly how high a group is, so that the scroll bar is right before the group was ever laid out. */
function estimatedHeight({ blocks }: Group, fontSize: number, lineHeight: number): number {
  const perLine = Math.floor(700 / fontSize);
  return blocks.reduce((height, { source }) => {
    const lines = source
      .split('\n')
      .reduce((sum, line) => sum + Math.max(1, Math.ceil(line.length / perLine)), 0);
    return height + lines * lineHeight + 12;
  }, 0);
}

const GroupView = memo(function GroupView({
  group,
  links,
  fontSize,
  lineHeight,
}: {
  group: Group;
  links: Links;
  fontSize: number;
  lineHeight: number;
}) {
  const size = group.full ? `auto ${estimatedHeight(group, fontSize, lineHeight)}px` : undefined;
  return (
    <div className={styles.group} style={size ? { containIntrinsicSize: size } : undefined}>
      {group.blocks.map((block) => (
        <SourceOnFailure key={block.at} source={block.source}>
          <BlockView block={block} links={links} />
        </SourceOnFailure>
      ))}
    </div>
  );
});

function StreamMarkdown({
  content,
  isVerySmallScreen,
  textColor,
  fontSize: givenSize,
  linkColorInput,
  mode = 'normal',
  deferMermaidRender: arriving = false,
}: StreamMarkdownProps) {
  const [text] = useState(() => new StreamingText());
  const { groups, links } = text.read(content);
  const colors = useThemeColorsSafe();
  const linkColor = linkColorInput || colors.LINK_1 || '#0070f3';
  const fontSize = resolveFontSize(givenSize ?? undefined);
  const lineHeight = Math.round(fontSize * 1.7);

  const look = useMemo<Look>(
    () => ({
      isVerySmallScreen,
      mode,
      arriving,
      tokens: buildCodeBlockTokens({
        background: colors.BG_3,
        text: textColor || colors.TEXT_1,
        muted: colors.TEXT_3,
        action: linkColor,
      }),
      metrics: getCodeBlockMetrics(fontSize, isVerySmallScreen),
    }),
    [isVerySmallScreen, mode, arriving, colors, textColor, linkColor, fontSize],
  );

  const variables = {
    fontSize,
    lineHeight: `${lineHeight}px`,
    '--markdown-text': textColor || 'var(--c-text-1)',
    '--markdown-link': linkColor,
  };
  return (
    <LookContext value={look}>
      <div className={styles.markdown} style={variables}>
        {groups.map((group, index) => (
          <GroupView key={index} {...{ group, links, fontSize, lineHeight }} />
        ))}
      </div>
    </LookContext>
  );
}

const INPUTS = [
  'content',
  'isVerySmallScreen',
  'textColor',
  'fontSize',
  'linkColorInput',
  'mode',
  'deferMermaidRender',
] as const satisfies readonly (keyof StreamMarkdownProps)[];

/** Draws markdown that may still be arriving. Redraws when one of its inputs changes, whatever else it is given. */
export const StreamMarkdownWrapper = memo(StreamMarkdown, (before, after) =>
  INPUTS.every((name) => Object.is(before[name], after[name])),
);
