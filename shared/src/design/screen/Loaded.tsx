import type { ReactNode } from 'react';
import { EmptyNotice, LoadFailure, LoadingComponent } from '../controls/loading';

interface LoadedProps<Data> {
  /** What was read: by `useReading`, or the same fields of a store. */
  reading: { data?: Data | undefined; failure?: unknown; retry: () => unknown };
  /** What it is, as in "潜客列表加载失败". */
  name: string;
  loadingText?: string;
  /** Shown for an empty list: what belongs here, and the button that brings it. */
  empty?: ReactNode;
  children: (data: Data) => ReactNode;
}

/** Shows what was read, or in its place that it is on its way, failed, or empty. What is known stays. */
export function Loaded<Data>(props: LoadedProps<Data>) {
  const { reading, name, loadingText = `${name}加载中...`, empty, children } = props;
  const { data, failure, retry } = reading;
  if (data === undefined)
    return failure ? (
      <LoadFailure fills text={`${name}加载失败`} onRetry={retry} />
    ) : (
      <LoadingComponent isModal={false} displayText={loadingText} />
    );
  const isEmpty = Array.isArray(data) && data.length === 0;
  return (
    <>
      {failure ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={retry} /> : null}
      {isEmpty ? (empty ?? <EmptyNotice text="暂无内容" />) : children(data)}
    </>
  );
}
