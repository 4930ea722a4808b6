import { Folder } from 'lucide-react';
import { Button } from '@/design/controls/button';
import { ControlGroup } from '@/design/controls/group';
import { Spinner } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { addProspectSeaGroupMembers } from '../../data/calls/sea-groups';
import type { ProspectSeaGroup } from '../../data/sea-group';
import { triggerProspectGroupCountsChanged } from '../../rules/group-counts';
import type { MoveProps } from '../props';
import styles from '../dialogs.module.css';
import { leaveGroup, movedElsewhereText } from '../leave-group';
import { useSeaGroupsWithNotice } from '../use-sea-groups';

/** Lists the groups; the company can join one or leave its current one. */
export function MoveToSeaGroup({ company, running, run, onMoved, onClose }: MoveProps) {
  const groups = useSeaGroupsWithNotice();
  const members = [company.id];

  const join = async ({ id, name, is_default, sort_order }: ProspectSeaGroup) => {
    const response = await addProspectSeaGroupMembers(id, members);
    if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '加入公海失败' });
    onMoved({ sea_groups: [{ id, name, is_default, sort_order }] });
    triggerProspectGroupCountsChanged();
    showGlobalToast(`${response.data.moved ? '已移至' : '已加入'}「${name}」`, 'success');
    onClose();
  };
  const leave = async ({ id, name }: ProspectSeaGroup) => {
    const response = await leaveGroup(id, members);
    if (response.error !== undefined) return showGlobalErrorNotice(response, { fallback: '退出公海失败' });
    // Set if another device has moved the company to another group meanwhile: it stays there.
    const [movedElsewhere] = response.data.movedElsewhere;
    onMoved({ sea_groups: movedElsewhere?.sea_groups ?? [] });
    triggerProspectGroupCountsChanged();
    if (movedElsewhere) showGlobalToast(movedElsewhereText(movedElsewhere), 'warning');
    else showGlobalToast(`已退出「${name}」`, 'success');
  };
  return (
    <section>
      <h3 className={styles.title}>公海分组</h3>
      <Loaded
        reading={groups}
        name="公海分组"
        loadingText="加载分组…"
        empty={<p className={styles.none}>暂无公海分组</p>}
      >
        {(loadedGroups) => (
          <ControlGroup role="group" label="公海分组">
            {loadedGroups.map((group) => {
              const leaving = `leave ${group.id}`;
              return company.sea_groups?.some(({ id }) => id === group.id) ? (
                <div key={group.id} className={styles.row} data-current>
                  <Folder size={16} aria-hidden />
                  <span>{group.name}</span>
                  <Button
                    size="small"
                    className={styles.end}
                    disabled={running !== null}
                    onClick={() => void run(leaving, () => leave(group))}
                  >
                    {running === leaving ? <Spinner size={14} /> : null}
                    退出当前公海
                  </Button>
                </div>
              ) : (
                <button
                  key={group.id}
                  type="button"
                  className={styles.row}
                  title={group.name}
                  disabled={running !== null}
                  onClick={() => void run(`join ${group.id}`, () => join(group))}
                >
                  <Folder size={16} aria-hidden />
                  <span>{group.name}</span>
                </button>
              );
            })}
          </ControlGroup>
        )}
      </Loaded>
    </section>
  );
}
