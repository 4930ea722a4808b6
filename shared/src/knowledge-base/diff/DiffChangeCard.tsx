/*
 * Renders one change of a version comparison as a list item: a numbered badge, a title, a hint and
 * the markdown concerned. The wording takes the view of a restore that has not happened yet, so
 * "add" means text that the current version lacks. The kind of the block selects the texts and
 * decides between one side and two.
 */
import { KbBadge } from '../kit';
import { KbMarkdown } from '../markdown/KbMarkdown';
import styles from './change-card.module.css';
import type { DiffChangeBlock } from './changes';

/**
 * The first text is for a change without a heading, the second follows the quoted section name;
 * titleOf relies on this order.
 */
const TITLES = {
  add: ['会补回一段内容', '这一节会补回内容'],
  remove: ['会删掉一段内容', '这一节会删掉内容'],
  replace: ['有一处内容会变', '这一节的内容会变'],
} as const;
function titleOf({ kind, section }: DiffChangeBlock): string {
  const [plain, inSection] = TITLES[kind];
  return section ? `「${section}」${inSection}` : plain;
}
const hintOf = (kind: DiffChangeBlock['kind'], versionNo: number): string =>
  ({
    add: '当前版本里没有这段内容，恢复后会补回来。',
    remove: '当前版本里有这段内容，恢复后会移除。',
    replace: `恢复后，这里会变回版本 ${versionNo} 的内容。`,
  })[kind];

interface DiffChangeCardProps {
  block: DiffChangeBlock;
  index: number;
  /** The version that would be restored. */
  versionNo: number;
}

/** One change that restoring a version would make. */
export function DiffChangeCard({ block, index, versionNo }: DiffChangeCardProps) {
  // Checking the kind also narrows the type: a replacement has beforeMarkdown and afterMarkdown,
  // the other kinds a single markdown. The index counts from 0, the badge from 1.
  return (
    <li className={styles['card']}>
      <header>
        <KbBadge label={`变化 ${index + 1}`} />
        <strong>{titleOf(block)}</strong>
        <p>{hintOf(block.kind, versionNo)}</p>
      </header>
      {block.kind === 'replace' ? (
        <div className={styles['sides']}>
          <Side label="当前内容" markdown={block.beforeMarkdown} />
          <Side label="恢复后" markdown={block.afterMarkdown} isNew />
        </div>
      ) : (
        <Side
          label={block.kind === 'add' ? `版本 ${versionNo} 里的内容` : '当前版本里的内容'}
          markdown={block.markdown}
          isNew={block.kind === 'add'}
        />
      )}
    </li>
  );
}

/**
 * Undefined leaves the attribute out, whereas React would write false as data-new="false", which a
 * selector for the bare attribute would still match.
 */
const Side = ({ label, markdown, isNew }: { label: string; markdown: string; isNew?: boolean }) => (
  <section className={styles['side']} data-new={isNew || undefined}>
    <h3>{label}</h3>
    <div>
      <KbMarkdown markdown={markdown} density="chat" />
    </div>
  </section>
);
