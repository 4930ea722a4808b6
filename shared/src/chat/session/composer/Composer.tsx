import { use, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { useOnLayout } from '@/design/controls/layout-event';
import { GeneralPopover } from '@/design/controls/popover';
import { useScreenFlag } from '@/design/theme';
import { ROUTES } from '@/design/values/routes';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import { navigation as router } from '@/routing/navigation';
import { useNavigationContext } from '@/shell/navigation/navigation-context';
import { useChatView } from '../../window/chat-view';
import type { ComposerProps } from '../../window/slots';
import { ComposerAttachmentPreview } from '../attachments/ComposerAttachmentPreview';
import { useChatContext } from '../chat-context';
import { CompanyBasicQuoteChips } from '../references/CompanyBasicQuoteChips';
import { ComposerAttachMenu } from '../references/ComposerAttachMenu';
import { removeReferencedFileAt } from '../references/file-reference-draft';
import { FileReferenceStrip } from '../references/FileReferenceStrip';
import { SlashFilePanel } from '../references/SlashFilePanel';
import type { SlashEntry } from '../references/slash-entries';
import { useReferencedFiles } from '../references/use-referenced-files';
import { useSlashPanel } from '../references/use-slash-panel';
import { InterruptCard } from '../interrupt-card/InterruptCard';
import { useStreamState } from '../use-chat-messages';
import { AgentFreeTrialPromptModal } from './AgentFreeTrialPromptModal';
import { ComposerTourContext, NO_TOUR, TOUR_STEPS } from './composer-tour';
import styles from './composer.module.css';
import { PolicyChips, usePolicies } from './PolicyChips';
import { EMPTY_QUICK_ACTIONS, fillPrompt, QUICK_ACTIONS } from './quick-actions';
import { EmptyQuickActions, QuickActionRow } from './QuickActions';
import { SendControl } from './SendControl';
import { TextBox } from './TextBox';
import { ThinkingLine } from './ThinkingLine';
import { useComposerExtras } from './use-composer-extras';
import { useComposerStore } from './use-composer-store';
import { useFileDrop } from './use-file-drop';
import { useReadyField } from './use-ready-field';

const NARROW_INPUT = 480;
const isBusyState = (state: { isGenerating: boolean; isReconnecting: boolean }) =>
  state.isGenerating || state.isReconnecting;

function hintFor(placeholder: string | undefined, isNarrow: boolean): string {
  const text = placeholder ?? (isNarrow ? '输入公司名试试' : '现在就开始吧，输入公司名试试！');
  return placeholder || isNarrow ? `${text}，用 / 引用文件` : `${text}用 / 引用文件`;
}

/** The box in which the user writes to the assistant, with everything that goes along. */
export function Composer(props: ComposerProps) {
  const { chatId, isPhone, isSending, openQuestion, quickActions, disableTour, placeholder } = props;
  const { stores, composer } = useComposerStore();
  const attachments = useStore(composer.attachments, (state) => state.attachments);
  const { pick, addFiles, retry, removeAt } = composer.attachments.getState();
  const offersAgents = useStore(composer, (state) => state.offersAgents);
  const quotes = useChatContext((state) => state.composerQuotes);
  const references = useReferencedFiles();
  const policies = usePolicies();
  const isBusy = useStreamState(chatId, isBusyState) || isSending;
  const isNarrow = useScreenFlag((screen) => screen.isMobileWeb) || isPhone;
  const getPrompt = useNavigationContext((state) => state.getPreBuildPrompt);
  const onRenew = useOpenMembershipCenter();
  const { scrollToNewest } = useChatView();

  const enclosing = use(ComposerTourContext);
  const tour = disableTour ? NO_TOUR : enclosing;
  const isLocked = tour.step === TOUR_STEPS.box;

  const field = useRef<HTMLTextAreaElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const [isAreaNarrow, setIsAreaNarrow] = useState(false);
  useOnLayout(area, ({ nativeEvent: { layout } }) =>
    setIsAreaNarrow(layout.width > 0 && layout.width < NARROW_INPUT),
  );
  useReadyField(field, chatId, !isPhone && !isLocked);

  const [menuOpen, setMenuOpen] = useState(false);
  const [slashOpen, setSlashOpen] = useState(false);
  const { pick: pickReference, ...library } = useSlashPanel(slashOpen);
  const reference = (entry: SlashEntry) => {
    if (pickReference(entry)) composer.dropSlash();
  };

  const send = (text: string, presetFiles?: Parameters<typeof composer.send>[1]) => {
    if (tour.step === TOUR_STEPS.send) tour.next();
    else void composer.send(text, { isNarrow, onRenew, ...presetFiles });
  };
  const fill = (text: string) => {
    const box = field.current;
    box?.focus({ preventScroll: true });
    box?.select();
    // Written like typing, so that it can be undone like typing.
    // oxlint-disable-next-line typescript/no-deprecated
    if (!box || !document.execCommand?.('insertText', false, text)) composer.setText(text);
  };
  const pressAction = (label: string) => {
    if (tour.step === TOUR_STEPS.findCustomers && label === EMPTY_QUICK_ACTIONS[0]?.label) {
      tour.next();
      return;
    }
    const known = [...EMPTY_QUICK_ACTIONS.map((action) => action.label), ...QUICK_ACTIONS].map(getPrompt);
    fill(fillPrompt(composer.text(), getPrompt(label), known));
  };

  useComposerExtras(chatId, composer, (prompt, presetFiles) => send(prompt, { presetFiles }));
  useCrossPlatformEvent('setPrebuildPrompt', (payload) => {
    if (typeof payload?.prompt === 'string') composer.setText(payload.prompt);
  });
  useCrossPlatformEvent(
    'sendPrebuildPrompt',
    (payload) => {
      if (typeof payload?.prompt === 'string' && payload.prompt.trim()) send(payload.prompt);
    },
    [composer, tour, isNarrow, onRenew],
  );
  const isDropping = useFileDrop((files) => void addFiles(files));

  const sendControl = (
    <SendControl
      chatId={chatId}
      composer={composer}
      isBusy={isBusy}
      onSend={() => send(composer.text().trim())}
    />
  );
  const emptyActions =
    (quickActions === 'above' || quickActions === 'below') && !isBusy ? (
      <EmptyQuickActions onPress={pressAction} disabled={isLocked} scrolls={isNarrow} />
    ) : null;
  return (
    <div className={styles.composer}>
      {openQuestion ? (
        <InterruptCard
          variant="composer"
          chat_id={openQuestion.chatId || chatId}
          message_id={Number(openQuestion.messageId)}
          index={openQuestion.interruptIndex}
          payload={openQuestion.payload}
          setMessages={(change) => stores.chat.getState().setMessages(chatId, change)}
        />
      ) : null}
      {isBusy && !openQuestion ? <ThinkingLine /> : null}
      {quickActions === 'inside' && !isBusy && !openQuestion ? (
        <QuickActionRow onPress={pressAction} />
      ) : null}
      {quickActions === 'above' ? emptyActions : null}

      <div className={styles.frame} data-dropping={isDropping || undefined} data-tour={TOUR_STEPS.box}>
        {/* The text has the keys; a press beside it only leads there. */}
        {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
        <div
          className={styles.box}
          onClick={({ target, currentTarget }) => {
            if (isLocked) tour.next();
            else if (target === currentTarget) field.current?.focus();
            scrollToNewest();
          }}
        >
          {quotes.length ? (
            <CompanyBasicQuoteChips
              quotes={quotes}
              variant="composer"
              onRemove={(_, index) =>
                stores.chat.getState().setComposerQuotes((now) => now.filter((__, at) => at !== index))
              }
              onQuotePress={({ id, display_name }) =>
                emitCrossPlatformEvent('chat:companyBasicDetailOpen', {
                  chatId,
                  companyId: id,
                  title: display_name,
                })
              }
            />
          ) : null}
          <ComposerAttachmentPreview
            attachments={attachments}
            onRemove={removeAt}
            onRetry={(localUri) => void retry(localUri)}
          />
          <FileReferenceStrip files={references} onRemove={removeReferencedFileAt} />
          <div className={styles.row}>
            <ComposerAttachMenu
              open={menuOpen}
              onOpenChange={setMenuOpen}
              onUpload={() => void pick()}
              onReference={() => setSlashOpen(true)}
            />
            <div ref={area} className={styles.area}>
              <GeneralPopover
                visible={slashOpen}
                onOpenChange={setSlashOpen}
                placement="top-start"
                offset={8}
                allowFlip={false}
                matchTriggerWidth
                matchTriggerMinWidth={320}
                contentStyle={{ maxWidth: 560 }}
                triggerStyle={{ width: '100%' }}
                content={
                  <SlashFilePanel
                    {...library}
                    open={slashOpen}
                    onPick={reference}
                    onClose={() => setSlashOpen(false)}
                    onOpenFilePage={() => {
                      setSlashOpen(false);
                      router.navigate(ROUTES.KNOWLEDGE_BASE_FILES);
                    }}
                  />
                }
              >
                <TextBox
                  field={field}
                  hint={hintFor(placeholder, isNarrow || isAreaNarrow)}
                  isLocked={isLocked}
                  onEnter={() => {
                    const isSent = !isBusy && composer.canSend();
                    if (isSent) send(composer.text().trim());
                    return isSent;
                  }}
                  onSlash={() => setSlashOpen(true)}
                  onFiles={(files) => void addFiles(files)}
                  onFocus={() => {
                    if (isPhone) scrollToNewest();
                  }}
                />
              </GeneralPopover>
            </div>
            {policies.length ? null : sendControl}
          </div>
          {policies.length ? (
            <div className={styles.row}>
              <PolicyChips policies={policies} />
              {sendControl}
            </div>
          ) : null}
        </div>
        {isDropping ? <div className={styles.drop}>松开即可添加文件</div> : null}
      </div>

      {quickActions === 'below' ? emptyActions : null}
      <AgentFreeTrialPromptModal
        visible={offersAgents}
        onClose={() => composer.setState({ offersAgents: false })}
        onTryAgent={() => {
          composer.setState({ offersAgents: false });
          router.navigate(ROUTES.AGENT);
        }}
      />
    </div>
  );
}
