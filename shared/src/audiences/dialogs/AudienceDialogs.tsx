import { useRef, useState, type Dispatch, type SetStateAction } from 'react';
import { pushNewAudienceFromCopy } from '@/agents/address';
import type { ContactsChoice } from '@/agents/model/contact-policy';
import type { AcquisitionAgent } from '@/agents/model/record';
import { DeleteAudienceDialog } from '@/agents/navigation/DeleteAudienceDialog';
import { useAgentContext, useAgentStore } from '@/agents/store';
import { laterPart } from '@/platform/later-part';
import { saveContactsChoice, saveConditions } from '../changes';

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
  setOpen: Dispatch<SetStateAction<OpenDialog | null>>;
  /** Starts a run; returns whether the confirmation can close. Otherwise it stays open for a retry. */
  onRun: (agent: AcquisitionAgent, choice: ContactsChoice, leadCount: number) => Promise<boolean>;
  /** Conditions or schedule were saved. */
  onSaved?: () => unknown;
  /** Omits the name when asking before deletion, for screens that show a single audience. */
  hidesName?: boolean;
}

/** The dialogs for actions on an audience; one can be open at a time. */
export function AudienceDialogs({ open, setOpen, onRun, onSaved, hidesName = false }: Props) {
  // `lastOpened` is kept when a dialog closes, because a closing drawer still shows its audience during the animation.
  const [{ lastOpened, openingCount }, setOpening] = useState({ lastOpened: open, openingCount: 0 });
  if (open && open !== lastOpened) setOpening({ lastOpened: open, openingCount: openingCount + 1 });
  const current = useAgentContext((state) => state.agents.find(({ id }) => id === lastOpened?.agent.id));
  const agent = current ?? lastOpened?.agent ?? null;
  const agentStore = useAgentStore();
  const refresh = useAgentContext((state) => state.refreshAgents);
  const [isStarting, setStarting] = useState(false);
  const lastChoiceSave = useRef(Promise.resolve(true));
  if (!agent) return null;

  /** Replaces this dialog if it is still open: a request that ends late must not close the next dialog. */
  const replace = (next: OpenDialog | null) => setOpen((latest) => (latest === open ? next : latest));
  const close = () => replace(null);

  const start = async (contactsChoice: ContactsChoice, leadCount: number) => {
    setStarting(true);
    const canClose = await onRun(agent, contactsChoice, leadCount);
    setStarting(false);
    if (canClose) close();
  };
  /** Saves the choice for later runs, one after the other, so that the last one wins. */
  const rememberContactsChoice = (choice: ContactsChoice) => {
    lastChoiceSave.current = lastChoiceSave.current.then(() =>
      saveContactsChoice(agentStore, agent.id, choice),
    );
    void lastChoiceSave.current.then((isSaved) => (isSaved ? refresh() : undefined));
  };
  const handleSaved = async () => {
    await refresh();
    onSaved?.();
  };
  const isOpen = (dialog: OpenDialog['dialog']) => open?.dialog === dialog;
  return (
    <>
      {isOpen('run') ? (
        <RunConfirm
          agentName={agent.name}
          promptSlots={agent.prompt_slots}
          submitting={isStarting}
          onCancel={close}
          onContactsChoiceChange={rememberContactsChoice}
          onConfirm={(choice, _, leadCount) => void start(choice, leadCount)}
        />
      ) : null}
      {isOpen('autoRun') ? (
        <AutoRun agent={agent} onClose={close} onSaved={() => void handleSaved()} />
      ) : null}
      {lastOpened?.dialog === 'conditions' ? (
        <Conditions
          // Each opening creates a new form. A reload of the audience does not, since that would overwrite the user's input.
          key={openingCount}
          visible={isOpen('conditions')}
          agent={agent}
          onClose={close}
          onSave={async (conditions) => {
            const isSaved = await saveConditions(agentStore, agent.id, conditions);
            if (isSaved) await handleSaved();
            return isSaved;
          }}
          onRun={() => replace({ dialog: 'run', agent })}
          onClone={() => {
            close();
            pushNewAudienceFromCopy(agent.id);
          }}
        />
      ) : null}
      <DeleteAudienceDialog
        agent={isOpen('delete') ? agent : null}
        onClose={close}
        failedText="删除客群失败"
        hidesName={hidesName}
      />
    </>
  );
}
