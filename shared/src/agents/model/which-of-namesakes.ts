import { formatUtcToLocal } from '@/platform/time';

interface Named {
  id: number;
  name: string;
  created_at?: string | null;
}

/** Goes behind the name of what is to be deleted: when it was created, if another one has the same name. */
export function whichOfNamesakes({ id, name, created_at }: Named, all: readonly Named[]): string {
  const hasNamesake = all.some((other) => other.id !== id && other.name.trim() === name.trim());
  const time = hasNamesake && formatUtcToLocal(created_at);
  return time ? `（${time} 创建）` : '';
}
