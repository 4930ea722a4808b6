import { getMorePointsText, isUnlimited } from '@/credit/member-type';
import { showGlobalToast } from '@/design/theme';
import { startIndexOf } from '@/conversation/interrupt-places';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatInterrupt, ChatMessage, InterruptOption, InterruptResumeValue } from '@/conversation/types';
import { updateLocalPolicy, storePolicy } from '../composer/charging-policy';
import type { ComposerStores } from '../composer/composer-store';
import { costOf, isBackgroundCheck } from './wording';

export interface AskedQuestion {
  chat_id: number;
  message_id: number;
  index: number;
  payload: ChatInterrupt;
  setMessages: (change: (messages: ChatMessage[]) => ChatMessage[]) => void;
}
export interface Answer {
  type: InterruptResumeValue['type'];
  /** The chosen option, or one made of what the user has entered; undefined if he rejects all options. */
  option?: InterruptOption;
  storePreference?: boolean;
}

const PAID_SCOPES = new Set(['paid_tools_batch', 'hunter_contacts_batch']);

/** Only the value 0 approves; a missing value does not. */
const approves = ({ type, option }: Answer): boolean =>
  type === 'selection' && (option?.value === 0 || option?.value === '0');

/** Returns an error text if the user cannot afford this choice. Declining is always possible. */
function getShortageText(
  { credit, navigation }: ComposerStores,
  payload: ChatInterrupt,
  answer: Answer,
): string | null {
  const { creditLoaded, account, credit: points, quotaEnabled, remainingQuota } = credit.getState();
  const cost = costOf(payload, answer.option);
  const isApproval = PAID_SCOPES.has(payload.approval_scope ?? '') && approves(answer);
  // The balance is unknown; the service decides.
  if (!creditLoaded || (cost <= 0 && !isApproval)) return null;
  const isCheck = isBackgroundCheck(payload);
  const moreText = getMorePointsText(credit.getState(), navigation.getState().userInfo);
  if (!quotaEnabled && !isUnlimited(account) && points < cost)
    return isCheck
      ? `小鱼干不足，暂时无法发起背调，请${moreText}后重试`
      : `小鱼干余额不足以支持该查询，请${moreText}后重试`;
  if (quotaEnabled && remainingQuota < cost)
    return isCheck
      ? `小鱼干额度不足，暂时无法发起背调，请${moreText}后重试`
      : `小鱼干额度不足以支持该查询，请${moreText}后重试`;
  return null;
}

/** Refreshes the balance before refusing: points may have been bought or the quota raised elsewhere. */
async function getCurrentShortageText(stores: ComposerStores, payload: ChatInterrupt, answer: Answer) {
  if (getShortageText(stores, payload, answer)) await stores.credit.getState().refreshCredit();
  return getShortageText(stores, payload, answer);
}

/**
 * Stores the choice for the rest of the day, only for this kind of charge. Returns false if the answer must not be
 * sent: a choice about contacts could not be stored. For checks this only means that the user will be asked again.
 */
async function rememberChoice(
  stores: ComposerStores,
  question: AskedQuestion,
  answer: Answer,
): Promise<boolean> {
  const { payload, chat_id } = question;
  const isCheck = isBackgroundCheck(payload);
  if (!isCheck && payload.approval_scope !== 'hunter_contacts_batch') return true;
  const kind = isCheck ? 'background_check' : 'contacts';
  const policyResponse = await storePolicy(chat_id, kind, approves(answer) ? 'approve' : 'reject');
  if (policyResponse.error === undefined) {
    const times = policyResponse.data?.data;
    if (times) updateLocalPolicy(stores.navigation, chat_id, kind, times);
  } else if (isCheck) showGlobalToast('本次选择未能记住，下次仍会询问', 'warning');
  else showGlobalToast('保存自动审批偏好失败，请重试', 'error');
  return policyResponse.error === undefined || isCheck;
}

/** Whether the user has sent a message since, which is being answered. The answer to the question would end that. */
function isNextMessageAnswered({ chat }: ComposerStores, { chat_id, message_id }: AskedQuestion): boolean {
  const { getMessagesFromMemory, getSSEStreamState } = chat.getState();
  const last = getMessagesFromMemory(chat_id).findLast(({ failed }) => !failed);
  return isBusyState(getSSEStreamState(chat_id)) && String(last?.id) !== String(message_id);
}

/** Updates one question in the current message list. */
function changeQuestion(
  { message_id, index, setMessages }: AskedQuestion,
  change: (interrupt: ChatInterrupt, message: ChatMessage) => ChatInterrupt,
  thinking: boolean,
): void {
  setMessages((messages) =>
    messages.map((message) =>
      String(message.id) === String(message_id) && message.interrupts?.[index]
        ? {
            ...message,
            thinking,
            interrupts: message.interrupts.map((entry, entryIndex) =>
              entry && entryIndex === index ? change(entry, message) : entry,
            ),
          }
        : message,
    ),
  );
}

/**
 * Sends the user's answer to the assistant, which then continues its message. Returns false if it was not
 * sent; the user has been notified.
 */
export async function answerInterrupt(
  stores: ComposerStores,
  question: AskedQuestion,
  answer: Answer,
): Promise<boolean> {
  const { payload, chat_id, message_id } = question;
  const refusal =
    (await getCurrentShortageText(stores, payload, answer)) ??
    (PAID_SCOPES.has(payload.approval_scope ?? '') && !String(payload.approval_id ?? '')
      ? '审批票据缺失，请重新发起授权'
      : null);
  if (refusal) {
    showGlobalToast(refusal, 'error');
    return false;
  }
  try {
    if (answer.storePreference && !(await rememberChoice(stores, question, answer))) return false;
    if (isNextMessageAnswered(stores, question)) {
      showGlobalToast('正在回答您的新消息，这次选择没有提交', 'info');
      return false;
    }
    const resume_value: InterruptResumeValue = {
      type: answer.type,
      value: answer.option?.value ?? null,
      approval_id: payload.approval_id ?? null,
      remember_today: answer.storePreference ?? false,
      resume_at: new Date().toISOString(),
    };
    changeQuestion(
      question,
      (interrupt, message) => ({
        ...interrupt,
        start_index: startIndexOf(message, question.index),
        resume_value,
      }),
      true,
    );
    const { accessToken = '', userId = '' } = stores.auth.getState().authData ?? {};
    const { startSSEStream, refreshMessagesFromServer } = stores.chat.getState();
    return await new Promise((resolve) => {
      startSSEStream({
        chatId: chat_id,
        ...(resume_value.value === null ? {} : { message: String(resume_value.value) }),
        accessToken,
        userId,
        isResume: false,
        waitingMessageId: null,
        files: [],
        resume_value,
        message_id,
        onSettled(accepted) {
          resolve(accepted);
          if (accepted) return;
          // For example out of points: reopens the question, so that it can be answered later.
          changeQuestion(
            question,
            (interrupt) =>
              interrupt.resume_value?.resume_at === resume_value.resume_at
                ? { ...interrupt, resume_value: null }
                : interrupt,
            false,
          );
          void refreshMessagesFromServer(chat_id, { preferServerOnRecovery: true }).catch(() => undefined);
        },
      });
    });
  } catch (error) {
    console.error('The answer could not be sent:', error);
    showGlobalToast('选择失败，请重试', 'error');
    return false;
  }
}
