import { formatUtcToLocal } from '@/platform/time';

interface Named {
  id: number;
  name: string;
  created_at?: string | null;
}

/** The creation time to show after a name that several items share; otherwise empty. */
export function duplicateNameSuffix({ id, name, created_at }: Named, all: readonly Named[]): string {
  const isDuplicate = all.some((other) => other.id !== id && other.name.trim() === name.trim());
  const time = isDuplicate && formatUtcToLocal(created_at);
  return time ? `（${time} 创建）` : '';
}
