import { memo } from 'react';
import { GROWING_PIECE_STYLE } from './markdown-style';
import styles from './markdown.module.css';
import type { CodeBlockMetrics, CodeBlockTokens } from './settings';

const MIN_PIECE_LENGTH = 1500;

/** Splits long code at line ends, so that only the last piece of a growing block renders again. */
function cutLines(code: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  while (code.length - start > MIN_PIECE_LENGTH) {
    const end = code.indexOf('\n', start + MIN_PIECE_LENGTH) + 1;
    if (!end || end === code.length) break;
    pieces.push(code.slice(start, end));
    start = end;
  }
  const last = code.slice(start);
  // Browsers ignore a line break at the end of an element, so it is doubled.
  pieces.push(last.endsWith('\n') ? `${last}\n` : last);
  return pieces;
}

const Piece = memo(({ text, lineHeight, isLast }: { text: string; lineHeight: number; isLast: boolean }) => {
  const height = text.trimEnd().split('\n').length * lineHeight;
  return (
    <span
      className={styles.codePiece}
      style={isLast ? GROWING_PIECE_STYLE : { containIntrinsicSize: `auto ${height}px` }}
    >
      {text}
    </span>
  );
});
Piece.displayName = 'CodePiece';

export function CodeBlockLines({
  content,
  tokens,
  metrics,
}: {
  content: string;
  tokens: CodeBlockTokens;
  metrics: CodeBlockMetrics;
}) {
  return (
    <pre
      className={styles.codeLines}
      style={{ color: tokens.text, fontSize: metrics.fontSize, lineHeight: `${metrics.lineHeight}px` }}
    >
      <code>
        {cutLines(content.replace(/\r?\n$/, '')).map((piece, index, { length }) => (
          <Piece key={index} text={piece} lineHeight={metrics.lineHeight} isLast={index === length - 1} />
        ))}
      </code>
    </pre>
  );
}
