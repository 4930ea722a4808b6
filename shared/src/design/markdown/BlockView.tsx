import { memo } from 'react';
import { CodeOrDiagram, drawBlocks, languageOf } from './blocks';
import { closeOpenMarks } from './close-open-marks';
import { Formula } from './Formula';
import { ListBlock } from './list';
import { isInBrackets } from './formula-syntax';
import styles from './markdown.module.css';
import { mayRefer, NO_LINKS, parseBlocks, type Links } from './parse';
import type { Block } from './split-blocks';
import { TableBlock } from './table';

const OPENING_FENCE = /^( *)(`+|~+)([^\n]*)(?:\n|$)/;

function FencedBlock({ source, open, arriving }: { source: string; open: boolean; arriving: boolean }) {
  const [opening = '', indent = '', fence = '', info] = OPENING_FENCE.exec(source) ?? [];
  let code = source.slice(opening.length);
  if (!open) code = code.slice(0, Math.max(0, code.lastIndexOf('\n')));
  // The closing fence may have arrived by half.
  else if (arriving) code = code.replace(new RegExp(`\\n${fence[0]}{1,${fence.length}}$`), '');
  if (indent) code = code.replace(new RegExp(`^ {1,${indent.length}}`, 'gm'), '');
  return <CodeOrDiagram code={code} language={languageOf(info)} complete={!open} />;
}

function FormulaBlock({ source, open }: { source: string; open: boolean }) {
  const tex = source.trim().replace(/^(?:\$\$|\\\[)|(?:\$\$|\\\])$/g, '');
  return open ? <div className={styles.formulaSource}>{tex}</div> : <Formula tex={tex.trim()} display />;
}

interface BlockProps {
  block: Block;
  links: Links;
  /** The block ends the text, and more of it is coming. */
  arriving: boolean;
}

export const BlockView = memo(function BlockView({ block, links, arriving }: BlockProps) {
  const { kind, source, open, cuts } = block;
  // Only what may refer to an address defined elsewhere is drawn again when one arrives.
  const known = links !== NO_LINKS && kind !== 'code' && mayRefer(source) ? links : NO_LINKS;
  switch (kind) {
    case 'code':
      return <FencedBlock source={source} open={open} arriving={arriving} />;
    case 'formula':
      if (!open && isInBrackets(source)) return drawBlocks(parseBlocks(source, known));
      return <FormulaBlock source={source} open={open} />;
    case 'table':
      return <TableBlock source={source} cuts={cuts} links={known} arriving={arriving} />;
    case 'list':
      return <ListBlock source={source} cuts={cuts} links={known} arriving={arriving} />;
    case 'text':
      return drawBlocks(parseBlocks(arriving ? closeOpenMarks(source) : source, known));
  }
});
