import { memo, useEffect, useRef, useState, type ReactNode } from 'react';
import { CodeBlockLines } from './CodeBlockLines';
import { copyTextToClipboard } from './copy-text';
import styles from './markdown.module.css';
import { normalizeCodeLanguage, type CodeBlockMetrics, type CodeBlockTokens } from './settings';

interface FrameProps {
  tokens: CodeBlockTokens;
  metrics: CodeBlockMetrics;
  language?: string | null | undefined;
  onCopy?: (() => void) | undefined;
  copyLabel?: string;
  children?: ReactNode;
}

export function CodeBlockFrame({
  tokens,
  metrics,
  language,
  onCopy,
  copyLabel = '复制',
  children,
}: FrameProps) {
  const label = normalizeCodeLanguage(language);
  const { fontSize, paddingVertical, paddingHorizontal } = metrics;
  return (
    <div
      className={styles.codeFrame}
      style={{ background: tokens.background, borderRadius: metrics.borderRadius }}
    >
      {metrics.showHeader && (label || onCopy) && (
        <div
          className={styles.codeHeader}
          style={{
            fontSize: Math.max(10, fontSize - 1),
            lineHeight: `${Math.max(12, fontSize + 2)}px`,
            padding: `${Math.max(4, paddingVertical - 4)}px ${paddingHorizontal}px 0`,
          }}
        >
          {label && (
            <span className={styles.codeLanguage} style={{ color: tokens.muted }}>
              {label}
            </span>
          )}
          {onCopy && (
            <button
              type="button"
              className={styles.copy}
              data-no-picture
              style={{ color: tokens.action }}
              // Keeps the focus in the message box.
              onMouseDown={(event) => event.preventDefault()}
              onClick={onCopy}
            >
              {copyLabel}
            </button>
          )}
        </div>
      )}
      <div style={{ padding: `${paddingVertical}px ${paddingHorizontal}px` }}>{children}</div>
    </div>
  );
}

const COPIED_MS = 1500;

export const CodeBlock = memo(function CodeBlock({
  content,
  language,
  tokens,
  metrics,
}: {
  content: string;
  language?: string | null | undefined;
  tokens: CodeBlockTokens;
  metrics: CodeBlockMetrics;
}) {
  const [copied, setCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const copy = async () => {
    if (!(await copyTextToClipboard(content))) return;
    setCopied(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setCopied(false), COPIED_MS);
  };

  return (
    <CodeBlockFrame
      tokens={tokens}
      metrics={metrics}
      language={language}
      onCopy={() => void copy()}
      copyLabel={copied ? '已复制' : '复制'}
    >
      <CodeBlockLines content={content} tokens={tokens} metrics={metrics} />
    </CodeBlockFrame>
  );
});
