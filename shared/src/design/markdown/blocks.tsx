import { createElement, Fragment, useContext, type ReactNode } from 'react';
import type { Token, Tokens } from 'marked';
import { CodeBlock } from './CodeBlock';
import { readHtmlTable, type HtmlTable } from './html-table';
import { DEEPEST, drawInline, parseHtmlText } from './inline';
import { ArrivingContext, useLook } from './look';
import styles from './markdown.module.css';
import { drawLink } from './links';
import { MermaidDiagram } from './MermaidDiagram';
import { parseInline } from './parse';
import { sourceNumber } from './references';
import type { Align } from './table-row';

/** Fenced code: a diagram, or a box with its language and a copy button. */
export function CodeOrDiagram({
  code,
  language,
  complete,
}: {
  code: string;
  language: string;
  complete: boolean;
}) {
  const { tokens, metrics } = useLook();
  if (language.toLowerCase() === 'mermaid') return <Diagram code={code} complete={complete} />;
  return <CodeBlock content={code} language={language} tokens={tokens} metrics={metrics} />;
}

function Diagram({ code, complete }: { code: string; complete: boolean }) {
  const { isVerySmallScreen } = useLook();
  const arriving = useContext(ArrivingContext);
  if (!complete && arriving)
    return (
      <div className={styles.diagramPlaceholder} aria-busy="true">
        图表加载中…
      </div>
    );
  return (
    <div className={styles.diagram}>
      <MermaidDiagram content={code} isVerySmallScreen={isVerySmallScreen} deferRender={arriving} />
    </div>
  );
}

/** The first word after the fence. */
export const languageOf = (info: string | undefined): string => info?.trim().split(/\s+/)[0] ?? '';

export const drawListItems = ({ items }: Tokens.List, depth: number): ReactNode =>
  items.map((item, index) => (
    <li key={index} {...(item.task ? { className: styles.task } : {})}>
      {drawBlocks(item.tokens, depth + 1)}
    </li>
  ));

function Cells({ cells, element }: { cells: Tokens.TableCell[]; element: 'th' | 'td' }) {
  return cells.map(({ tokens, align }, index) =>
    createElement(element, { key: index, style: alignment(align ?? undefined) }, drawInline(tokens)),
  );
}
export const alignment = (align: Align) => (align && align !== 'left' ? { textAlign: align } : undefined);

function drawHtmlText(html: string): ReactNode {
  const tokens = parseHtmlText(html);
  return tokens.length ? <p>{drawInline(tokens)}</p> : null;
}

const DrawnHtmlTable = ({ rows }: Pick<HtmlTable, 'rows'>) => (
  <div className={styles.tableScroll}>
    <table>
      <tbody>
        {rows.map((cells, row) => (
          <tr key={row}>
            {cells.map(({ content, isHead, colSpan, rowSpan }, at) =>
              createElement(
                isHead ? 'th' : 'td',
                { key: at, colSpan, rowSpan },
                drawInline(parseInline(content)),
              ),
            )}
          </tr>
        ))}
      </tbody>
    </table>
  </div>
);

/** The sources at the end of an answer are read as a list; other addresses defined by name are there for their links. */
function drawSource({ tag, href, title }: Tokens.Def): ReactNode {
  const number = sourceNumber(tag);
  return (
    number && (
      <>
        {number} {drawLink(href, title || href)}
      </>
    )
  );
}

function drawBlock(token: Tokens.Generic, key: number, depth: number): ReactNode {
  if (depth > DEEPEST) return token.raw;
  switch (token.type) {
    case 'heading':
      return token.tokens?.length
        ? createElement(`h${token['depth']}`, { key }, drawInline(token.tokens))
        : null;
    case 'paragraph':
      return <p key={key}>{drawInline(token.tokens)}</p>;
    case 'text':
      return (
        <span key={key} className={styles.lines}>
          {drawInline(token.tokens ?? [token], depth)}
        </span>
      );
    case 'code':
      return <CodeOrDiagram key={key} code={token['text']} language={languageOf(token['lang'])} complete />;
    case 'blockquote':
      return <blockquote key={key}>{drawBlocks(token.tokens, depth + 1)}</blockquote>;
    case 'list': {
      const list = token as Tokens.List;
      return list.ordered ? (
        <ol key={key} start={Number(list.start) || 1}>
          {drawListItems(list, depth)}
        </ol>
      ) : (
        <ul key={key}>{drawListItems(list, depth)}</ul>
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
          {drawHtmlText(table ? table.others : token.raw)}
          {table ? <DrawnHtmlTable rows={table.rows} /> : null}
        </Fragment>
      );
    }
    case 'def': {
      const source = drawSource(token as Tokens.Def);
      return source && <p key={key}>{source}</p>;
    }
    case 'checkbox':
      return drawInline([token]);
    default:
      return null;
  }
}

export const drawBlocks = (tokens: readonly Token[] = [], depth = 0): ReactNode =>
  tokens.map((token, index) => drawBlock(token, index, depth));
