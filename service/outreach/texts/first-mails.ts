import { fill } from '../../core';
import { signatureOf, type Trade } from '../../trade/trade';
import texts from './first-mails.txt?raw';
import { paragraphsToHtml, type MailDraft } from './mail-parts';
import { readSentence } from './sentences';

/** Each mail: its purpose, subject and paragraphs. */
const MAILS = texts.split('\n---\n').map((mail) => {
  const [rationale = '', ...sentences] = mail.trim().split('\n\n');
  const [subject = '', ...lines] = sentences.map((line) => readSentence(line).wordings[0]!);
  return { rationale, subject, lines };
});

/** The mails with which a user offers his goods to a company. They name nothing but the goods and the two companies. */
export function mailTexts(company: string, { goods: [{ english }] }: Trade) {
  const values = { goods: english, company };
  return MAILS.map(({ rationale, subject, lines }) => ({
    rationale,
    subject: fill(subject, values),
    // Names such as "Sp. z o.o." end with a full stop.
    lines: lines.map((line) => fill(line, values).replace('..', '.')),
  }));
}

/** A mail from its paragraphs, with greeting and signature. */
export const writeMail = (
  person: string,
  subject: string,
  lines: readonly string[],
  signature: string,
): MailDraft => ({
  subject,
  full_text: paragraphsToHtml([
    person ? `Hi ${person.split(' ')[0]},` : 'Hello,',
    ...lines,
    `Best regards,\n${signature}`.trim(),
  ]),
});

/** The first mail to a person at a company. */
export function firstMail(company: string, person: string, trade: Trade): MailDraft {
  const { subject, lines } = mailTexts(company, trade)[0]!;
  return writeMail(person, subject, lines, signatureOf(trade));
}
