import type { FileDirFacet, FileLibraryCounts } from '@/conversation/library/types';
import { GeneralHorizontalScrollView } from '@/design/controls/scroll';
import { KbIcon } from '../../kit';
import { formatCount } from '../../kit/file-formats';
import { SOURCE_ICONS } from '../file-display';
import styles from './folders.module.css';
import type { FileSource } from '../filters';

const FOLDER_DESCRIPTIONS = [
  ['kb', '档案文件', '网页、图片、资料与上传原件'],
  ['report', '报告', 'AI 生成并保存的 Markdown 报告'],
  ['attachment', '对话附件', '对话中上传的图片与文档'],
] as const;

interface SourceCardsProps {
  counts: FileLibraryCounts | undefined;
  chosen: FileSource;
  onChoose: (source: FileSource) => void;
}
/** A card for each source of files, which filters the list. */
export const SourceCards = ({ counts, chosen, onChoose }: SourceCardsProps) => (
  <div className={styles['sources']}>
    {FOLDER_DESCRIPTIONS.map(([source, title, description]) => {
      const total = counts?.[source];
      const count = total === undefined ? '—' : formatCount(total);
      return (
        <button
          key={source}
          type="button"
          className={styles['source']}
          data-source={source}
          aria-pressed={source === chosen}
          aria-label={`${title} · ${count}${total === undefined ? '' : ' 项'}`}
          onClick={() => onChoose(source)}
        >
          <i>
            <KbIcon name={SOURCE_ICONS[source] ?? 'file'} size={20} />
          </i>
          <strong>{title}</strong>
          <KbIcon name="chevron-right" size={16} />
          <b>
            {count}
            {total === undefined ? null : <small>项</small>}
          </b>
          <span>{description}</span>
        </button>
      );
    })}
  </div>
);

const DESCRIPTIONS: Record<string, string> = {
  site: '官网、产品页与公司资料',
  dir: '该目录下的文件',
  upload: '用户补充的档案文件',
};
interface KbFacetGridProps {
  facets: readonly FileDirFacet[];
  onSelect: (path: string) => void;
}
/** The folders of the knowledge base in one scrolling row. */
export const KbFacetGrid = ({ facets, onSelect }: KbFacetGridProps) =>
  facets.length ? (
    <GeneralHorizontalScrollView fadesOut contentContainerStyle={{ display: 'flex', gap: 12 }}>
      {facets.map(({ path, name, count, kind }) => (
        <button
          key={path}
          type="button"
          className={styles['folder']}
          aria-label={`${name}，${count} 项`}
          onClick={() => onSelect(path)}
        >
          <strong title={name}>{name}</strong>
          <small>{`${formatCount(count)} 项`}</small>
          <span>{DESCRIPTIONS[kind]}</span>
        </button>
      ))}
    </GeneralHorizontalScrollView>
  ) : null;
