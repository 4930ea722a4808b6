/*
 * Shows the dialog named by `open` and carries out what the user confirms in it. The parent owns
 * `open`; this component asks for changes through `onChange` and remembers the last dialog in
 * `last`, so that its audience is still known after closing. Work that outlasts a dialog, such as
 * a start, compares `latest` with the dialog it began in before closing anything. Stored changes
 * are followed by `refresh`, which brings them to the cards.
 */
import { Suspense, useEffect, useRef, useState } from 'react';
import { pushNewAudienceFromCopy } from '@/agents/address';
import type { AcquisitionAgent } from '@/agents/model/record';
import { DeleteAudienceDialog } from '@/agents/navigation/DeleteAudienceDialog';
import { useAgentContext } from '@/agents/store';
import { showGlobalToast } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { keepContactsChoice, saveConditions, tellAutoRunSaved, type ContactsChoice } from '../changes';
import { useStartBlock } from '../use-start-block';

/**
 * Shared by the three parts below. Repeated imports resolve to the same module, so its code is
 * fetched once.
 */
const load = () => import('../dialogs');
const RunConfirm = lazyPart(async () => (await load()).AgentRunConfirmModal);
const AutoRun = lazyPart(async () => (await load()).AudienceAutoRunModal);
const Conditions = lazyPart(async () => (await load()).AudienceConditionDrawer);

export interface OpenDialog {
  dialog: 'run' | 'autoRun' | 'conditions' | 'delete';
  agent: AcquisitionAgent;
}

interface Props {
  open: OpenDialog | null;
  onChange: (open: OpenDialog | null) => void;
  /** A run has been started. */
  onStarted: () => void;
}

/** What the cards of the hub ask before they act. One at a time. */
export function HubDialogs({ open, onChange, onStarted }: Props) {
  // A sheet that slides out still shows its audience; an open one shows it as it is by now.
  const [last, setLast] = useState(open);
  // Setting state while rendering makes React render again at once, before the children. The
  // comparison ends the loop, and a null `open` leaves `last` as it is.
  if (open && open !== last) setLast(open);
  const current = useAgentContext((state) => state.agents.find(({ id }) => id === last?.agent.id));
  // Falls back to the remembered record if the audience has left the list; null only until a
  // dialog is first opened.
  const agent = current ?? last?.agent ?? null;
  const refresh = useAgentContext((state) => state.refreshAgents);
  const run = useAgentContext((state) => state.runAgentHeadless);
  const isBlocked = useStartBlock();
  const [isStarting, setStarting] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const latest = useRef(open);
  useEffect(() => {
    // Runs after every render, so that a function still waiting can see which dialog is open now;
    // its own `open` stays that of the press.
    latest.current = open;
  });
  const close = () => onChange(null);
  /** Only the dialog that this began in: by now another one may be open. */
  const closeOwn = (own: OpenDialog | null) => {
    // Compares objects, not names: the same kind of dialog, opened anew with another object, stays
    // open.
    if (latest.current === own) close();
  };

  async function start(contactsChoice: ContactsChoice, leadCount: number): Promise<void> {
    if (!agent) return;
    if (isBlocked(agent)) return close();
    setStarting(true);
    const chatId = await run(agent.id, { contactsChoice, leadCount });
    setStarting(false);
    closeOwn(open);
    // Without a chat no run has begun, so the notice of success and the reading of the list are
    // skipped.
    if (chatId === null) return;
    onStarted();
    await refresh();
    showGlobalToast('已开始找客，可在卡片查看进度', 'success');
  }
  // Must stay below the hooks, which have to run in the same order on each render.
  if (!agent) return null;
  const isOpen = (dialog: OpenDialog['dialog']) => open?.dialog === dialog;
  return (
    <Suspense fallback={null}>
      {isOpen('run') ? (
        <RunConfirm
          visible
          agentName={agent.name}
          promptSlots={agent.prompt_slots}
          submitting={isStarting}
          onCancel={close}
          onContactsChoiceChange={(choice) =>
            void keepContactsChoice(agent.id, choice).then((isKept) => (isKept ? refresh() : undefined))
          }
          onConfirm={(choice, _, leadCount) => void start(choice, leadCount)}
        />
      ) : null}
      {isOpen('autoRun') ? (
        <AutoRun
          visible
          agent={agent}
          onClose={close}
          onSaved={(isOn) => {
            tellAutoRunSaved(isOn);
            void refresh();
          }}
        />
      ) : null}
      {last?.dialog === 'conditions' ? (
        <Conditions
          visible={isOpen('conditions')}
          agent={agent}
          saving={isSaving}
          onClose={close}
          onSave={async (conditions) => {
            setSaving(true);
            const isStored = await saveConditions(agent.id, conditions);
            // Read before `isSaving` ends, so that the drawer counts as saving until the list has
            // been requested again.
            if (isStored) await refresh();
            setSaving(false);
            return isStored;
          }}
          onSaveAndRun={() => onChange({ dialog: 'run', agent })}
          onClone={() => {
            close();
            pushNewAudienceFromCopy(agent.id);
          }}
        />
      ) : null}
      <DeleteAudienceDialog agent={isOpen('delete') ? agent : null} onClose={close} failed="删除客群失败" />
    </Suspense>
  );
}
