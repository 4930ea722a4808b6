import type { Mail } from './records';

type MailContent = Partial<Pick<Mail, 'from' | 'subject' | 'body_html' | 'body_text' | 'attachments'>>;

const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
const PDF = 'application/pdf';

export const WELCOME: MailContent = {
  from: '澜策 <service@lance.example>',
  subject: '邮箱已连接',
  body_text: '触达助手从这个邮箱发出的邮件和买家的回复会出现在这里。\n\n本地服务不会真的收发邮件。',
};

/** The newest mails of a new mailbox: one for each special case that the reader must handle. */
export const SPECIAL_MAILS: readonly MailContent[] = [
  {
    from: '"Anna Kowalska" <anna@acme.example>',
    subject: 'Re: Quotation for 5,000 hinges',
    body_text:
      'Hi Lin,\n\nthe price is fine for us. Could you send the packing list as well?\n\nBest regards\nAnna\n\nLin <lin@lanche.example> wrote:\n> Dear Anna,\n> please find our quotation attached.\n\nAnna <anna@acme.com> wrote:\n> Is 1 < 2 weeks possible?',
    attachments: [
      { filename: '报价.pdf', content_type: PDF },
      { filename: '50% off.pdf', content_type: PDF },
      { filename: 'Offer; rev 2.pdf', content_type: PDF },
    ],
  },
  {
    from: 'Hardware Fair <news@fair.example>',
    subject: 'Spring Hardware Fair: your stand is confirmed',
    body_html:
      '<table width="760" cellpadding="12" style="background:#0e3b43;color:#fff"><tr><td style="font-size:24px">Spring Hardware Fair</td><td align="right">Hall 7 · C21</td></tr></table><p>Dear exhibitor,</p><p>your stand is <b>confirmed</b>. The <a href="https://fair.example/plan">hall plan</a> is online.</p><ul><li>Set-up: 8:00 to 18:00</li><li>Passes: at the north gate</li></ul>',
  },
  {
    from: 'photo@shop.example',
    subject: '',
    body_html: `<img alt="样品照片" width="320" height="120" src="${PIXEL}">`,
    attachments: [{ filename: '', content_type: 'image/png' }],
  },
  { from: '', subject: '(回执)' },
  {
    from: 'Account Service <service@evil.example>',
    subject: 'Your login has expired',
    body_html:
      '<script>window.hacked = 1</script><img src="https://evil.example/seen.gif" onerror="window.hacked=1"><div style="position:fixed;inset:0;z-index:2147483647;background:#c62828;color:#fff">您的登录已过期</div><p>Please <a href="javascript:window.hacked=1">sign in</a>.</p>',
  },
  {
    from: 'Karin Lindqvist <karin@norrsken.example>',
    subject: 'Two lamps arrived damaged',
    body_html:
      '<p>Hello Lin,</p><p>the glass of two lamps is broken:</p><p><img width="160" height="160" src="cid:image001.png@01DB5F2A.7C3E10B0"></p><p>Could you send new ones?</p><p>Karin</p>',
    attachments: [
      { filename: 'image001.png', content_type: 'image/png' },
      { filename: 'image002.png', content_type: 'image/png' },
    ],
  },
];

const SENDERS = [
  ['Marek Nowak', 'marek@nowak.example'],
  ['Julia Weber', 'weber@lichthaus.example'],
  ['王思远', 'wang@gangwu.example'],
  ['Tom Baker', 'tom.baker@bakertools.example'],
] as const;
const TOPICS = [
  ['Sample request', 'Could you send two samples of the new model to our office in Poznań?'],
  ['Payment terms', 'We would prefer 30 % in advance and the rest against documents.'],
  ['船期确认', '您好，货物预计下周三离港，提单草稿请查收。'],
  ['Order 2107: delivery date', 'When can we expect the goods at the warehouse? Our customer is asking.'],
] as const;

/** An ordinary mail; the number varies its sender and text. */
export function ordinaryMail(number: number): MailContent {
  const [name, address] = SENDERS[number % SENDERS.length] ?? SENDERS[0];
  const [subject, text] = TOPICS[(number * 3 + (number >> 2)) % TOPICS.length] ?? TOPICS[0];
  return {
    from: `${name} <${address}>`,
    subject: `${subject} (${number})`,
    body_text: `${text}\n\n${name}`,
  };
}
