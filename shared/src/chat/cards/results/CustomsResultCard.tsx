import { Globe } from 'lucide-react';
import { getTendataTotalCount, resolveTendataCompanyName } from '@/design/values/customs-record';
import type { TendataMessageAction } from '../../types';
import { CardFrame } from './CardFrame';

/** The customs records of an answer. */
export function CustomsResultCard({ action, onPress }: { action: TendataMessageAction; onPress(): void }) {
  return (
    <CardFrame
      kind="customs"
      icon={Globe}
      title={`${resolveTendataCompanyName(action)}的海关数据`}
      details={[`已查询到 ${getTendataTotalCount(action)} 条海关数据`]}
      onPress={onPress}
    />
  );
}
