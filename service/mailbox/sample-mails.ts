import type { Mail } from './records';
import text from './sample-mails.json?raw';

type MailContent = Partial<Pick<Mail, 'from' | 'subject' | 'body_html' | 'body_text' | 'attachments'>>;
type Pair = readonly [string, string];

const { welcome, special, senders, topics } = JSON.parse(text) as {
  welcome: MailContent;
  /** The newest mails of a new mailbox: one for each special case that the reader must handle. */
  special: readonly MailContent[];
  /** Names with their addresses, and subjects with their texts, of ordinary mails. */
  senders: readonly Pair[];
  topics: readonly Pair[];
};
export { welcome as WELCOME, special as SPECIAL_MAILS };

/** An ordinary mail; the number varies its sender and text. */
export function ordinaryMail(number: number): MailContent {
  const [name, address] = senders[number % senders.length]!;
  const [subject, words] = topics[(number * 3 + (number >> 2)) % topics.length]!;
  return {
    from: `${name} <${address}>`,
    subject: `${subject} (${number})`,
    body_text: `${words}\n\n${name}`,
  };
}
