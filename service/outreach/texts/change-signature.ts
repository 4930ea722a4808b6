import { quotedIn } from '../../edit-requests/read-request';
import { FIRM, nameSignedIn } from '../../trade/names-in-english';
import { companyInEnglish } from './facts';
import { edited, refuse, type EditContext, type Mail, type MailEdit } from './mail-edit';
import { paragraphOf, type Paragraph } from './mail-paragraphs';

export const isPostscript = ({ text }: Paragraph): boolean => text.startsWith('P.S. ');

/** Signs with another name, removes a line, or adds one: the words of the request, else the company's name. */
export function changeSignature(mail: Mail, clause: string, { trade }: EditContext): MailEdit {
  const postscript = mail.signature.filter(isPostscript);
  const all = mail.signature.flatMap((one) => (isPostscript(one) ? [] : one.text.split('\n')));
  const closing = all.find((line) => /,$|regards$/i.test(line)) ?? 'Best regards,';
  const lines = all.filter((line) => line !== closing);
  const change = (after: readonly string[]) => {
    const signature = [paragraphOf([closing, ...new Set(after)].join('\n')), ...postscript];
    return edited(mail, { ...mail, signature }, `署名改成“${after.join('，')}”`);
  };
  const name = nameSignedIn(clause);
  if (name && !FIRM.test(name) && !/公司|厂/.test(clause)) {
    // "署名 Lisa Yu, Export Manager"
    const [, title] = /(?:, ?|\| )([A-Z][^|]+)$/.exec(clause) ?? [];
    return change([name, ...(title ? [title] : []), ...lines.slice(FIRM.test(lines[0] ?? '') ? 0 : 1)]);
  }
  const text = clause.replace(/WhatsApp[\s：:]*/i, '');
  const words = quotedIn(text) ?? /[\w+@][^\p{sc=Han}，]{3,}/u.exec(text)?.[0].trim();
  if (/删|去掉|不要|别/.test(clause)) {
    const isNamed = (line: string) => (words ? line.includes(words) : /(?:\d[ -]?){7}/.test(line));
    return change(lines.filter((line) => line === trade.sender || !isNamed(line)));
  }
  const app = text === clause ? (/微信/.test(clause) ? 'WeChat: ' : '') : 'WhatsApp: ';
  const line = words ? app + words : /公司(?!网|电|地|邮)/.test(clause) ? companyInEnglish(trade) : '';
  // A company has one name.
  return line
    ? change([...lines.filter((one) => !FIRM.test(line) || !FIRM.test(one)), line])
    : refuse('还不知道署名里要加的英文。直接写出来就行，例如“署名下面加上 Bright Harbor Co., Ltd.”');
}
