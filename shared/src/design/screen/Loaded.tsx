import type { ReactNode } from 'react';
import { EmptyNotice, LoadFailure, LoadingComponent } from '../controls/loading';

interface LoadedProps<Data> {
  /** The result of `useReading`, or the same fields of a store. */
  reading: { data?: Data | undefined; failure?: unknown; retry: () => unknown };
  /** Name of the content in messages, as in "潜客列表加载失败". */
  name: string;
  loadingText?: string;
  /** Shown for an empty list; may contain a button to add the first entry. */
  empty?: ReactNode;
  children: (data: Data) => ReactNode;
}

/** Shows loaded data, or its loading, error or empty state. Data stays visible when a later refresh fails. */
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
