import { KbButton, KbCard, KbCardHeader, KbIcon, KbStateInline } from '../kit';
import type { KbNavGroup } from '../view/groups';
import { isIndexPagePath, navKey } from '../view/tree';
import styles from './overview.module.css';
import type { KbOverviewPageProps } from './props';

const MAX_PAGES = 3;

interface Props extends Pick<KbOverviewPageProps, 'task' | 'running' | 'onNavigate' | 'onOpenPage'> {
  groups: readonly KbNavGroup[];
}

function emptyTexts({ running, task }: Pick<Props, 'running' | 'task'>) {
  if (!running)
    return {
      title: '还没有内容',
      description: '完成一次建立企业档案后，这里会出现按业务主题整理的目录。',
    };
  return task?.stage === 'synthesize'
    ? { title: '知识目录正在更新', description: '知识页面已经发布，目录马上就会出现。' }
    : { title: '正在整理知识目录', description: '页面发布后会按业务主题出现在这里。' };
}

/** The directory's top-level folders, each with its first pages. */
export const DirectoryCard = ({ groups, onNavigate, onOpenPage, ...state }: Props) => (
  <KbCard padded>
    <KbCardHeader
      title="知识目录"
      subtitle="按业务主题整理，和官网结构不必一致"
      actions={<KbButton label="浏览知识目录" variant="ghost" small onPress={() => onNavigate('wiki')} />}
    />
    {groups.length ? (
      <ul className={styles.groups}>
        {groups.map(({ key, name, pages }) => {
          const indexPage = pages.find(({ path }) => isIndexPagePath(path)) ?? pages[0];
          const others = pages.filter(({ path }) => !isIndexPagePath(path)).slice(0, MAX_PAGES);
          return (
            <li key={key}>
              <KbIcon name="folder" />
              <div>
                <button type="button" onClick={() => indexPage && onOpenPage(indexPage.path)}>
                  {name}
                </button>
                <p>
                  {others.map(({ path, title, displayName }) => (
                    <button key={path} type="button" className="sw-one-line" onClick={() => onOpenPage(path)}>
                      {title || displayName || navKey(path)}
                    </button>
                  ))}
                </p>
              </div>
              <small>{pages.length} 页</small>
            </li>
          );
        })}
      </ul>
    ) : (
      <KbStateInline {...emptyTexts(state)} />
    )}
  </KbCard>
);
