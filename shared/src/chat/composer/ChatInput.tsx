import { Suspense, use, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useOpenMembershipCenter } from '@/credit/use-open-membership-center';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag } from '@/design/theme';
import { ROUTES } from '@/design/values/routes';
import { useCrossPlatformEvent } from '@/platform/events';
import { laterPart } from '@/platform/later-part';
import { lazyPart } from '@/platform/lazy-part';
import { isTouchOnly } from '@/platform/platform';
import { navigation as router } from '@/routing/navigation';
import { isBusyState } from '@/conversation/stream-state';
import type { ComposerInterrupt } from '@/conversation/types';
import { useChatView } from '../window/chat-view';
import { ComposerAttachMenu } from '../references/ComposerAttachMenu';
import { LibraryPopover } from '../references/LibraryPopover';
import { useStreamState } from '@/conversation/use-chat-messages';
import { TourContext, NO_TOUR, TOUR_STEPS } from '@/conversation/tour';
import styles from './composer.module.css';
import { PhoneAttachToggle } from './PhoneAttachToggle';
import type { SendOptions } from './composer-store';
import { EMPTY_QUICK_ACTIONS } from './quick-actions';
import { EmptyQuickActions, QuickActionRow } from './QuickActions';
import { SendControl } from './SendControl';
import { TextBox } from './TextBox';
import { ThinkingBounceText } from './ThinkingBounceText';
import { useComposerExtras } from './use-composer-extras';
import { useComposerStore } from './use-composer-store';
import { useFileDrop } from './use-file-drop';
import { useFillPrompt } from './use-fill-prompt';
import { usePolicies } from './use-policies';
import { useAutoFocus } from './use-auto-focus';

const AttachedItems = laterPart(async () => (await import('./AttachedItems')).AttachedItems);
const AgentFreeTrialPromptModal = laterPart(
  async () => (await import('./AgentFreeTrialPromptModal')).AgentFreeTrialPromptModal,
);
const PhoneAttachPanel = laterPart(async () => (await import('./PhoneAttachPanel')).PhoneAttachPanel);
const PolicyChips = lazyPart(async () => (await import('./PolicyChips')).PolicyChips);
const MessageSelections = lazyPart(
  async () => (await import('../interrupt-card/MessageSelections')).MessageSelections,
);

const NARROW_INPUT = 480;

function hintFor(placeholder: string | undefined, isNarrow: boolean): string {
  const text = placeholder ?? (isNarrow ? '输入公司名试试' : '现在就开始吧，输入公司名试试！');
  return `${text}${text.endsWith('！') ? '' : '，'}用 / 引用文件`;
}

/** One instance is moved between landing page and dock, so text, attachments and focus survive the first message. */
export interface ComposerProps {
  /** -1 if the chat has not been created yet. */
  chatId: number;
  /** The chat's job is running, even if no answer is being written. */
  hasRunningJob?: boolean | undefined;
  isPhone: boolean;
  /** The open question of the newest answer, shown above the text box. */
  composerInterrupt: ComposerInterrupt | null;
  /** "inChat": a row above the box; "above" and "below": the position of those for an empty chat. */
  quickActions: 'inChat' | 'above' | 'below' | 'none';
  disableWalkit: boolean;
  placeholder?: string | undefined;
}

/** The box in which the user writes to the assistant, with its attachments, menus and quick actions. */
export function ChatInput(props: ComposerProps) {
  const {
    chatId,
    isPhone,
    hasRunningJob = false,
    composerInterrupt,
    quickActions,
    disableWalkit,
    placeholder,
  } = props;
  const composer = useComposerStore();
  const { handlePickFiles, addFiles } = composer.attachments.getState();
  const offersAgents = useStore(composer, (state) => state.offersAgents);
  const policies = usePolicies();
  const isBusy = useStreamState(chatId, isBusyState) || hasRunningJob;
  // Preloads the question card: the running answer may end with a question.
  useEffect(() => {
    if (isBusy) void MessageSelections.preload();
  }, [isBusy]);
  const isNarrow = useScreenFlag((screen) => screen.isMobileWeb) || isPhone;
  const onRenew = useOpenMembershipCenter({ isRenewal: true });
  const { scrollToNewest } = useChatView();

  const tourContext = use(TourContext);
  const tour = disableWalkit ? NO_TOUR : tourContext;
  const isLocked = tour.isComposerLocked;

  const field = useRef<HTMLTextAreaElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const [isAreaNarrow, setIsAreaNarrow] = useState(false);
  useOnLayout(area, ({ nativeEvent: { layout } }) =>
    setIsAreaNarrow(layout.width > 0 && layout.width < NARROW_INPUT),
  );
  useAutoFocus(
    field,
    `${chatId} ${composerInterrupt ? 'asked' : ''}`,
    !isPhone && !isTouchOnly() && !isLocked,
  );

  const [attachOpen, setAttachOpen] = useState(false);
  const [slashOpen, setSlashOpen] = useState(false);

  const send = (text: string, request?: SendOptions) => {
    if (tour.step === 'send') return tour.next();
    if (isLocked) return;
    if (tour.step === 'askAboutQuote') tour.next();
    void composer.sendComposerMessage(text, { isNarrow, onRenew, ...request });
  };
  const fillPrompt = useFillPrompt(composer, field, isLocked);
  const pressAction = (label: string) => {
    if (tour.step === 'findCustomers' && label === EMPTY_QUICK_ACTIONS[0]?.label) {
      tour.next();
      return;
    }
    fillPrompt(label);
  };

  useComposerExtras(chatId, composer, send);
  useCrossPlatformEvent('sendPrebuildPrompt', (payload) => {
    if (typeof payload?.prompt === 'string' && payload.prompt.trim())
      send(payload.prompt, { promptQuotes: [] });
  });
  const isDropping = useFileDrop((files) => void addFiles(files));

  const sendControl = (
    <SendControl
      chatId={chatId}
      composer={composer}
      isBusy={isBusy}
      onSend={() => send(composer.text().trim())}
      emptyReplacement={
        isNarrow ? <PhoneAttachToggle open={attachOpen} onToggle={() => setAttachOpen(!attachOpen)} /> : null
      }
    />
  );
  const emptyActions =
    (quickActions === 'above' || quickActions === 'below') && !isBusy ? (
      <EmptyQuickActions onPress={pressAction} disabled={isLocked} scrolls={isNarrow} />
    ) : null;
  return (
    <div className={styles.composer}>
      {composerInterrupt ? (
        <Suspense>
          <MessageSelections
            variant="composer"
            chat_id={composerInterrupt.chatId || chatId}
            message_id={Number(composerInterrupt.messageId)}
            index={composerInterrupt.interruptIndex}
            payload={composerInterrupt.payload}
            setMessages={(change) => composer.chat.getState().setMessages(chatId, change)}
          />
        </Suspense>
      ) : null}
      {isBusy && !composerInterrupt ? <ThinkingBounceText /> : null}
      {quickActions === 'inChat' && !isBusy && !composerInterrupt ? (
        <QuickActionRow onPress={pressAction} />
      ) : null}
      {quickActions === 'above' ? emptyActions : null}

      <LibraryPopover open={slashOpen} onOpenChange={setSlashOpen} onPicked={composer.dropSlash}>
        <div className={styles.frame} data-tour={TOUR_STEPS.box}>
          {/* For the keyboard, the text box itself is focusable; a click beside it only focuses it. */}
          {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
          <div
            className={styles.box}
            onClick={({ target, currentTarget }) => {
              if (tour.step === 'box') tour.next();
              else if (target === currentTarget) field.current?.focus();
              scrollToNewest();
            }}
          >
            <AttachedItems chatId={chatId} composer={composer} />
            <div className={styles.row}>
              {isNarrow ? null : (
                <ComposerAttachMenu
                  open={attachOpen}
                  onOpenChange={(opens) => setAttachOpen(opens && !isLocked)}
                  onUpload={() => void handlePickFiles()}
                  onReference={() => {
                    // The library returns the focus to where it was: in the text box, Enter then sends.
                    field.current?.focus();
                    setSlashOpen(true);
                  }}
                />
              )}
              <div ref={area} className={styles.area}>
                <TextBox
                  field={field}
                  hint={hintFor(placeholder, isNarrow || isAreaNarrow)}
                  isLocked={isLocked}
                  onEnter={() => {
                    const canSend = !isBusy && composer.canSend();
                    if (canSend) send(composer.text().trim());
                    return canSend;
                  }}
                  onSlash={() => setSlashOpen(true)}
                  onFiles={(files) => void addFiles(files)}
                  onComposingWord={(isComposingWord) => composer.setState({ isComposingWord })}
                  onFocus={() => {
                    if (isPhone) scrollToNewest();
                  }}
                />
              </div>
              {policies.length ? null : sendControl}
            </div>
            {policies.length ? (
              <div className={styles.row}>
                <Suspense fallback={<div className={styles.area} />}>
                  <PolicyChips policies={policies} />
                </Suspense>
                {sendControl}
              </div>
            ) : null}
            {isNarrow && attachOpen ? (
              <PhoneAttachPanel composer={composer} onClose={() => setAttachOpen(false)} />
            ) : null}
          </div>
          {isDropping ? <div className={styles.drop}>松开即可添加文件</div> : null}
        </div>
      </LibraryPopover>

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
