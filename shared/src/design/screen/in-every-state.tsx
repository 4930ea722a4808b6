import type { ReactNode } from 'react';
import type { ReadingState } from '@/core/reading';
import { Button } from '../controls/button';
import { EmptyNotice } from '../controls/loading';
import { Loaded } from './Loaded';

const retry = () => {};

/** Gallery states for loaded data: loaded, empty, signed out, loading, failed and outdated. */
export const inEveryState = <Entry,>(
  name: string,
  data: readonly Entry[],
  draw: (data: readonly Entry[]) => ReactNode,
  frame: (content: ReactNode) => ReactNode = (content) => content,
): Record<string, ReactNode> => {
  const read = (entries: readonly Entry[], failure: unknown = null) =>
    ({ state: 'data', data: entries, failure }) as const;
  const states: Record<string, ReadingState<readonly Entry[], unknown>> = {
    有内容: read(data),
    只有一条: read(data.slice(0, 1)),
    空: read([]),
    未登录: { state: 'signedOut', failure: { error: '', status: 401 } },
    加载中: { state: 'loading', failure: null },
    加载失败: { state: 'failed', failure: true },
    未能更新: read(data, true),
  };
  const empty = (
    <EmptyNotice text="还没有潜客，让助手按您的产品去找">
      <Button size="small">去找潜客</Button>
    </EmptyNotice>
  );
  return Object.fromEntries(
    Object.entries(states).map(([state, reading]) => [
      state,
      frame(
        <Loaded reading={{ ...reading, retry }} name={name} empty={empty}>
          {draw}
        </Loaded>,
      ),
    ]),
  );
};
