import { expect, test } from 'vitest';
import { outreachResumeBlockMessage } from './resume-block';

const MAILBOX = '在「渠道与账号」里选择邮箱账号';
const SIGNATURE = '在「内容模板」里填写邮件签名';
test.each([
  [null, `${MAILBOX}，${SIGNATURE}`],
  [{ schedule: { channels: ['linkedin'] } }, null],
  [{ schedule: { email_account_id: 1 }, email: { signature: ' ' } }, SIGNATURE],
  [
    { schedule: { email_account_id: 1 }, email: { email_designer: { authoring_mode: 'template' as const } } },
    null,
  ],
])('the hint for %j is %s', (slots, hints) =>
  expect(outreachResumeBlockMessage(slots)).toBe(
    hints && `工作可以先恢复。请打开任务配置，${hints}，保存后再发开发信。`,
  ),
);
