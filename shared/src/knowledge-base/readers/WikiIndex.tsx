/*
 * Groups the navigation entries and shows a card with rows for each group, or an explanation if
 * there are no pages. The scroll position passes through scrollTopRef, which the parent owns
 * because this component is unmounted while a page is open.
 */
import { File } from 'lucide-react';
import { useLayoutEffect, useMemo, type RefObject } from 'react';
import { ContentCard, ListRow, RowList } from '@/design/screen';
import { KbButton, KbPageHead, KbStateCard } from '../kit';
import { fmtMonthDay, numOf } from '../kit/text-formats';
import { groupNav } from '../view/groups';
import { openKb } from '../view/navigate';
import type { KbWikiPageProps } from './props';

interface WikiIndexProps extends Pick<KbWikiPageProps, 'nav' | 'statsSources' | 'scrollRef' | 'onOpenPage'> {
  /** The index's scroll position when a page was opened. */
  scrollTopRef: RefObject<number>;
}

/** Lists all pages by folder. */
export function WikiIndex({ nav, statsSources, scrollRef, onOpenPage, scrollTopRef }: WikiIndexProps) {
  // Articles scroll the same column, so without this the list would appear wherever the last page
  // left it. A layout effect sets the position before the browser paints.
  useLayoutEffect(() => {
    if (scrollRef.current) scrollRef.current.scrollTop = scrollTopRef.current;
  }, [scrollRef, scrollTopRef]);
  const open = (path: string) => {
    // Has to be saved before the page opens, because KbArticle sets the column back to 0 when it
    // mounts.
    scrollTopRef.current = scrollRef.current?.scrollTop ?? 0;
    onOpenPage(path);
  };
  const groups = useMemo(() => groupNav(nav), [nav]);
  // Counted from the groups, so the number in the subtitle matches the rows: groups of 3 and 2
  // pages give 5. Zero brings up NoPages.
  const count = groups.reduce((sum, { pages }) => sum + pages.length, 0);
  return (
    <>
      <KbPageHead
        eyebrow="知识目录"
        title="知识目录"
        subtitle={`像读一份内部 Wiki 一样读企业知识，随时能回到出处。共 ${count} 个页面。`}
      />
      {groups.map(({ key, name, pages }) => (
        <ContentCard key={key} title={name} actions={<small>{pages.length} 页</small>} holdsRows>
          <RowList label={name}>
            {pages.map(({ path, title, displayName, sourceCount, updatedAt }) => (
              <ListRow
                key={path}
                name={title || displayName || path}
                leading={<File size={16} color="var(--c-text-3)" aria-hidden />}
                second={`${numOf(sourceCount)} 处来源${updatedAt ? ` · 更新于 ${fmtMonthDay(updatedAt)}` : ''}`}
                onOpen={() => open(path)}
              />
            ))}
          </RowList>
        </ContentCard>
      ))}
      {count ? null : <NoPages hasSources={statsSources > 0} />}
    </>
  );
}

/**
 * Sources without pages point to the build records, where the user can see what happened; without
 * sources there is only a hint to build the archive first.
 */
const NoPages = ({ hasSources }: { hasSources: boolean }) =>
  hasSources ? (
    <KbStateCard
      icon="book"
      title="资料已收录但还没生成页面"
      description="上一次构建没有产出知识页面。看「整理记录」了解它停在哪一步。"
      actions={<KbButton label="看整理记录" onPress={() => openKb({ view: 'builds' })} />}
    />
  ) : (
    <KbStateCard
      icon="book"
      title="还没有采集到资料"
      description="完成一次建立企业档案后，官网与资料会被整理成知识页面。"
    />
  );
