import type { ReactNode } from 'react';
import { Button } from '../controls/button';
import { EmptyNotice } from '../controls/loading';
import { Loaded } from './Loaded';

const retry = () => {};

/** Gallery states for loaded data: loaded, empty, loading, failed and outdated. */
export const inEveryState = <Entry,>(
  name: string,
  data: readonly Entry[],
  draw: (data: readonly Entry[]) => ReactNode,
  frame: (content: ReactNode) => ReactNode = (content) => content,
): Record<string, ReactNode> => {
  const states = {
    有内容: { data, retry },
    只有一条: { data: data.slice(0, 1), retry },
    空: { data: [], retry },
    加载中: { retry },
    加载失败: { failure: true, retry },
    未能更新: { data, failure: true, retry },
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
        <Loaded reading={reading} name={name} empty={empty}>
          {draw}
        </Loaded>,
      ),
    ]),
  );
};
