/*
 * Shows all audiences as cards and carries out what the cards ask for. The agents in the store are
 * searched and sorted, and as many as the drawn count allows become cards. Cards only call back
 * through `actions`: running, configuring, deleting and switching automatic runs on set `open`,
 * the one state that tells `AudienceDialogs` what to show and for which agent. A confirmed run
 * comes back to `start`, which marks it in the store once it is accepted, reads the list again and
 * asks for polling.
 */
import { Plus } from 'lucide-react';
import { useMemo, useState } from 'react';
import { buildAgentNewUrl, navigateAgentUrl, pushNewAudienceFromCopy } from '@/agents/address';
import { isContactPolicyEnabled, type ContactsChoice } from '@/agents/model/contact-policy';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { Button } from '@/design/controls/button';
import { GeneralSearchInput } from '@/design/controls/field';
import { EmptyNotice, LoadFailure } from '@/design/controls/loading';
import { GeneralSelect } from '@/design/controls/select';
import { useDrawnCount, useStableList } from '@/design/screen';
import { showGlobalToast } from '@/design/theme';
import { keepRowOrder } from '@/platform/keep-order';
import { findAudiences, SORT_OPTIONS, summarizeAudienceHub, type AudienceSort } from '../rules/hub';
import { markRunStarted, disableAutoRun } from '../changes';
import { AudienceDialogs, type OpenDialog } from '../dialogs/AudienceDialogs';
import { AudienceHubCard, type AudienceActions } from './AudienceHubCard';
import styles from './hub.module.css';
import { useIsOwn } from '../use-is-own';
import { useWarnIfAnswering } from '../use-warn-if-answering';
import { useRunPolling } from './use-run-polling';

/**
 * The select works with plain keys, while the state holds the whole option, so its `onChange`
 * looks the option up again by key.
 */
const SORTS = SORT_OPTIONS.map(({ key, label }) => ({ value: key, label }));
const openNew = () => navigateAgentUrl(buildAgentNewUrl());

/** The cards of all audiences, with search, sorting and actions for each. An audience is an `AcquisitionAgent`. */
export function AudienceHub({ onSelect }: { onSelect: (agent: AcquisitionAgent) => void }) {
  const store = useAgentStore();
  const agents = useAgentContext((state) => state.agents);
  // A failed reading only adds a notice above the list; the cards already in the store stay.
  const hasFailed = useAgentContext((state) => state.agentsFailure !== null);
  const refresh = useAgentContext((state) => state.refreshAgents);
  const isOwn = useIsOwn();
  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<AudienceSort>(SORT_OPTIONS[0]);
  const [open, setOpen] = useState<OpenDialog | null>(null);
  // Memoized, so that opening a dialog, for example, does not search and sort the list again.
  const sorted = useMemo(() => findAudiences(agents, search, sort), [agents, search, sort]);
  // Starting and ending runs change the order; it stays fixed while the pointer is over the list.
  const { shown: visibleAgents, hoverProps } = useStableList(sorted, {
    key: `${sort.key}|${search}`,
    keep: keepRowOrder,
  });
  // Can be below the number of audiences. The tile for a new audience waits until both are equal,
  // so that it never stands before cards that are still to come.
  const drawnCount = useDrawnCount(visibleAgents.length);
  // A search of spaces alone counts as none: the tile for a new audience stays, and an empty list
  // does not show the notice about missing matches.
  const isSearching = search.trim() !== '';

  // One object for all cards. It must keep its identity between renders, since `AudienceHubCard`
  // is memoized and a new object would draw every card again.
  const actions = useMemo((): AudienceActions => {
    const openDialog = (dialog: OpenDialog['dialog']) => (agent: AcquisitionAgent) =>
      setOpen({ dialog, agent });
    const stopAutoRun = async ({ id }: AcquisitionAgent) => {
      // The list is read again only if switching off succeeded; the switch on the card follows the
      // record, not the click.
      if (await disableAutoRun(store, id)) await refresh();
    };
    return {
      onSelect,
      onCopy: ({ id }) => pushNewAudienceFromCopy(id),
      onQuickRun: openDialog('run'),
      onConfigure: openDialog('conditions'),
      onDelete: openDialog('delete'),
      // Switching on needs a dialog first, while switching off happens at once.
      onToggleAutoRun: (agent, isOn) => (isOn ? openDialog('autoRun')(agent) : stopAutoRun(agent)),
    };
  }, [onSelect, refresh, store]);

  const run = useAgentContext((state) => state.runAgentHeadless);
  const warnIfAnswering = useWarnIfAnswering();
  const pollForNewRun = useRunPolling();
  /** Starts a run. Always returns true, which closes the confirmation; a notice shows a failure. */
  async function start(agent: AcquisitionAgent, contactsChoice: ContactsChoice, leadCount: number) {
    // Comes before anything is sent or marked, so a chat that is still answering leaves both the
    // store and the card as they were.
    if (warnIfAnswering(agent)) return true;
    // The success notice belongs here and not after `run`, so that a refused start is not reported
    // as started. It also waits for the list, where the user is told to look.
    const onAccepted = () => {
      markRunStarted(store, agent, leadCount);
      void refresh().then(() => showGlobalToast('已开始找客，可在卡片查看进度', 'success'));
    };
    const onRetry = () => {
      // A retry may come much later, so the settings are read from the store at that moment.
      // `agent` from the first press serves only if the audience has left the list. Without stored
      // slots the comparison below fails, and the dialog opens.
      const { prompt_slots: slots = {} } = store.getState().agents.find(({ id }) => id === agent.id) ?? agent;
      // For example, a start with 20 leads and 'hunter' is repeated directly if 20 is still stored
      // and the contact policy is enabled; with 50 stored, the dialog opens instead.
      const isStillChosen =
        slots.run?.target_lead_count === leadCount &&
        isContactPolicyEnabled(slots) === (contactsChoice === 'hunter');
      // This start has stored both. If they were changed since, the user confirms the new price.
      if (isStillChosen) void start(agent, contactsChoice, leadCount);
      else setOpen({ dialog: 'run', agent });
    };
    // Null means that there is no run to wait for. Otherwise polling is requested even if no
    // audience in the list is marked as running yet.
    if ((await run(agent.id, { contactsChoice, leadCount, onAccepted, onRetry })) !== null) pollForNewRun();
    return true;
  }
  return (
    <section className={styles.hub} aria-label="我的客群">
      <div className={styles.column}>
        <header className={styles.head}>
          <div>
            <h1>
              我的客群 <small>{agents.length} 个</small>
            </h1>
            <p className="sw-one-line">{summarizeAudienceHub(agents)}</p>
          </div>
          <Button tone="primary" Icon={Plus} onClick={openNew}>
            新建客群
          </Button>
        </header>
        {hasFailed ? <LoadFailure text="未能更新，显示的是上次的内容" onRetry={() => refresh()} /> : null}
        <div className={styles.tools}>
          <div className={styles.search}>
            <GeneralSearchInput
              value={search}
              onChangeText={setSearch}
              placeholder="搜索客群名称或条件"
              accessibilityLabel="搜索客群"
            />
          </div>
          <div className={styles.sort}>
            <GeneralSelect
              name="排序方式"
              listLabel="客群排序"
              value={sort.key}
              options={SORTS}
              onChange={(key) =>
                setSort(SORT_OPTIONS.find((option) => option.key === key) ?? SORT_OPTIONS[0])
              }
            />
          </div>
        </div>
        {visibleAgents.length || !isSearching ? (
          <ul className={styles.grid} aria-label="客群" {...hoverProps}>
            {visibleAgents.slice(0, drawnCount).map((agent) => (
              <AudienceHubCard key={agent.id} agent={agent} isOwn={isOwn(agent)} actions={actions} />
            ))}
            {!isSearching && drawnCount === visibleAgents.length ? (
              <li>
                <button type="button" className={styles.newAudience} onClick={openNew}>
                  <i>
                    <Plus size={18} aria-hidden />
                  </i>
                  <b>拓展新客群</b>
                  <span>换一批条件，找新的目标客户</span>
                </button>
              </li>
            ) : null}
          </ul>
        ) : (
          <EmptyNotice text="没有匹配的客群">
            <Button onClick={() => setSearch('')}>清空搜索</Button>
          </EmptyNotice>
        )}
      </div>
      <AudienceDialogs open={open} setOpen={setOpen} onRun={start} />
    </section>
  );
}
