import { Folder } from 'lucide-react';
import { useState } from 'react';
import { loadedData } from '@/core/reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { addProspectSeaGroupMembers } from '../../data/calls/sea-groups';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import { BatchJoinDialog } from './BatchJoinDialog';
import { getJoinResultToast } from './join-result-toast';
import type { BatchCompanyAddToGroupModalProps } from '../props';
import { useSeaGroupsWithNotice } from '../use-sea-groups';

type BatchJoinSeaGroupProps = Pick<
  BatchCompanyAddToGroupModalProps,
  'companyIds' | 'onClose' | 'onSeaGroupSuccess'
>;

/** Adds the selected companies to a group (公海). They leave their previous one. */
export function BatchJoinSeaGroup({ companyIds, onClose, onSeaGroupSuccess }: BatchJoinSeaGroupProps) {
  const groups = useSeaGroupsWithNotice();
  const [chosenId, setChosenId] = useState<number | null>(null);
  const [isBusy, setBusy] = useState(false);
  const chosen = loadedData(groups)?.find(({ id }) => id === chosenId);
  const countHint = `已选择 ${companyIds.length} 家公司；`;
  const moveHint = '一个公司只能加入一个公海，加入另一个公海会先退出当前公海。';

  const join = async () => {
    if (!chosen || !companyIds.length || isBusy) return;
    setBusy(true);
    const response = await addProspectSeaGroupMembers(chosen.id, companyIds);
    setBusy(false);
    if (response.error !== undefined)
      return showGlobalErrorNotice(response, { fallback: '加入公海分组失败' });
    onSeaGroupSuccess?.(response.data.sea_group, response.data);
    triggerProspectGroupCountsChanged();
    showGlobalToast(...getJoinResultToast(chosen.name, response.data));
    onClose();
  };
  return (
    <BatchJoinDialog
      title="批量加入公海"
      hint={`${countHint}${chosen ? '已在目标公海分组中的公司将自动跳过。' : '请选择目标公海分组。'}${moveHint}`}
      name="公海分组"
      Icon={Folder}
      targets={groups}
      emptyText="暂无可加入的公海分组"
      chosen={chosen}
      onChoose={({ id }) => setChosenId(id)}
      isBusy={isBusy}
      onConfirm={() => void join()}
      onClose={onClose}
    />
  );
}
