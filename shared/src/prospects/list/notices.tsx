import { useIsGuest } from '@/core/auth';
import { Button } from '@/design/controls/button';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { GuestNotice } from '@/design/screen';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import styles from './list.module.css';
import type { CompanyCardListProps } from './props';
import type { ListLoads } from './use-list-loads';

export const NONE_MATCHES = '未找到匹配的潜客，请调整筛选或搜索条件。';
const NOT_READ = '潜客列表加载失败';

/** Shown above a list that may be outdated or incomplete. */
export function FailureNotice({ isEmpty, loads }: { isEmpty: boolean; loads: ListLoads }) {
  const outdatedText = loads.isComplete ? '未能更新，显示的是上次的内容' : '只读到一部分潜客';
  return (
    <LoadFailure className={styles.stale} text={isEmpty ? NOT_READ : outdatedText} onRetry={loads.retry} />
  );
}

interface EmptyListProps {
  list: CompanyCardListProps;
  isFiltered: boolean;
  loads: ListLoads;
}

/** The content of an empty list: loading, failure, sign-in or a notice. */
export function EmptyList({ list, isFiltered, loads }: EmptyListProps) {
  const isGuest = useIsGuest();
  if (loads.isBootstrapping) return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  if (isGuest && !list.inChatCard && !list.externalList) return <GuestNotice text="登录后查看你的潜客" />;
  if (loads.hasFailed) return <LoadFailure fills text={NOT_READ} onRetry={loads.retry} />;
  // Matching companies may still be loading.
  if (loads.isGrowing) return <LoadingComponent isModal={false} displayText="潜客加载中..." />;
  if (list.emptyContent) return list.emptyContent;
  if (isFiltered) return <EmptyNotice text={NONE_MATCHES} />;
  // The round's header already explains the empty round.
  if (list.inChatCard) return null;
  if (list.trashMode) return <EmptyNotice text="回收站为空" />;
  if (list.emptyText) return <EmptyNotice text={list.emptyText} />;
  return (
    <EmptyNotice text="暂时还没发现潜客，快去'对话'中发掘吧。">
      {list.pickerMode ? null : (
        <Button size="small" onClick={() => navigation.navigate(NAVIGATION_ROUTES.CHAT)}>
          去对话
        </Button>
      )}
    </EmptyNotice>
  );
}
