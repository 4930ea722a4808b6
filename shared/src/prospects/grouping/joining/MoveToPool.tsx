import { Bot } from 'lucide-react';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';
import { ControlGroup } from '@/design/controls/group';
import { EmptyNotice, Spinner } from '@/design/controls/loading';
import { Loaded } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import { useCurrentRoutePath } from '@/routing/navigation';
import { NAVIGATION_ROUTES } from '@/routing/paths';
import { poolEmailSelectionBlock } from '../../rules/pool-gate';
import styles from '../dialogs.module.css';
import type { MoveProps, OutreachPoolEntry } from '../props';
import { CreateAssistantButton } from './CreateAssistantButton';
import { useJoinPool } from './use-join-pool';
import { useOutreachPoolsWithNotice } from '../use-outreach-pools';

/** Lists the assistants' pools; the company can join one. */
export function MoveToPool({ company, running, run, onMoved, onClose }: MoveProps) {
  const pools = useOutreachPoolsWithNotice(company.user_id);
  const joinPool = useJoinPool();
  const isOwn = useAuthContext(({ authData }) => !belongsToAnother(company, authData?.userId));
  // The lists that select a new assistant's companies open this dialog too.
  const isCreatingAssistant = useCurrentRoutePath().startsWith(NAVIGATION_ROUTES.OUTREACH);
  // The company or one of its contacts needs a mail address.
  const blockReason = poolEmailSelectionBlock(company.key_contact, company.email_addresses);

  const join = async ({ id, name }: OutreachPoolEntry) => {
    const { isAnyStarted } = await joinPool({ id, name }, [company.id]);
    if (!isAnyStarted) return;
    onMoved({ outreach_agent: { id, name } });
    onClose();
  };
  return (
    <section>
      <h3 className={styles.title}>智能触达池</h3>
      {blockReason ? <p className={styles.none}>{blockReason}，不可加入触达池</p> : null}
      <Loaded
        reading={pools}
        name="触达池"
        loadingText="加载分组…"
        empty={
          <EmptyNotice text="暂无触达池">
            {isOwn && !isCreatingAssistant ? (
              <CreateAssistantButton companyIds={blockReason ? [] : [company.id]} onClose={onClose} />
            ) : null}
          </EmptyNotice>
        }
      >
        {(loadedPools) => (
          <ControlGroup role="group" label="智能触达池">
            {loadedPools.map((pool) => {
              const isHere = company.outreach_agent?.id === pool.id;
              const joining = `join pool ${pool.id}`;
              return (
                <button
                  key={pool.id}
                  type="button"
                  className={styles.row}
                  title={pool.name}
                  data-current={isHere || undefined}
                  disabled={running !== null || blockReason !== undefined}
                  onClick={() =>
                    isHere ? showGlobalToast('已在该分组') : void run(joining, () => join(pool))
                  }
                >
                  <Bot size={16} aria-hidden />
                  <span>{pool.name}</span>
                  {isHere ? <small className={styles.badge}>已在</small> : null}
                  {running === joining ? <Spinner size={14} /> : null}
                </button>
              );
            })}
          </ControlGroup>
        )}
      </Loaded>
    </section>
  );
}
