import { useState } from 'react';
import { EmptyNotice } from '@/design/controls/loading';
import { Loaded, RowList } from '@/design/screen';
import type { ProspectSeaGroup } from '../../data/sea-group';
import type { CustomerSeaGroupManageModalProps } from '../props';
import { ManagedList } from './ManagedList';
import { ManagedRow } from './ManagedRow';
import { SeaGroupNameDialog } from './SeaGroupNameDialog';
import { useSeaGroupsWithNotice } from '../use-sea-groups';

interface CustomerSeaGroupManagePanelProps extends Omit<CustomerSeaGroupManageModalProps, 'onClose'> {
  isPage?: boolean;
}

/** Creates and renames the user's groups. */
export function CustomerSeaGroupManagePanel({
  onGroupsChanged,
  openAddOnVisible = false,
  isPage = false,
}: CustomerSeaGroupManagePanelProps) {
  const groups = useSeaGroupsWithNotice();
  const [naming, setNaming] = useState<{ group?: ProspectSeaGroup } | null>(openAddOnVisible ? {} : null);
  const updateGroup = (saved: ProspectSeaGroup) => {
    groups.change((current) =>
      current.some(({ id }) => id === saved.id)
        ? current.map((group) => (group.id === saved.id ? { ...group, ...saved } : group))
        : [...current, saved],
    );
    onGroupsChanged?.();
  };
  return (
    <>
      <ManagedList note="点击分组可重命名" addText="添加公海分组" onAdd={() => setNaming({})} isPage={isPage}>
        <Loaded
          reading={groups}
          name="公海分组"
          loadingText="加载中…"
          empty={<EmptyNotice text="暂无公海分组" />}
        >
          {(loadedGroups) => (
            <RowList label="公海分组">
              {loadedGroups.map((group) => (
                <ManagedRow
                  key={group.id}
                  name={group.name}
                  badge={group.is_default ? '默认' : undefined}
                  onEdit={() => setNaming({ group })}
                />
              ))}
            </RowList>
          )}
        </Loaded>
      </ManagedList>
      {naming ? (
        <SeaGroupNameDialog group={naming.group} onSaved={updateGroup} onClose={() => setNaming(null)} />
      ) : null}
    </>
  );
}
