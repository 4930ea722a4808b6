import { memo, useEffect, useMemo, type KeyboardEvent, type ReactNode } from 'react';
import { copyTable, copySelected } from '@/design/markdown/copy-selection';
import type { KbInlinePart } from './inline';
import styles from './markdown.module.css';
import { parseKnowledgeMarkdown, type KbMarkdownBlock } from './parse';
import { KbRemoteImage } from './pictures/KbRemoteImage';
import type { KbMarkdownProps } from './props';

type LinkHandlers = Pick<KbMarkdownProps, 'onLinkPress' | 'onPagePress'>;
type BodyProps = Omit<KbMarkdownProps, 'markdown' | 'onParsed'> & { blocks: readonly KbMarkdownBlock[] };

/** Renders a page's text. Memoized: pass stable functions. */
export const KbMarkdown = memo(function KbMarkdown({ markdown, onParsed, ...props }: KbMarkdownProps) {
  const { blocks, headings } = useMemo(() => parseKnowledgeMarkdown(markdown), [markdown]);
  useEffect(() => onParsed?.(headings), [headings, onParsed]);
  return <KbMarkdownBody blocks={blocks} {...props} />;
});

/** Renders the blocks. Adjacent list items become one list. */
function KbMarkdownBody({ blocks, density = 'article', ...props }: BodyProps) {
  const elements: ReactNode[] = [];
  for (const [index, block] of blocks.entries()) {
    if (block.kind !== 'li') elements.push(<Block key={index} block={block} {...props} />);
    else if (blocks[index - 1]?.kind !== 'li') {
      const end = blocks.findIndex(({ kind }, next) => next > index && kind !== 'li');
      const items = blocks.slice(index, end < 0 ? undefined : end);
      elements.push(<List key={index} items={items} {...props} />);
    }
  }
  return (
    <div className={styles.text} data-density={density} onCopy={copySelected}>
      {elements}
    </div>
  );
}

const List = ({ items, ...handlers }: LinkHandlers & { items: readonly KbMarkdownBlock[] }) => (
  <ul>
    {items.map((item, index) => (
      // The text only changes as a whole, so indexes are stable keys.
      <li key={index}>{item.kind === 'li' ? <KbInline parts={item.inline} {...handlers} /> : null}</li>
    ))}
  </ul>
);

function Block({
  block,
  renderAssetImage,
  ...handlers
}: Omit<BodyProps, 'blocks' | 'density'> & { block: KbMarkdownBlock }) {
  switch (block.kind) {
    case 'heading': {
      const Heading = `h${block.level}` as 'h1';
      return (
        <Heading id={block.id} data-kb-heading={block.level}>
          <KbInline parts={block.inline} {...handlers} />
        </Heading>
      );
    }
    case 'code':
      return (
        <pre>
          <code>{block.text}</code>
        </pre>
      );
    case 'table':
      return <Table rows={block.rows} {...handlers} />;
    case 'assetImage':
      return <Figure caption={block.alt}>{renderAssetImage?.(block.path, block.alt)}</Figure>;
    case 'image':
      return (
        <Figure caption={block.alt}>
          <KbRemoteImage url={block.url} alt={block.alt} />
        </Figure>
      );
    case 'quote':
      return block.lines.length ? (
        <blockquote>
          {block.lines.map((line, index) => (
            <p key={index}>
              <KbInline parts={line} {...handlers} />
            </p>
          ))}
        </blockquote>
      ) : null;
    case 'hr':
      return <hr />;
    default:
      return (
        <p>
          <KbInline parts={block.inline} {...handlers} />
        </p>
      );
  }
}

const Figure = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <figure>
    {children}
    {caption ? <figcaption>{caption}</figcaption> : null}
  </figure>
);

function Table({ rows, ...handlers }: LinkHandlers & { rows: readonly KbInlinePart[][][] }) {
  const columns = Math.max(0, ...rows.map((row) => row.length));
  const isUneven = rows.some((row) => row.length < columns);
  return (
    // Copies one line per row, with tabs between the cells.
    <div className={styles.table} onCopy={copyTable}>
      <table style={{ minWidth: columns * 84 }} data-uneven={isUneven || undefined}>
        <tbody>
          {rows.map((row, index) => (
            <tr key={index}>
              {row.map((cell, column) => {
                const text = <KbInline parts={cell} {...handlers} />;
                return index ? (
                  <td key={column}>{text}</td>
                ) : (
                  <th key={column} scope="col">
                    {text}
                  </th>
                );
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/** Renders the parts of one line. Without `onPagePress`, links to pages are plain text. */
const KbInline = ({ parts, ...handlers }: LinkHandlers & { parts: readonly KbInlinePart[] }) =>
  parts.map((part, index) => <Part key={index} part={part} {...handlers} />);

function Part({ part, onLinkPress, onPagePress }: LinkHandlers & { part: KbInlinePart }) {
  switch (part.kind) {
    case 'strong':
      return <strong>{part.value}</strong>;
    case 'code':
      return <code>{part.value}</code>;
    case 'muted':
      return <span className={styles.muted}>{part.value}</span>;
    case 'page':
      return onPagePress ? <Link text={part.value} open={() => onPagePress(part.path)} /> : part.value;
    case 'link':
      return (
        <Link
          text={part.value}
          title={part.asset ? undefined : part.url}
          open={onLinkPress && (() => onLinkPress(part.url, part.asset))}
        />
      );
    default:
      return part.value;
  }
}

interface LinkProps {
  text: string;
  title?: string | undefined;
  open?: (() => void) | undefined;
}
function Link({ text, title, open }: LinkProps) {
  if (!open)
    return (
      <span className={styles.link} title={title}>
        {text}
      </span>
    );
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    event.stopPropagation();
    open();
  };
  return (
    <span role="link" tabIndex={0} className={styles.link} title={title} onClick={open} onKeyDown={onKeyDown}>
      {text}
    </span>
  );
}
