import { memo } from 'react';
import { CodeOrDiagram, renderBlocks, languageOf } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { Formula } from './Formula';
import { ListBlock } from './list';
import { isEscapedBracket } from './formula-syntax';
import styles from './markdown.module.css';
import { mayContainReferences, NO_LINKS, parseBlocks, type Links } from './parse';
import type { Block } from './split-blocks';
import { TableBlock } from './table';

const OPENING_FENCE = /^( *)(`+|~+)([^\n]*)(?:\n|$)/;

function FencedBlock({
  source,
  isOpen,
  isStreaming,
}: {
  source: string;
  isOpen: boolean;
  isStreaming: boolean;
}) {
  const [opening = '', indent = '', fence = '', info] = OPENING_FENCE.exec(source) ?? [];
  let code = source.slice(opening.length);
  if (!isOpen) code = code.slice(0, Math.max(0, code.lastIndexOf('\n')));
  // Removes a partially received closing fence.
  else if (isStreaming) code = code.replace(new RegExp(`\\n${fence[0]}{1,${fence.length}}$`), '');
  if (indent) code = code.replace(new RegExp(`^ {1,${indent.length}}`, 'gm'), '');
  return <CodeOrDiagram code={code} language={languageOf(info)} complete={!isOpen} />;
}

function FormulaBlock({ source, isOpen }: { source: string; isOpen: boolean }) {
  const tex = source.trim().replace(/^(?:\$\$|\\\[)|(?:\$\$|\\\])$/g, '');
  return isOpen ? <div className={styles.formulaSource}>{tex}</div> : <Formula tex={tex.trim()} display />;
}

interface BlockProps {
  block: Block;
  links: Links;
  /** The text is still streaming and this is its last block. */
  isStreaming: boolean;
}

export const BlockView = memo(function BlockView({ block, links, isStreaming }: BlockProps) {
  const { kind, source, isOpen, cuts } = block;
  // New link definitions only re-render blocks that may refer to them.
  const usedLinks = links !== NO_LINKS && kind !== 'code' && mayContainReferences(source) ? links : NO_LINKS;
  switch (kind) {
    case 'code':
      return <FencedBlock source={source} isOpen={isOpen} isStreaming={isStreaming} />;
    case 'formula':
      if (!isOpen && isEscapedBracket(source)) return renderBlocks(parseBlocks(source, usedLinks));
      return <FormulaBlock source={source} isOpen={isOpen} />;
    case 'table':
      return <TableBlock source={source} cuts={cuts} links={usedLinks} isStreaming={isStreaming} />;
    case 'list':
      return <ListBlock source={source} cuts={cuts} links={usedLinks} isStreaming={isStreaming} />;
    case 'text':
      return renderBlocks(parseBlocks(isStreaming ? closeOpenMarks(source) : source, usedLinks));
  }
});
