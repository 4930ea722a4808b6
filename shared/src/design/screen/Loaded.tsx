import type { ReactNode } from 'react';
import type { ReadingState } from '@/core/reading';
import { EmptyNotice, LoadFailure, LoadingComponent } from '../controls/loading';
import { GuestNotice } from './GuestNotice';

interface LoadedProps<Data> {
  /** The result of `useReading`, or of `useStoredReading` for the data of a store. */
  reading: ReadingState<Data, unknown> & { retry: () => unknown };
  /** Name of the content in messages, as in "潜客列表加载失败". */
  name: string;
  loadingText?: string;
  /** Shown for an empty list; may contain a button to add the first entry. */
  empty?: ReactNode;
  children: (data: Data) => ReactNode;
}

/**
 * Shows loaded data, or that nobody is signed in, that it loads, that it failed or that it is empty. Data stays visible
 * when a later refresh fails.
 */
export function Loaded<Data>(props: LoadedProps<Data>) {
  const { reading, name, loadingText = `${name}加载中...`, empty, children } = props;
  const { state, failure, retry } = reading;
  if (state === 'signedOut') return <GuestNotice text={`登录后查看你的${name}`} />;
  if (state === 'loading') return <LoadingComponent isModal={false} displayText={loadingText} />;
  if (state === 'failed') return <LoadFailure fills text={`${name}加载失败`} onRetry={retry} />;
  const { data } = reading;
  const isEmpty = Array.isArray(data) && data.length === 0;
  return (
    <>
      {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      {isEmpty ? (empty ?? <EmptyNotice text="暂无内容" />) : children(data)}
    </>
  );
}
