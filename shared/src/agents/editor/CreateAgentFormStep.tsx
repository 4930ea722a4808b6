import { useEffect, useMemo, useRef, useState } from 'react';
import { isBusyState } from '@/conversation/stream-state';
import { useStreamState } from '@/conversation/use-chat-messages';
import { AGENT_COPY } from '../model/texts';
import { calculateEstimatedAgentRunConsumption } from '../model/run-cost';
import { chatOfAgent } from '../model/run-chat';
import { validateAgentForm } from '../model/validation';
import { useAgentContext, useAgentStore, type AgentFormSession } from '../store';
import { useAllowedForm } from '../use-member-limits';
import { memoSection } from './memo-section';
import styles from './editor.module.css';
import { AgentFormCollapsibleSection } from './frame/AgentFormCollapsibleSection';
import { AgentNameRow } from './frame/AgentNameRow';
import { CreateAgentFormFooter } from './frame/CreateAgentFormFooter';
import type { CreateAgentViewProps } from './props';
import { OpenAgentSchedule } from './schedule/OpenAgentSchedule';
import { AgentContactPolicySection } from './sections/AgentContactPolicySection';
import { AgentEmailStyleSection } from './sections/AgentEmailStyleSection';
import { AgentIcpSection } from './sections/AgentIcpSection';
import { AgentPrioritySection } from './sections/AgentPrioritySection';
import { AgentSellerSection } from './sections/AgentSellerSection';
import { AgentSmartConfigSection } from './smart-fill/AgentSmartConfigSection';
import { useLeaveEditor } from './use-leave-editor';
import { useSectionScroll } from './use-section-scroll';

const ABOUT =
  '设置你的行业、目标市场和客户画像，澜策会按这份画像寻找潜在客户，说明匹配原因，并把结果沉淀到潜客列表。 你也可以开启自动运行，让澜策按计划持续补充新的潜客名单。';

// Each section re-renders only when the named parts of the configuration change.
const Seller = memoSection(AgentSellerSection, 'seller');
const Icp = memoSection(AgentIcpSection, 'icp', 'run');
const ContactPolicy = memoSection(AgentContactPolicySection, 'contact_policy');
const Priority = memoSection(AgentPrioritySection, 'priority');
const EmailStyle = memoSection(AgentEmailStyleSection, 'email_style');

interface Props {
  editor: AgentFormSession;
  variant: NonNullable<CreateAgentViewProps['variant']>;
}

/** The form of an agent with all sections and buttons. */
export function CreateAgentFormStep({ editor, variant }: Props) {
  const store = useAgentStore();
  const [isAutoRunOpen, setAutoRunOpen] = useState(true);
  const isCancelled = useRef(false);
  const { askToLeave, confirmation } = useLeaveEditor(() => {
    isCancelled.current = true;
  });
  const { formSubmitAttempted: showErrors, formScrollTarget, isReadOnly: readOnly } = editor;
  const isNew = editor.recordId === null;
  const form = useAllowedForm(editor.values.form);
  const validation = useMemo(() => validateAgentForm(form), [form]);
  const { updateForm, ...actions } = store.getState();
  const section = { form, updateForm, validation, showErrors, readOnly };
  const { scroller, scrollTo, scrollToInvalid, onFieldBlur } = useSectionScroll(validation, showErrors);

  const agent = useAgentContext((state) => state.agents.find(({ id }) => id === editor.recordId));
  const chatId = agent ? chatOfAgent(agent) : null;
  const isRunning = useStreamState(chatId ?? '', isBusyState) && chatId !== null;
  const isFirstAgent = useAgentContext((state) => state.agentsLoaded && !state.agents.length);

  useEffect(() => {
    if (formScrollTarget !== 'schedule') return;
    setAutoRunOpen(true);
    store.getState().setFormScrollTarget(null);
    requestAnimationFrame(() => scrollTo('schedule'));
  }, [formScrollTarget, store, scrollTo]);

  const save = () => {
    // The user may have scrolled away from the error since the last attempt.
    scrollToInvalid();
    updateForm({ prompt_slots: { run: form.prompt_slots.run } });
    return actions.saveForm();
  };
  async function saveAndRun(): Promise<void> {
    if (isRunning && chatId) return actions.openAgentConversation(chatId);
    const id = await save();
    // "取消" during the save does not undo it, but prevents the run, which costs points.
    if (id === null || isCancelled.current) return;
    const run = (): Promise<unknown> => actions.runAgentHeadless(id, { onRetry: () => void run() });
    await run();
  }
  return (
    <>
      <div ref={scroller} className={styles.scroller} onBlur={onFieldBlur}>
        <div className={styles.column} data-variant={variant}>
          <header>
            <h2>{AGENT_COPY.task}</h2>
            <p>{ABOUT}</p>
          </header>
          <AgentNameRow {...section} />
          {readOnly ? null : (
            <AgentSmartConfigSection
              form={form}
              updateForm={updateForm}
              isFilling={editor.smartFill === 'running'}
              files={editor.smartConfigFiles}
              onAddFiles={(files) => void actions.addSmartConfigFiles(files)}
              onRemoveFile={actions.removeSmartConfigFile}
              onFill={(url, fileKeys, applyMode) => void actions.startSmartFill({ url, fileKeys, applyMode })}
              walkitEnabled={isNew && isFirstAgent}
            />
          )}
          <div data-part="seller">
            <Seller {...section} />
          </div>
          <div data-part="icp">
            <Icp {...section} />
          </div>
          <div data-part="contact_policy">
            <ContactPolicy {...section} />
          </div>
          <Priority {...section} />
          <div data-part="email_style">
            <EmailStyle {...section} />
          </div>
          <div data-part="schedule">
            <AgentFormCollapsibleSection
              title={AGENT_COPY.autoRun}
              expanded={isAutoRunOpen}
              onExpandedChange={setAutoRunOpen}
            >
              <OpenAgentSchedule />
            </AgentFormCollapsibleSection>
          </div>
        </div>
      </div>
      <CreateAgentFormFooter
        variant={variant}
        isEditMode={!isNew}
        readOnly={readOnly}
        isSubmitting={editor.saving !== null}
        isRunning={isRunning}
        estimatedConsumption={calculateEstimatedAgentRunConsumption(form.prompt_slots)}
        onCancel={askToLeave}
        onSubmit={() => void save()}
        onSaveAndRun={() => void saveAndRun()}
      />
      {confirmation}
    </>
  );
}
