import { LoadFailure } from '@/design/controls/loading';
import { useTagsReading } from './use-all-tags';

/** Shown in place of tags that could not be read; otherwise it would seem that there are none. */
export function TagsFailure() {
  const { state, retry } = useTagsReading();
  return state === 'failed' ? <LoadFailure text="标签加载失败" onRetry={retry} /> : null;
}
