import { fireEvent, screen } from '@testing-library/react';
import type { failRequests } from '@/testing/simulation/failing-requests';
import { frontDialog, isCovered } from '@/testing/simulation/screen';
import type { Action } from '@/testing/simulation/simulate';
import type { Failure } from '@/testing/simulation/steps';
import type { Question, recordConsents } from './consents';
import { editorOf, findCard, rowOf, subjectOf } from './mail-rows';
import type { openPlanChat } from './plan-chat';
import { mailsOf, type Company, type Mail, type PlannedMails } from './planned-mails';
import type { recordNotices } from './shown-notices';

/** What the user can press on the board, in a mail and in a dialog, with the weights of the simulator. */
export const BOARD_PRESSES = {
  'approves all of North': 2,
  'sends all of North': 1,
  'sends all of South': 2,
  'ticks all': 2,
  'ticks or unticks North': 2,
  'ticks or unticks South': 2,
  'clears the selection': 1,
  'approves ticked': 2,
  'sends ticked': 2,
  'takes over South': 1,
  'asks the assistant for changes': 3,
  'shows all of South': 1,
  'shows only pending': 1,
  'shows all companies': 1,
};
export const MAIL_PRESSES = {
  opens: 3,
  types: 3,
  'removes words from': 1,
  approves: 3,
  'wants at once': 1,
  cancels: 1,
  'takes the rewritten text of': 1,
  sends: 1,
};
export const DIALOG_PRESSES = { confirms: 4, declines: 1, 'presses again': 2 };

interface Word {
  key: Mail;
  text: string;
  at: number;
}
const withoutWords = (text: string) => text.replaceAll(/ w\d+;/g, '');

const DECLINES = /^(取消|继续编辑|暂不发送|逐条审批|×?)$/;
const isDecline = ({ textContent }: Element) => DECLINES.test(textContent ?? '');

const buttonIn = (box: Element | null | undefined, label: RegExp) =>
  [...(box?.querySelectorAll('button') ?? [])].find((button) => label.test(button.textContent ?? ''));
const findApprove = (key: Mail) => buttonIn(rowOf(key), /^批准/);
const findSend = (key: Mail) => buttonIn(rowOf(key), /^立即发送$/);
/** After this time, nobody presses again because nothing seems to happen. */
const IMPATIENCE_MS = 1000;

/** The first mail to each company that is not cancelled, as the user sees them. */
const firstsOf = (keys: readonly Mail[]) =>
  keys.filter(
    (key) => !key.endsWith('2') || /已取消|^$/.test(rowOf(`${key[0]}1` as Mail)?.textContent ?? ''),
  );

/** The user of the board. Records what he types and agrees to. */
export function simulateUser(
  mails: PlannedMails,
  consents: ReturnType<typeof recordConsents>,
  notices: ReturnType<typeof recordNotices>,
  requests: ReturnType<typeof failRequests>,
  planChat: ReturnType<typeof openPlanChat>,
) {
  /** What he has typed and neither discarded nor removed. Each word is unique, so that it can be found again. */
  let words: Word[] = [];
  let wordCount = 0;
  const forgetWords = (key: Mail) => {
    words = words.filter((word) => word.key !== key);
  };

  const cardOf = (company: Company) => findCard(mails.nameOf(company));
  const tickBoxOf = (company: Company) =>
    cardOf(company)?.querySelector<HTMLInputElement>('header input[type=checkbox]');
  const tickedMails = () =>
    (['North', 'South'] as const).filter((company) => tickBoxOf(company)?.checked).flatMap(mailsOf);

  let lastPress:
    | { button: HTMLElement; text: string | null; dialog: Element | undefined; at: number }
    | undefined;
  /** Each button has a place of its own, except that what opens can cover the button that was pressed. */
  let place = 0;
  const press = (
    button: HTMLElement | null | undefined,
    prepare: () => unknown = () => {},
    isRepeated = false,
  ): Action =>
    !!button &&
    !(button as HTMLButtonElement).disabled &&
    button.ariaDisabled !== 'true' &&
    !button.closest('[inert]') &&
    (() => {
      prepare();
      notices.recordPress();
      if (!isRepeated) place += 100;
      lastPress = { button, text: button.textContent, dialog: frontDialog(), at: Date.now() };
      button.focus();
      fireEvent.click(button, { detail: 1, clientX: place });
    });
  /** Presses the same place again, where a dialog may have opened meanwhile. The user has agreed to nothing more. */
  const pressAgain = (confirmButton: HTMLElement | undefined): Action => {
    if (!lastPress || Date.now() - lastPress.at > IMPATIENCE_MS) return undefined;
    const { button, text, dialog } = lastPress;
    if (frontDialog() !== dialog) return press(confirmButton, undefined, true);
    return button.isConnected && button.textContent === text && press(button, undefined, true);
  };
  const tickAll = () => press(screen.queryAllByLabelText('全选').at(-1) ?? buttonIn(document.body, /^全选/));
  const toggle = (company: Company): Action => {
    const box = tickBoxOf(company);
    return press(box, () => box?.checked && consents.untick(mailsOf(company)));
  };
  /** Presses a button that decides about mails. If it opens a dialog, the user agrees only when he confirms that. */
  const decide = (
    button: HTMLElement | undefined,
    failure: Failure,
    question: Question,
    opensDialog = false,
  ): Action =>
    press(button, () => {
      requests.failNext(failure);
      consents.ask(question);
      if (!opensDialog) consents.confirm();
    });

  return {
    words: () => words,
    forgetWords,
    tickedMails,

    findBoardPress(name: keyof typeof BOARD_PRESSES, failure: Failure): Action {
      if (isCovered()) return undefined;
      switch (name) {
        case 'approves all of North': {
          const card = cardOf('North');
          const button = buttonIn(card?.querySelector('footer'), /^(全部批准|恢复并批准)$/);
          const keys = mailsOf('North').filter(findApprove);
          const isImmediate = !!card?.querySelector('section input[type=checkbox]:checked');
          return decide(button, failure, { keys, isImmediate, hasTicks: true }, keys.length > 1);
        }
        case 'sends all of North':
        case 'sends all of South': {
          const company = name === 'sends all of North' ? 'North' : 'South';
          const question = { keys: firstsOf(mailsOf(company)), isImmediate: true };
          return decide(buttonIn(cardOf(company), /^全部立即发送/), failure, question, true);
        }
        case 'ticks all':
          return tickAll();
        case 'ticks or unticks North':
          return toggle('North');
        case 'ticks or unticks South':
          return toggle('South');
        case 'clears the selection':
          return press(screen.queryByLabelText('清空已选'));
        case 'approves ticked': {
          const question = { keys: tickedMails().filter(findApprove), isImmediate: false, isForTicked: true };
          return tickedMails().length
            ? decide(buttonIn(document.body, /^批量批准$/), failure, question, true)
            : tickAll();
        }
        case 'sends ticked': {
          const question = { keys: firstsOf(tickedMails()), isImmediate: true, isForTicked: true };
          return tickedMails().length
            ? decide(buttonIn(document.body, /^批量立即发送/), failure, question, true)
            : tickAll();
        }
        case 'takes over South': {
          const question = { keys: [], isImmediate: false, isTakeover: true };
          return decide(
            buttonIn(cardOf('South')?.querySelector('footer'), /^人工接管$/),
            failure,
            question,
            true,
          );
        }
        case 'asks the assistant for changes': {
          const key = planChat.next();
          const row = key && rowOf(key);
          const button = buttonIn(row, /^AI修改$/);
          if (key && button) return press(button, () => planChat.ask(key));
          return press(row?.querySelector<HTMLElement>('[aria-expanded=false]'));
        }
        case 'shows all of South':
          return press(buttonIn(cardOf('South'), /^(展开全部|收起)/));
        case 'shows only pending':
        case 'shows all companies': {
          const label = name === 'shows only pending' ? /^待审批/ : /^全部/;
          return press(screen.queryAllByRole('tab').find(({ textContent }) => label.test(textContent ?? '')));
        }
      }
    },

    findMailPress(name: keyof typeof MAIL_PRESSES, key: Mail, failure: Failure): Action {
      const row = rowOf(key);
      if (!row || isCovered()) return undefined;
      const [subject, editor] = [subjectOf(key), editorOf(key)];
      const canType = !!subject && !!editor && !subject.closest('[inert]');
      switch (name) {
        case 'opens':
          return !subject && press(row.querySelector<HTMLElement>('[aria-expanded]'));
        case 'types':
          return (
            canType &&
            (() => {
              const text = `w${(wordCount += 1)};`;
              words.push({ key, text, at: Date.now() });
              subject.focus();
              // By turns into the subject and the text.
              if (words.length % 2)
                fireEvent.change(subject, { target: { value: `${subject.value} ${text}` } });
              else editor.commands.insertContentAt(editor.state.doc.content.size - 1, ` ${text}`);
            })
          );
        case 'removes words from': {
          if (!canType) return undefined;
          const html = editor.getHTML();
          const [newSubject, newHtml] = [withoutWords(subject.value), withoutWords(html)];
          if (newSubject === subject.value && newHtml === html) return undefined;
          return () => {
            forgetWords(key);
            subject.focus();
            fireEvent.change(subject, { target: { value: newSubject } });
            if (newHtml !== html) editor.commands.setContent(newHtml, { emitUpdate: true });
          };
        }
        case 'wants at once':
          return press(row.querySelector<HTMLElement>('input[type=checkbox]'));
        case 'approves': {
          const button = findApprove(key);
          const isImmediate = button?.textContent === '批准并立即发';
          return decide(button, failure, { keys: [key], isImmediate, hasTicks: true });
        }
        case 'sends':
          return decide(findSend(key), failure, { keys: [key], isImmediate: true }, true);
        case 'cancels':
          return press(buttonIn(row, /^取消$/), () => {
            requests.failNext(failure);
            consents.ask({ keys: [], isImmediate: false });
            // A dialog asks if there are words; the user is told either way.
            forgetWords(key);
          });
        case 'takes the rewritten text of':
          return press(buttonIn(row, /^换成改写后的$/), () => forgetWords(key));
      }
    },

    findDialogPress(name: keyof typeof DIALOG_PRESSES, failure: Failure): Action {
      const buttons = [...(frontDialog()?.querySelectorAll<HTMLElement>('button, [role=button]') ?? [])];
      const confirmButton = buttons.findLast((button) => !isDecline(button));
      if (name === 'declines') return press(buttons.find(isDecline), consents.decline);
      if (name === 'presses again') return pressAgain(confirmButton);
      return press(confirmButton, () => {
        requests.failNext(failure);
        consents.confirm();
      });
    },
  };
}
