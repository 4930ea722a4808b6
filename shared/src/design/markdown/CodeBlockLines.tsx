import { memo } from 'react';
import { STILL_GROWS } from './look';
import styles from './markdown.module.css';
import type { CodeBlockMetrics, CodeBlockTokens } from './settings';

const PIECE = 1500;

/** Cuts long code at line ends, so that a growing block redraws and lays out only its last piece. */
function cutLines(code: string): string[] {
  const pieces: string[] = [];
  let start = 0;
  while (code.length - start > PIECE) {
    const end = code.indexOf('\n', start + PIECE) + 1;
    if (!end || end === code.length) break;
    pieces.push(code.slice(start, end));
    start = end;
  }
  const last = code.slice(start);
  // The line break that ends a box draws no line of its own.
  pieces.push(last.endsWith('\n') ? `${last}\n` : last);
  return pieces;
}

const Piece = memo(({ text, lineHeight, isLast }: { text: string; lineHeight: number; isLast: boolean }) => {
  const height = text.trimEnd().split('\n').length * lineHeight;
  return (
    <span
      className={styles.codePiece}
      style={isLast ? STILL_GROWS : { containIntrinsicSize: `auto ${height}px` }}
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
