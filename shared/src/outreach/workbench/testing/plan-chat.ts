import { insertPrompt } from '@/chat/window/model/intents';
import { MAIL_KEYS, mailsOf, type Mail, type PlannedMails } from './planned-mails';

/** North's chat with the assistant, in which the user asks for changes to several mails before he sends the message. */
export function openPlanChat(mails: PlannedMails) {
  let text = '';
  let lastPrompt = '';
  /** The mails to change. Each gets a unique word, so that it can be found again. */
  const wishes: { key: Mail; word: string }[] = [];
  return {
    /** The mail about which the user writes next. */
    next: (): Mail | undefined =>
      mailsOf('North').find((key) => mails.isAwaiting(key) && wishes.at(-1)?.key !== key),
    /** To be called right before the press that opens the chat. */
    ask: (key: Mail): void => void wishes.push({ key, word: `q${wishes.length};` }),
    /** The chat opens with a prompt, which the user completes. */
    open(prompt: string): void {
      text = `${insertPrompt(prompt, text, lastPrompt)}加上 ${wishes.at(-1)?.word}`;
      lastPrompt = prompt;
    },
    /** Sends the message, and finds wishes that have not changed exactly their mail. */
    send(): string[] {
      const open = wishes.filter(({ key }) => mails.isAwaiting(key));
      mails.revise(text);
      return open.flatMap(({ key, word }) => {
        const changed = MAIL_KEYS.filter((other) => mails.textsOf(other).body.includes(word)).join();
        return changed === key ? [] : [`misunderstood: "${text}" changed "${changed}" with ${word}`];
      });
    },
  };
}
