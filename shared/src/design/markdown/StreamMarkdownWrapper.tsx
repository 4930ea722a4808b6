import { memo, useMemo, useState } from 'react';
import { useThemeColorsSafe } from '@/design/theme/theme-context';
import { copySelected } from './copy-selection';
import { Chapter } from './groups';
import { ArrivingContext, LookContext, type Look } from './look';
import styles from './markdown.module.css';
import { useOutsideLinks } from './links';
import { buildCodeBlockTokens, getCodeBlockMetrics, resolveFontSize } from './settings';
import { StreamingText } from './streaming-text';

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
  const { chapters, links } = text.read(content);
  const outsideLinks = useOutsideLinks();
  const colors = useThemeColorsSafe();
  const linkColor = linkColorInput || colors.LINK_1 || '#0070f3';
  const fontSize = resolveFontSize(givenSize ?? undefined);
  const lineHeight = Math.round(fontSize * 1.7);

  const look = useMemo<Look>(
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
    <LookContext value={look}>
      <ArrivingContext value={arriving}>
        <div className={styles.markdown} style={variables} onCopy={copySelected} {...outsideLinks}>
          {chapters.map((groups, index) => (
            <Chapter
              key={index}
              groups={groups}
              links={links}
              arriving={arriving && index === chapters.length - 1}
            />
          ))}
        </div>
      </ArrivingContext>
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
