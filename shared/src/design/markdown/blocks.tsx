import { createElement, Fragment, useContext, type ReactNode } from 'react';
import type { Token, Tokens } from 'marked';
import { CodeBlock } from './CodeBlock';
import { readHtmlTable, type HtmlTable } from './html-table';
import { MAX_DEPTH, renderInlineTokens, parseHtmlText } from './inline';
import { StreamingContext, useMarkdownStyle } from './markdown-style';
import styles from './markdown.module.css';
import { renderLink } from './links';
import { MermaidDiagram } from './MermaidDiagram';
import { parseInline } from './parse';
import { sourceNumber } from './references';
import type { Align } from './table-row';

/** Fenced code, rendered as a code block or a mermaid diagram. */
export function CodeOrDiagram({
  code,
  language,
  complete,
}: {
  code: string;
  language: string;
  complete: boolean;
}) {
  const { tokens, metrics } = useMarkdownStyle();
  if (language.toLowerCase() === 'mermaid') return <Diagram code={code} complete={complete} />;
  return <CodeBlock content={code} language={language} tokens={tokens} metrics={metrics} />;
}

function Diagram({ code, complete }: { code: string; complete: boolean }) {
  const { isVerySmallScreen } = useMarkdownStyle();
  const isStreaming = useContext(StreamingContext);
  if (!complete && isStreaming)
    return (
      <div className={styles.diagramPlaceholder} aria-busy="true">
        图表加载中…
      </div>
    );
  return (
    <div className={styles.diagram}>
      <MermaidDiagram content={code} isVerySmallScreen={isVerySmallScreen} deferRender={isStreaming} />
    </div>
  );
}

/** The language: the first word after the fence. */
export const languageOf = (info: string | undefined): string => info?.trim().split(/\s+/)[0] ?? '';

export const renderListItems = ({ items }: Tokens.List, depth: number): ReactNode =>
  items.map((item, index) => (
    <li key={index} {...(item.task ? { className: styles.task } : {})}>
      {renderBlocks(item.tokens, depth + 1)}
    </li>
  ));

function Cells({ cells, element }: { cells: Tokens.TableCell[]; element: 'th' | 'td' }) {
  return cells.map(({ tokens, align }, index) =>
    createElement(element, { key: index, style: alignment(align ?? undefined) }, renderInlineTokens(tokens)),
  );
}
export const alignment = (align: Align) => (align && align !== 'left' ? { textAlign: align } : undefined);

function renderHtmlText(html: string): ReactNode {
  const tokens = parseHtmlText(html);
  return tokens.length ? <p>{renderInlineTokens(tokens)}</p> : null;
}

const HtmlTableView = ({ rows }: Pick<HtmlTable, 'rows'>) => (
  <div className={styles.tableScroll}>
    <table>
      <tbody>
        {rows.map((cells, row) => (
          <tr key={row}>
            {cells.map(({ content, isHead, colSpan, rowSpan }, index) =>
              createElement(
                isHead ? 'th' : 'td',
                { key: index, colSpan, rowSpan },
                renderInlineTokens(parseInline(content)),
              ),
            )}
          </tr>
        ))}
      </tbody>
    </table>
  </div>
);

/** Shows the numbered sources at the end of an answer. Other link definitions are not rendered. */
function renderSource({ tag, href, title }: Tokens.Def): ReactNode {
  const number = sourceNumber(tag);
  return (
    number && (
      <>
        {number} {renderLink(href, title || href)}
      </>
    )
  );
}

function renderBlock(token: Tokens.Generic, key: number, depth: number): ReactNode {
  if (depth > MAX_DEPTH) return token.raw;
  switch (token.type) {
    case 'heading':
      return token.tokens?.length
        ? createElement(`h${token['depth']}`, { key }, renderInlineTokens(token.tokens))
        : null;
    case 'paragraph':
      return <p key={key}>{renderInlineTokens(token.tokens)}</p>;
    case 'text':
      return (
        <span key={key} className={styles.lines}>
          {renderInlineTokens(token.tokens ?? [token], depth)}
        </span>
      );
    case 'code':
      return <CodeOrDiagram key={key} code={token['text']} language={languageOf(token['lang'])} complete />;
    case 'blockquote':
      return <blockquote key={key}>{renderBlocks(token.tokens, depth + 1)}</blockquote>;
    case 'list': {
      const list = token as Tokens.List;
      return list.ordered ? (
        <ol key={key} start={Number(list.start) || 1}>
          {renderListItems(list, depth)}
        </ol>
      ) : (
        <ul key={key}>{renderListItems(list, depth)}</ul>
      );
    }
    case 'table': {
      const { header, rows } = token as Tokens.Table;
      return (
        <div key={key} className={styles.tableScroll}>
          <table>
            <thead>
              <tr>
                <Cells cells={header} element="th" />
              </tr>
            </thead>
            <tbody>
              {rows.map((row, index) => (
                <tr key={index}>
                  <Cells cells={row} element="td" />
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      );
    }
    case 'hr':
      return <hr key={key} />;
    case 'html': {
      const table = readHtmlTable(token.raw);
      return (
        <Fragment key={key}>
          {renderHtmlText(table ? table.others : token.raw)}
          {table ? <HtmlTableView rows={table.rows} /> : null}
        </Fragment>
      );
    }
    case 'def': {
      const source = renderSource(token as Tokens.Def);
      return source && <p key={key}>{source}</p>;
    }
    case 'checkbox':
      return renderInlineTokens([token]);
    default:
      return null;
  }
}

export const renderBlocks = (tokens: readonly Token[] = [], depth = 0): ReactNode =>
  tokens.map((token, index) => renderBlock(token, index, depth));
