import { createdResponse, fileResponse, findOr404, HttpError, newestBy, pageOf } from '../core';
import { remove, routes, type Call } from '../core';
import { pdf } from '../files/pdf';
import { avatarPicture } from '../storage/pictures';
import { addMailAccount, mailAccounts } from './accounts';
import type { Attachment, Mail, MailAccount } from './records';
import { FOLDERS, mails, mailsOf, PROVIDERS } from './seed';

const MAX_MAILBOXES = 5;

const mine = (call: Call): MailAccount[] => call.world.ownedBy(mailAccounts, call.me);

/** Returns the mailbox, or refuses when its login has expired. */
function openMailbox(call: Call, id: unknown): MailAccount {
  const account = findOr404(mine(call), id, '邮箱不存在');
  if (account.trouble === 'login') throw new HttpError(400, '邮箱登录失败，授权码可能已失效');
  return account;
}

const toBody = ({ id, email }: MailAccount) => ({ id, email });

function bind(call: Call) {
  const email = call.text('email');
  findOr404(PROVIDERS, call.body['email_provider_id'], '请选择邮箱类型');
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw new HttpError(400, '邮箱地址格式不正确');
  if (mine(call).some((other) => other.email === email)) throw new HttpError(409, '该邮箱已经绑定');
  if (mine(call).length >= MAX_MAILBOXES)
    throw new HttpError(400, `最多只能绑定 ${MAX_MAILBOXES} 个邮箱账号`);
  // Simulates a rejected authorisation code.
  if (['', 'wrong'].includes(call.text('imap_secret')))
    throw new HttpError(400, '授权码不正确，请在邮箱设置中重新获取');
  return createdResponse({ data: toBody(addMailAccount(call.world, call.me, email)) });
}

const addressIn = (from: string): string => /<([^>]+)>/.exec(from)?.[1] ?? from;
const plainTextOf = ({ body_text, body_html }: Mail): string =>
  (body_text || body_html.replaceAll(/<(script|style).*?<\/\1>|<[^>]*>/g, ' '))
    .replaceAll(/\s+/g, ' ')
    .trim();

const toListItem = (mail: Mail) => ({
  id: mail.id,
  uid: mail.uid,
  from: mail.from,
  from_email: addressIn(mail.from),
  subject: mail.subject,
  preview: plainTextOf(mail).slice(0, 120),
  date: mail.date,
  is_seen: mail.is_seen,
});

const contentOf = ({ subject }: Mail, { filename, content_type }: Attachment): Uint8Array =>
  content_type.startsWith('image/')
    ? avatarPicture([168, 124, 84], 240)
    : pdf(`# ${filename || '附件'}\n\n${subject}`);

function mailOf(call: Call): Mail {
  const mail = findOr404(call.world.get(mails), call.params['id'], '邮件不存在');
  findOr404(mine(call), mail.account_id, '邮件不存在');
  return mail;
}

export default routes((on) => {
  on.get('/email-account', (call) => ({ data: mine(call).map(toBody) }));
  on.post('/email-account', bind);
  on.delete('/email-account/:id', (call) => {
    const account = findOr404(mine(call), call.params['id'], '邮箱不存在');
    remove(call.world.get(mailAccounts), (other) => other === account);
    remove(call.world.get(mails), (mail) => mail.account_id === account.id);
    return {};
  });
  on.get('/email-provider', () => ({ data: PROVIDERS }));

  on.get('/email/:account/folders', (call) => {
    const { trouble } = openMailbox(call, call.params['account']);
    return { data: trouble === 'folders' ? FOLDERS.filter(({ selectable }) => !selectable) : FOLDERS };
  });
  on.get('/email/messages', (call) => {
    const mailsInFolder = mailsOf(call.world, openMailbox(call, call.query.get('account_id')))
      .filter(({ folder }) => folder === call.query.get('folder'))
      .toSorted(newestBy('date'));
    return { data: pageOf(call, mailsInFolder, 15).items.map(toListItem) };
  });
  on.get('/email/messages/:id', (call) => {
    const { attachments, date, from, subject, body_html, body_text } = mailOf(call);
    return {
      data: {
        from,
        subject,
        internaldate: date,
        body_html,
        body_text,
        attachments: attachments.map((attachment) => ({
          ...attachment,
          size: contentOf(mailOf(call), attachment).length,
        })),
      },
    };
  });
  on.post('/email/messages/:id/read', (call) => {
    mailOf(call).is_seen = true;
    return {};
  });
  on.get('/email/messages/:id/attachment/:index', (call) => {
    const mail = mailOf(call);
    const attachment = mail.attachments[Number(call.params['index'])];
    if (!attachment) throw new HttpError(404, '附件不存在');
    const { filename, content_type } = attachment;
    const content = contentOf(mail, attachment);
    if (/[^ -~]/.test(filename) || !filename) return fileResponse(content, content_type, filename);
    // A plain ASCII name is passed on unencoded, as mail servers do.
    const response = fileResponse(content, content_type);
    response.headers.set('content-disposition', `attachment; filename="${filename}"`);
    return response;
  });
});
