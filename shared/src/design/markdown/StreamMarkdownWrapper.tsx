import { memo, useMemo, useState } from 'react';
import { useThemeColorsSafe } from '@/design/theme/use-theme';
import { copySelected } from './copy-selection';
import { Chapter } from './Chapter';
import { StreamingContext, MarkdownStyleContext, type MarkdownStyle } from './markdown-style';
import styles from './markdown.module.css';
import { useExternalLinks } from './links';
import { buildCodeBlockTokens, getCodeBlockMetrics, resolveFontSize } from './settings';
import { StreamingText } from './streaming-text';

export interface StreamMarkdownProps {
  /** Markdown, possibly incomplete. */
  content: string;
  isVerySmallScreen: boolean;
  textColor?: string | undefined;
  fontSize?: number | string | undefined;
  linkColorInput?: string | undefined;
  mode?: 'normal' | 'sharing' | undefined;
  /** The text is still streaming; diagrams are rendered when it is complete. */
  deferMermaidRender?: boolean | undefined;
}

function StreamMarkdown({
  content,
  isVerySmallScreen,
  textColor,
  fontSize: givenSize,
  linkColorInput,
  mode = 'normal',
  deferMermaidRender: isStreaming = false,
}: StreamMarkdownProps) {
  const [text] = useState(() => new StreamingText());
  const { chapters, links } = text.read(content);
  const externalLinkHandlers = useExternalLinks();
  const colors = useThemeColorsSafe();
  const linkColor = linkColorInput || colors.LINK_1 || '#0070f3';
  const fontSize = resolveFontSize(givenSize ?? undefined);
  const lineHeight = Math.round(fontSize * 1.7);

  const markdownStyle = useMemo<MarkdownStyle>(
    () => ({
      isVerySmallScreen,
      mode,
      fontSize,
      tokens: buildCodeBlockTokens({
        background: colors.BG_3,
        text: textColor || colors.TEXT_1,
        muted: colors.TEXT_3,
        action: linkColor,
      }),
      metrics: getCodeBlockMetrics(fontSize, isVerySmallScreen),
    }),
    [isVerySmallScreen, mode, colors, textColor, linkColor, fontSize],
  );

  const variables = useMemo(
    () => ({
      fontSize,
      lineHeight: `${lineHeight}px`,
      '--markdown-text': textColor || 'var(--c-text-1)',
      '--markdown-link': linkColor,
    }),
    [fontSize, lineHeight, textColor, linkColor],
  );
  return (
    <MarkdownStyleContext value={markdownStyle}>
      <StreamingContext value={isStreaming}>
        <div className={styles.markdown} style={variables} onCopy={copySelected} {...externalLinkHandlers}>
          {chapters.map((groups, index) => (
            <Chapter
              key={index}
              groups={groups}
              links={links}
              isStreaming={isStreaming && index === chapters.length - 1}
            />
          ))}
        </div>
      </StreamingContext>
    </MarkdownStyleContext>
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

/** Renders markdown, also while it is streaming. Only the props in `INPUTS` cause a new render. */
export const StreamMarkdownWrapper = memo(StreamMarkdown, (before, after) =>
  INPUTS.every((name) => Object.is(before[name], after[name])),
);
