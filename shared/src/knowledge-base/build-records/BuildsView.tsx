import { useState } from 'react';
import { LoadFailure } from '@/design/controls/loading';
import { showGlobalToast } from '@/design/theme';
import { failureText } from '../api/failure-text';
import { KbKnowledgeVersionHistory } from '../history/KbKnowledgeVersionHistory';
import { KbButton, KbPageHead, KbSkeleton, KbStateCard } from '../kit';
import type { PageOpeners } from '../view/navigate';
import { LatestTask } from './LatestTask';
import { TaskRow } from './TaskRow';
import styles from './records.module.css';
import { useTasks } from './use-tasks';

const LOAD_FAILED_TEXT = '整理记录读取失败';

/** Lists the builds and other changes of the knowledge base. */
export function BuildsView(openers: PageOpeners) {
  const { tasks, failure, isLoading, retry, lastFailure } = useTasks();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    if (isRefreshing) return;
    setIsRefreshing(true);
    const isLoaded = await retry();
    setIsRefreshing(false);
    if (isLoaded) showGlobalToast('整理记录已刷新', 'success');
    else showGlobalToast(failureText(lastFailure(), LOAD_FAILED_TEXT), 'error');
  };
  const latest = tasks.find(({ revisionOnly }) => !revisionOnly);
  return (
    <>
      <KbPageHead
        eyebrow="整理记录"
        title="企业档案最近一次变化是什么时候"
        subtitle="每次读官网或补充内容都会留下一条记录。"
        actions={
          <>
            <KbKnowledgeVersionHistory {...openers} onRestored={() => void refresh()} />
            <KbButton
              icon="refresh"
              label="刷新"
              loading={isRefreshing}
              loadingLabel="刷新中…"
              style={{ minWidth: 88 }}
              onPress={refresh}
            />
          </>
        }
      />
      {failure ? <LoadFailure text={failureText(failure, LOAD_FAILED_TEXT)} onRetry={refresh} /> : null}
      {isLoading && !tasks.length ? (
        <div className={styles.waiting} role="status" aria-label="正在读取整理记录">
          <KbSkeleton variant="title" />
          <KbSkeleton />
          <KbSkeleton variant="block" />
        </div>
      ) : null}
      {!isLoading && !failure && !tasks.length ? (
        <KbStateCard
          icon="history"
          title="还没有整理记录"
          description="第一次整理完成后，这里会显示时间与结果。"
        />
      ) : null}
      {latest ? <LatestTask task={latest} /> : null}
      {tasks.length ? (
        <section className={styles.history} aria-label="历史整理">
          <header>
            <h2>历史整理</h2>
            <small>最近 {tasks.length} 次</small>
          </header>
          <ol>
            {tasks.map((task) => (
              <TaskRow key={task.taskId} task={task} {...openers} />
            ))}
          </ol>
        </section>
      ) : null}
    </>
  );
}
