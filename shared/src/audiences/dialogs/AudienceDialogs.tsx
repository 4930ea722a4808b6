import { useRef, useState } from 'react';
import { pushNewAudienceFromCopy } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';
import { DeleteAudienceDialog } from '@/agents/navigation/DeleteAudienceDialog';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { laterPart } from '@/platform/later-part';
import { useLatest } from '@/platform/use-latest';
import { keepContactsChoice, saveConditions, tellAutoRunSaved, type ContactsChoice } from '../changes';

const load = () => import('.');
const RunConfirm = laterPart(async () => (await load()).AgentRunConfirmModal);
const AutoRun = laterPart(async () => (await load()).AudienceAutoRunModal);
const Conditions = laterPart(async () => (await load()).AudienceConditionDrawer);

export interface OpenDialog {
  dialog: 'run' | 'autoRun' | 'conditions' | 'delete';
  agent: AcquisitionAgent;
}

interface Props {
  open: OpenDialog | null;
  onChange: (open: OpenDialog | null) => void;
  /** Starts a run. Gives whether that is settled; the question stays open for another attempt where it is not. */
  onRun: (agent: AcquisitionAgent, choice: ContactsChoice, leadCount: number) => Promise<boolean>;
  /** Conditions or timetable have been stored. */
  onStored?: () => unknown;
  /** Whoever sees one audience alone need not be told which one is deleted. */
  isAlone?: boolean;
}

/** What is asked before something is done with an audience. One question at a time. */
export function AudienceDialogs({ open, onChange, onRun, onStored, isAlone = false }: Props) {
  // A sheet that slides out still shows its audience; an open one shows it as it is by now.
  const [last, setLast] = useState(open);
  if (open && open !== last) setLast(open);
  const current = useAgentContext((state) => state.agents.find(({ id }) => id === last?.agent.id));
  const agent = current ?? last?.agent ?? null;
  const agents = useAgentStore();
  const refresh = useAgentContext((state) => state.refreshAgents);
  const [isStarting, setStarting] = useState(false);
  const [isSaving, setSaving] = useState(false);
  /** One choice after the other, or the first could be the one that stays: runs to come cost by it. */
  const kept = useRef(Promise.resolve(true));
  const latest = useLatest(open);
  const close = () => onChange(null);
  /** Only the dialog that this began in: by now another one may be open. */
  const closeOwn = (own: OpenDialog | null) => {
    if (latest.current === own) close();
  };

  async function start(contactsChoice: ContactsChoice, leadCount: number): Promise<void> {
    if (!agent) return;
    setStarting(true);
    const isSettled = await onRun(agent, contactsChoice, leadCount);
    setStarting(false);
    if (isSettled) closeOwn(open);
  }
  async function follow(): Promise<void> {
    await refresh();
    onStored?.();
  }
  if (!agent) return null;
  const isOpen = (dialog: OpenDialog['dialog']) => open?.dialog === dialog;
  return (
    <>
      {isOpen('run') ? (
        <RunConfirm
          visible
          agentName={agent.name}
          promptSlots={agent.prompt_slots}
          submitting={isStarting}
          onCancel={close}
          onContactsChoiceChange={(choice) => {
            kept.current = kept.current.then(() => keepContactsChoice(agents, agent.id, choice));
            void kept.current.then((isKept) => (isKept ? refresh() : undefined));
          }}
          onConfirm={(choice, _, leadCount) => void start(choice, leadCount)}
        />
      ) : null}
      {isOpen('autoRun') ? (
        <AutoRun
          visible
          agent={agent}
          onClose={close}
          onSaved={(schedule) => {
            tellAutoRunSaved(agents, agent.id, schedule);
            void follow();
          }}
        />
      ) : null}
      {last?.dialog === 'conditions' ? (
        <Conditions
          visible={isOpen('conditions')}
          agent={agent}
          saving={isSaving}
          onClose={() => closeOwn(open)}
          onSave={async (conditions) => {
            setSaving(true);
            const isStored = await saveConditions(agents, agent.id, conditions);
            if (isStored) await follow();
            setSaving(false);
            return isStored;
          }}
          onSaveAndRun={() => {
            // The save may end after the sheet was closed and another question opened.
            if (latest.current === open) onChange({ dialog: 'run', agent });
          }}
          onClone={() => {
            close();
            pushNewAudienceFromCopy(agent.id);
          }}
        />
      ) : null}
      <DeleteAudienceDialog
        agent={isOpen('delete') ? agent : null}
        onClose={close}
        failed="删除客群失败"
        hidesName={isAlone}
      />
    </>
  );
}
