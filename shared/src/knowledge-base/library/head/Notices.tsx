import { KbButton, KbNoticeStrip } from '../../kit';
import { folderName } from '../filters';
import type { FileLibrary } from '../use-file-library';

/** Notices about active filters and files that could not be loaded. */
export function Notices({ library }: { library: FileLibrary }) {
  const { filters, warnings, changeFilters } = library;
  const reasons = warnings.map(({ reason }) => reason?.trim()).filter(Boolean);
  return (
    <>
      {filters.dir ? (
        <KbNoticeStrip
          tone="neutral"
          icon="folder"
          text={`仅显示：${folderName(filters.dir, library.facets)}`}
          action={<KbButton small label="清除目录筛选" onPress={() => changeFilters({ dir: null })} />}
        />
      ) : null}
      {filters.favoriteOnly ? (
        <KbNoticeStrip
          tone="neutral"
          icon="star"
          text="仅显示已收藏的文件"
          action={<KbButton small label="清除筛选" onPress={() => changeFilters({ favoriteOnly: false })} />}
        />
      ) : null}
      {warnings.length ? (
        <KbNoticeStrip text={reasons.join('；') || '档案文件暂时读取失败，报告与对话附件仍可用'} />
      ) : null}
    </>
  );
}
